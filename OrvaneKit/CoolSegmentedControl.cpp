/*
 * Lays out a row of labels over a coloured thumb and lets a touch, an arrow key or a call choose
 * one. rebuild() makes one label for each of the texts, so both lists share their indices;
 * colorLabels() paints the labels after the selection, and moveThumb() follows it. Touches and
 * keys pass through choose(), which also sends valueChanged, while setSelectedIndex() alone sends
 * nothing.
 */
#include "OrvaneKit/CoolSegmentedControl.h"

#include "PellamFoundation/HexColors.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UILabel.h"

using namespace Qt::StringLiterals;

namespace {

constexpr double cornerRadius = 10, borderWidth = 2, symbolSize = 18;

// A text of one attachment character that carries the picture. The colour is part of the result,
// so another colour needs a new one. An unknown name gives an empty text.
NSAttributedString symbol(const QString& name, const UIColor& color) {
    const auto image = UIImage::system(name, {.pointSize = symbolSize, .weight = UIImageSymbolWeight::medium});
    if (!image) return {};
    return NSAttributedString(QString(QChar(NSTextAttachment::character)),
                              {.foregroundColor = color, .attachment = NSTextAttachment{image, {{}, image->size()}}});
}

} // namespace

CoolSegmentedControl::CoolSegmentedControl(const CGRect& frame)
    : UIControl(frame)
    , thumb(make<UIView>())
    , texts{u"Item 1"_s, u"Item 2"_s, u"Item 3"_s}
    , selectedLabelColor(UIColor::named(u"label"_s))
    , unselectedLabelColor(UIColor::named(u"secondaryLabel"_s))
    , font(UIFont::system(12)) {
    layer()->setCornerRadius(cornerRadius);
    layer()->setBorderWidth(borderWidth);
    setBorderColor(UIColor::named(u"toolbarSelectionColor"_s));
    thumb->setUserInteractionEnabled(false);
    thumb->layer()->setCornerRadius(cornerRadius);
    setThumbColor(rgb(0x55514A));
    // Added before the labels, so that the thumb lies behind them, also after a later rebuild.
    addSubview(thumb);
    rebuild();
}

void CoolSegmentedControl::setItems(const QStringList& items) {
    // At least one label therefore remains, and layoutSubviews has no zero to divide by.
    if (items.isEmpty()) return;
    texts = items;
    rebuild();
}

void CoolSegmentedControl::setSFIcons(bool next) {
    areIcons = next;
    rebuild();
}

void CoolSegmentedControl::setSelectedIndex(int index) {
    selected = index;
    colorLabels();
    moveThumb();
}

void CoolSegmentedControl::setSelectedLabelColor(const UIColor& color) {
    selectedLabelColor = color;
    colorLabels();
}

void CoolSegmentedControl::setUnselectedLabelColor(const UIColor& color) {
    unselectedLabelColor = color;
    colorLabels();
}

void CoolSegmentedControl::setThumbColor(const UIColor& color) {
    thumb->setBackgroundColor(color);
}

void CoolSegmentedControl::setBorderColor(const UIColor& color) {
    layer()->setBorderColor(color);
}

void CoolSegmentedControl::setFont(const UIFont& next) {
    font = next;
    for (const auto& label : labels)
        label->setFont(font);
}

void CoolSegmentedControl::setPadding(double next) {
    padding = next;
    setNeedsLayout();
}

void CoolSegmentedControl::rebuild() {
    for (const auto& label : std::exchange(labels, {}))
        label->removeFromSuperview();
    for (const QString& text : texts) {
        const auto label = make<UILabel>();
        label->setFont(font);
        label->setTextAlignment(NSTextAlignment::center);
        if (!areIcons) label->setText(text);
        label->setAccessibilityLabel(text);
        label->setUserInteractionEnabled(false);
        addSubview(label);
        labels.push_back(label);
    }
    colorLabels();
}

void CoolSegmentedControl::colorLabels() {
    for (std::size_t i = 0; i < labels.size(); ++i) {
        const UIColor& color = int(i) == selected ? selectedLabelColor : unselectedLabelColor;
        labels[i]->setTextColor(color);
        if (areIcons) labels[i]->setAttributedText(symbol(texts[qsizetype(i)], color));
    }
}

// Padding stands before, between and after the segments. With a width of 316, three labels and a
// padding of 4, each is (316 - 16) / 3 = 100 wide, and they begin at 4, 108 and 212.
void CoolSegmentedControl::layoutSubviews() {
    const double count = double(labels.size());
    const CGSize segment{(bounds().width() - padding * (count + 1)) / count, bounds().height() - 2 * padding};
    double x = padding;
    for (const auto& label : labels) {
        label->setFrame({{x, padding}, segment});
        x += segment.width + padding;
    }
    // The thumb has to keep to its label at once when the size changes, without the spring of
    // moveThumb().
    performWithoutAnimation([&] { moveThumb(); });
}

// An index outside of the labels, such as -1, hides the thumb and leaves its frame alone.
void CoolSegmentedControl::moveThumb() {
    const bool isChosen = selected >= 0 && selected < int(labels.size());
    thumb->setHidden(!isChosen);
    if (!isChosen) return;
    animate({.duration = 0.5, .springDamping = 0.7, .springVelocity = 0.8},
            [&] { thumb->setFrame(labels[std::size_t(selected)]->frame()); });
}

std::vector<Ref<UIView>> CoolSegmentedControl::accessibilityChoices() const {
    return {labels.begin(), labels.end()};
}

// The selection is set before the event goes out, so whoever hears it reads the new index.
// Choosing the same item again sends it too.
void CoolSegmentedControl::choose(int index) {
    setSelectedIndex(index);
    sendActions(UIControlEvents::valueChanged);
}

bool CoolSegmentedControl::beginTracking(const UITouch& touch) {
    const CGPoint place = touch.locationIn(this);
    const auto found =
        std::find_if(labels.begin(), labels.end(), [&](const auto& label) { return label->frame().contains(place); });
    if (found != labels.end()) choose(int(found - labels.begin()));
    // The choice is made on touch down, so the finger need not be followed.
    return false;
}

bool CoolSegmentedControl::keyPressed(const UIKey& key) {
    const int step = key.code == UIKey::Code::left ? -1 : key.code == UIKey::Code::right ? 1 : 0;
    const int next = selected + step;
    // At either end the key goes on to the base class: with three items and index 2, right would
    // lead to 3.
    if (step == 0 || next < 0 || next >= int(labels.size())) return UIControl::keyPressed(key);
    choose(next);
    return true;
}
