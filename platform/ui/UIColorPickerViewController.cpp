/*
 * Lets a person pick a colour from a pad for saturation and brightness, strips for hue and
 * opacity, or a typed code. setSelectedColor carries a colour into the pads, and padsChanged reads
 * one back out of them; both end in showColor, which repaints everything that depends on it.
 * `color` follows a drag, while `chosen` holds the last settled colour, to which a cancelled drag
 * returns. `hue` is kept apart, because greys and black do not have one of their own.
 */
#include "platform/ui/UIColorPickerViewController.h"

#include "platform/graphics/UIImage.h"
#include "platform/ui/ColorPad.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UIScreen.h"

#include <QColor>

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

namespace {

constexpr double margin = 16, gap = 8, partGap = 16;
constexpr double controlTop = 24, controlSize = 36;
constexpr double stripHeight = 28;
constexpr double lowestField = 60, highestField = 358;

// As people write it: #F2994A.
QString hexadecimal(const UIColor& color) {
    // Two digits, filled up with a zero: 0.6 becomes 153 and so 99, and 0.02 becomes 5 and so 05.
    const auto part = [](double value) {
        return u"%1"_s.arg(int(std::lround(std::clamp(value, 0.0, 1.0) * 255)), 2, 16, QLatin1Char('0'));
    };
    return u'#' + (part(color.red()) + part(color.green()) + part(color.blue())).toUpper();
}

// Also in its short form, and without the sign before it.
std::optional<UIColor> colorOf(const QString& code, double alpha) {
    const QString digits = code.trimmed().remove(u'#');
    // QColor also reads longer codes, some with an opacity, so the count is checked first. F90
    // counts as FF9900; the opacity comes from the caller.
    if (digits.size() != 3 && digits.size() != 6) return std::nullopt;
    const QColor color = QColor::fromString(u'#' + digits);
    if (!color.isValid()) return std::nullopt;
    return UIColor(color.redF(), color.greenF(), color.blueF(), alpha);
}

std::vector<UIColor> rainbow() {
    std::vector<UIColor> colors;
    // Seven colours for six steps: hue 0 and hue 1 are both red, so the strip ends as it begins.
    for (int sixth = 0; sixth <= 6; ++sixth)
        colors.push_back(UIColor::hsb(sixth / 6.0, 1, 1));
    return colors;
}

} // namespace

UIColorPickerViewController::UIColorPickerViewController()
    : field(make<ColorPad>(false))
    , hues(make<ColorPad>(true))
    , alphas(make<ColorPad>(true))
    , swatch(make<UIView>(CGRect(margin, controlTop, controlSize, controlSize)))
    , code(make<UITextField>())
    , close(make<UIButton>(UIButtonConfiguration::panelIcon())) {}

void UIColorPickerViewController::viewDidLoad() {
    const Ref<UIView>& all = view();
    all->setBackgroundColor(UIColor::named(u"toolbarBackgroundColor"_s));
    swatch->layer()->setCornerRadius(controlSize / 2);
    swatch->layer()->setBorderWidth(0.5);
    swatch->layer()->setBorderColor(UIColor::gray(1, 0.18));
    code->setFont(UIFont::system(17, UIFont::Weight::semibold));
    code->setFrame({margin + controlSize + gap, controlTop, 120, controlSize});
    code->setTextColor(UIColor::named(u"label"_s));
    code->setAccessibilityLabel(u"color code"_s);
    code->clearsOnInsertion = true;
    code->delegate = this;
    hues->setColorsAcross(rainbow());
    // Darkens towards the bottom, over the colours that showColor sets across. This matches the
    // pad's y, which is 1 - brightness.
    field->setColorsDown({UIColor::gray(0, 0), UIColor::black()});
    alphas->setHidden(!supportsAlpha);

    close->setImage(UIImage::system(u"xmark"_s));
    close->setAccessibilityLabel(u"Close"_s);
    close->setFrame({all->bounds().width() - margin - controlSize, controlTop, controlSize, controlSize});
    close->setAutoresizingMask(UIViewAutoresizing::flexibleLeftMargin);
    close->on(UIControlEvents::touchUpInside, weakly(this, [](UIViewController& self) { self.dismiss(true); }));

    using namespace UIControlEvents;
    for (const auto& pad : {field, hues, alphas}) {
        // A moving finger reports passing colours; letting go, inside or outside, settles the last
        // one.
        pad->on(valueChanged, weakly(this, [](UIColorPickerViewController& self) { self.padsChanged(true); }));
        for (const unsigned end : {touchUpInside, touchUpOutside})
            pad->on(end, weakly(this, [](UIColorPickerViewController& self) { self.padsChanged(false); }));
        pad->on(touchCancel, weakly(this, [](UIColorPickerViewController& self) { self.goBack(); }));
        all->addSubview(pad);
    }
    all->addSubview(swatch);
    all->addSubview(code);
    all->addSubview(close);
    setSelectedColor(color);
}

void UIColorPickerViewController::viewDidLayoutSubviews() {
    // A panel has a cross of its own.
    close->setHidden(UIScreen::main().isWide());
    const CGRect room = view()->bounds();
    const double top = controlTop + controlSize + partGap, width = room.width() - 2 * margin;
    const double strips = (supportsAlpha ? 2 : 1) * (stripHeight + partGap);
    // The pad gets the height that the other parts leave. With both strips, a view 400 high gives
    // 400 - 76 - 88 - 16 = 220, and one 700 high would give 520, which is cut to 358. In a very
    // low view the pad keeps 60 and the strips may run past the bottom.
    const double height = std::clamp(room.height() - top - strips - margin, lowestField, highestField);
    field->setFrame({margin, top, width, height});
    hues->setFrame({margin, top + height + partGap, width, stripHeight});
    alphas->setFrame({margin, hues->frame().maxY() + partGap, width, stripHeight});
}

void UIColorPickerViewController::viewDidDisappear(bool) {
    // Told when the view has gone, so the cross only needs to dismiss.
    if (const auto told = delegate.lock()) told->colorPickerViewControllerDidFinish(*this);
}

void UIColorPickerViewController::textFieldDidEndEditing(UITextField&) {
    const auto typed = colorOf(code->text(), color.alpha());
    // Compared as codes, since a code is coarser than the colour. Leaving the field without a
    // change thus neither rounds the colour nor tells the delegate.
    if (typed && hexadecimal(*typed) != hexadecimal(color)) choose(*typed);
    // Replaces an unreadable entry or a short form. showColor cannot be relied on for this, as it
    // skips the field during editing.
    code->setText(hexadecimal(color));
}

bool UIColorPickerViewController::textFieldShouldReturn(UITextField&) {
    // Giving up the keyboard ends the editing, and textFieldDidEndEditing then takes the code.
    code->resignFirstResponder();
    return false;
}

// Settles the colour without telling the delegate; choose does that for a typed one.
void UIColorPickerViewController::setSelectedColor(const UIColor& next) {
    color = chosen = next;
    const auto parts = color.hsb().value_or(UIColor::HSB{0, 0, 1, 1});
    // For a grey or black the strip stays at the hue it had, so raising the saturation again leads
    // back to that hue.
    if (parts.saturation > 0 && parts.brightness > 0) hue = parts.hue;
    field->setValue({parts.saturation, 1 - parts.brightness});
    hues->setValue({hue, 0.5});
    alphas->setValue({parts.alpha, 0.5});
    showColor();
}

void UIColorPickerViewController::choose(const UIColor& next) {
    setSelectedColor(next);
    if (const auto told = delegate.lock()) told->colorPickerViewControllerDidSelectColor(*this, color, false);
}

// Does not go through setSelectedColor, which would move the pads under the finger and settle each
// passing colour.
void UIColorPickerViewController::padsChanged(bool continuously) {
    hue = hues->value().x;
    color = UIColor::hsb(hue, field->value().x, 1 - field->value().y, supportsAlpha ? alphas->value().x : 1);
    if (!continuously) chosen = color;
    showColor();
    if (const auto told = delegate.lock()) told->colorPickerViewControllerDidSelectColor(*this, color, continuously);
}

// Who has followed the drag follows that, too. For the others nothing was chosen.
void UIColorPickerViewController::goBack() {
    // A copy, because setSelectedColor assigns to `chosen` while its argument is still in use.
    setSelectedColor(UIColor(chosen));
    if (const auto told = delegate.lock()) told->colorPickerViewControllerDidSelectColor(*this, color, true);
}

void UIColorPickerViewController::showColor() {
    const UIColor pure = UIColor::hsb(hue, 1, 1), solid = color.withAlphaComponent(1);
    field->setColorsAcross({UIColor::white(), pure});
    field->setThumbColor(solid);
    hues->setThumbColor(pure);
    // Fades from the same colour at no opacity, so that only the opacity changes along the strip.
    alphas->setColorsAcross({solid.withAlphaComponent(0), solid});
    alphas->setThumbColor(solid);
    swatch->setBackgroundColor(color);
    // A code that is being typed must not be overwritten.
    if (!code->isFirstResponder()) code->setText(hexadecimal(color));
}
