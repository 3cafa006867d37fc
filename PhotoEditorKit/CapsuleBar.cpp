#include "PhotoEditorKit/CapsuleBar.h"

#include "platform/graphics/symbolBox.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UILabel.h"

using namespace Qt::StringLiterals;

namespace {

constexpr double leastWidth = 76, titleMargin = 8, spacing = 2;
constexpr double topInset = 5, sideInset = 6, screenMargin = 8;
constexpr double iconSize = 22, iconTop = 4, titleTop = 29, titleHeight = 16;

} // namespace

class CapsuleBar::Segment final : public UIControl {
public:
    explicit Segment(const Choice& choice)
        : icon(make<UIImageView>(
              UIImage::system(QString::fromLatin1(choice.symbol), symbolBox(iconSize, UIImageSymbolWeight::regular))))
        , label(make<UILabel>()) {
        icon->setContentMode(UIViewContentMode::center);
        label->setText(choice.title);
        label->setFont(UIFont::system(12, UIFont::Weight::medium));
        label->setTextAlignment(NSTextAlignment::center);
        label->setAdjustsFontSizeToFitWidth(true);
        label->setMinimumScaleFactor(0.8);
        addSubview(icon);
        addSubview(label);
        setAccessibilityLabel(label->text());
        stateDidChange();
    }

    double wantedWidth() const { return label->intrinsicContentSize().width + 2 * titleMargin; }

    void layoutSubviews() override {
        const double width = bounds().width();
        icon->setFrame({(width - iconSize) / 2, iconTop, iconSize, iconSize});
        label->setFrame({titleMargin / 2, titleTop, width - titleMargin, titleHeight});
        layer()->setCornerRadius(bounds().height() / 2);
    }

protected:
    void stateDidChange() override {
        const UIColor color = UIColor::gray(1, isSelected() ? 1 : 0.5);
        icon->setTintColor(color);
        label->setTextColor(color);
        setBackgroundColor(UIColor::gray(1, isSelected() ? 0.1 : isHighlighted() ? 0.05 : 0));
    }

private:
    const Ref<UIImageView> icon;
    const Ref<UILabel> label;
};

CapsuleBar::CapsuleBar(const std::vector<Choice>& choices)
    : backing(make<UIView>()) {
    backing->setBackgroundColor(UIColor::named(u"toolbarBackgroundColor"_s));
    backing->layer()->setBorderWidth(0.5);
    backing->layer()->setBorderColor(UIColor::gray(1, 0.12));
    addSubview(backing);
    for (const Choice& choice : choices) {
        const auto segment = make<Segment>(choice);
        segment->on(UIControlEvents::touchUpInside, [this, index = int(segments.size())] { tapped(index); });
        backing->addSubview(segment);
        segments.push_back(segment);
    }
    chooseIndex(0);
}

void CapsuleBar::chooseIndex(int choice) {
    chosen = choice;
    for (std::size_t i = 0; i < segments.size(); ++i)
        segments[i]->setSelected(int(i) == choice);
}

double CapsuleBar::segmentWidth() const {
    double width = leastWidth;
    for (const auto& segment : segments)
        width = std::max(width, segment->wantedWidth());
    return width;
}

double CapsuleBar::contentWidth() const {
    return double(segments.size()) * (segmentWidth() + spacing) - spacing + 2 * (sideInset + screenMargin);
}

void CapsuleBar::layoutSubviews() {
    const double count = double(segments.size()), gaps = (count - 1) * spacing + 2 * sideInset;
    const double width = std::min(segmentWidth(), (bounds().width() - 2 * screenMargin - gaps) / count);

    const CGSize size{count * width + gaps, bounds().height()};
    backing->setFrame({{(bounds().width() - size.width) / 2, 0}, size});
    backing->layer()->setCornerRadius(size.height / 2);
    double x = sideInset;
    for (const auto& segment : segments) {
        segment->setFrame({x, topInset, width, size.height - 2 * topInset});
        x += width + spacing;
    }
}

bool CapsuleBar::pointInside(CGPoint point) const {
    return backing->frame().contains(point);
}
