#include "PhotoEditorKit/CaptionLabel.h"

#include "platform/ui/UILabel.h"

namespace {

constexpr UIEdgeInsets insets{4, 10, 4, 10};

} // namespace

CaptionLabel::CaptionLabel()
    : label(make<UILabel>()) {
    setBackgroundColor(UIColor::gray(0, 0.5));
    layer()->setCornerRadius(6);
    setUserInteractionEnabled(false);
    setAlpha(0);
    label->setTextColor(UIColor::white());
    label->setFont(UIFont::system(13, UIFont::Weight::semibold));
    label->pinToEdges(insets);
    addSubview(label);
}

void CaptionLabel::show(const QString& text, std::optional<double> seconds) {
    hiding.cancel();
    label->setText(text);
    invalidateIntrinsicContentSize();
    animate(0.12, [this] { setAlpha(1); });
    if (!seconds) return;
    hiding = DispatchQueue::main().asyncAfter(*seconds, weakly(this, [](CaptionLabel& self) { self.hide(0.25); }));
}

void CaptionLabel::hide(double duration) {
    hiding.cancel();
    animate(duration, [this] { setAlpha(0); });
}

CGSize CaptionLabel::intrinsicContentSize() const {
    const CGSize size = label->intrinsicContentSize();
    return {size.width + insets.left + insets.right, size.height + insets.top + insets.bottom};
}
