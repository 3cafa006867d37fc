#include "Vantile/video/ClipMarkView.h"

#include "platform/foundation/Localized.h"
#include "platform/foundation/NumberTexts.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UILabel.h"

using namespace Qt::StringLiterals;

namespace {

constexpr double endWidth = 14, lineWidth = 2.5, cornerRadius = 8, reach = 5;

Ref<KeyStop<UIImageView>> end(const char* symbol, const char* name, unsigned corners) {
    const auto view = make<KeyStop<UIImageView>>(
        UIImage::system(QString::fromLatin1(symbol), {.pointSize = 9, .weight = UIImageSymbolWeight::bold}));
    view->setUserInteractionEnabled(true);
    view->setContentMode(UIViewContentMode::center);
    view->setTintColor(UIColor::black());
    view->setBackgroundColor(UIColor::white());
    view->layer()->setCornerRadius(cornerRadius);
    view->layer()->setMaskedCorners(corners);
    view->setAccessibilityLabel(localized(QString::fromLatin1(name)));
    return view;
}

} // namespace

ClipMarkView::ClipMarkView()
    : frameView(make<UIView>())
    , startView(end("chevron.left", "viewer.clip_start", CornerMask::topLeft | CornerMask::bottomLeft))
    , endView(end("chevron.right", "viewer.clip_end", CornerMask::topRight | CornerMask::bottomRight))
    , lengthLabel(make<UILabel>()) {
    frameView->layer()->setBorderColor(UIColor::white());
    frameView->layer()->setBorderWidth(lineWidth);
    frameView->layer()->setCornerRadius(cornerRadius);
    lengthLabel->setFont(UIFont::system(11, UIFont::Weight::semibold).withMonospacedDigits());
    lengthLabel->setTextColor(UIColor::white());
    lengthLabel->setTextAlignment(NSTextAlignment::center);
    lengthLabel->setBackgroundColor(UIColor::gray(0, 0.7));
    lengthLabel->setClipsToBounds(true);
    lengthLabel->layer()->setCornerRadius(6);
    lengthLabel->setHidden(true);
    for (const Ref<UIView>& part : std::initializer_list<Ref<UIView>>{frameView, startView, endView, lengthLabel})
        addSubview(part);
}

bool ClipMarkView::hasRoom() const {
    return bounds().width() >= 4 * endWidth;
}

PullViewPosition ClipMarkView::endAt(CGPoint point) const {
    const auto isHit = [&](const UIView& view) { return view.frame().insetBy(-reach, 0).contains(point); };
    return isHit(*endView)     ? PullViewPosition::right
           : isHit(*startView) ? PullViewPosition::left
                               : PullViewPosition::none;
}

PullViewPosition ClipMarkView::endWithKeys() const {
    return startView->isFirstResponder() ? PullViewPosition::left
           : endView->isFirstResponder() ? PullViewPosition::right
                                         : PullViewPosition::none;
}

void ClipMarkView::setPulled(PullViewPosition end, double seconds) {
    const UIColor lamp = UIColor::named(u"premium_subtitles"_s);
    startView->setBackgroundColor(end == PullViewPosition::left ? lamp : UIColor::white());
    endView->setBackgroundColor(end == PullViewPosition::right ? lamp : UIColor::white());
    lengthLabel->setHidden(end == PullViewPosition::none);
    lengthLabel->setText(secondsText(seconds, 2));
    setNeedsLayout();
}

void ClipMarkView::layoutSubviews() {
    const CGSize size = bounds().size;
    const double outside = hasRoom() ? 0 : endWidth;
    frameView->setFrame(bounds().insetBy(-outside, 0));
    startView->setFrame({-outside, 0, endWidth, size.height});
    endView->setFrame({size.width + outside - endWidth, 0, endWidth, size.height});
    constexpr double margin = 6, height = 18;
    const double width = lengthLabel->intrinsicContentSize().width + 2 * margin;
    lengthLabel->setFrame({(size.width - width) / 2, (size.height - height) / 2, width, height});
}
