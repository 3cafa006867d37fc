/*
 * Shows the title as placeholder while the field is empty, and as a small label above the text
 * once there is some. Setters of text, title, title font and insets ask for layout; layoutSubviews
 * then colours, aligns and moves the label by the present text and editing state. The rectangles
 * for text and clear button share shift, which makes room for the label and is 0 for an empty
 * field.
 */
#include "OrvaneKit/FloatingTextField.h"

#include "platform/ui/UIScreen.h"

#include <cmath>

using namespace Qt::StringLiterals;

namespace {

constexpr double fontSize = 16;
// On a screen of 812 points, and larger on a larger one.
constexpr double smallSize = 10, placeholderSize = 14, screenHeight = 812;
// A large window is no reason for large letters.
constexpr double largestScale = 1.1;
constexpr double roomForCaret = 20, titleGap = 3;

// The star at its end is red.
NSAttributedString mandatory(const QString& text, double size) {
    // A height of 667 turns 14 into 11.5, while 932 would give a factor of 1.148 and is held at
    // 1.1, which makes 15.4.
    const double scaled = size * std::min(UIScreen::main().bounds().height() / screenHeight, largestScale);
    const UIFont font = UIFont::named(u"Inter-Regular"_s, scaled).value_or(UIFont::system(size));
    NSAttributedString title(text, {.font = font});
    // The range is the last character, so the text must not be empty; both callers see to that.
    title.addAttributes({.foregroundColor = UIColor::named(u"errorColor"_s)}, {text.size() - 1, 1});
    return title;
}

} // namespace

// titleActiveTextColour copies titleTextColour, which must therefore stay declared before it.
FloatingTextField::FloatingTextField(const CGRect& frame)
    : UITextField(frame)
    , title(make<UILabel>())
    , titleTextColour(UIColor::named(u"secondaryLabel"_s))
    , titleActiveTextColour(titleTextColour) {
    title->setAlpha(0);
    setTitleFont(UIFont::system(fontSize));
    colorTitle();
    addSubview(title);
}

void FloatingTextField::setTitle(const QString& text, bool isMandatory) {
    setFont(UIFont::system(fontSize));
    isMandatory_ = isMandatory;
    titleText = isMandatory ? text + u'*' : text;
    if (isMandatory) {
        title->setAttributedText(mandatoryTitleText());
        setAttributedPlaceholder(mandatory(titleText, placeholderSize));
    } else {
        title->setText(text);
        setPlaceholder(text);
    }
    // The label needs its new size before the next layout, as alignTitle keeps the size it finds.
    title->sizeToFit();
    setNeedsLayout();
}

NSAttributedString FloatingTextField::mandatoryTitleText() const {
    return titleText.isEmpty() ? NSAttributedString() : mandatory(titleText, smallSize);
}

void FloatingTextField::setTextInsets(const UIEdgeInsets& next) {
    insets = next;
    setNeedsLayout();
}

void FloatingTextField::setTitleFont(const UIFont& font) {
    title->setFont(font);
    title->sizeToFit();
    setNeedsLayout();
}

void FloatingTextField::setTitleTextColour(const UIColor& color) {
    titleTextColour = color;
    colorTitle();
}

void FloatingTextField::setTitleActiveTextColour(const UIColor& color) {
    titleActiveTextColour = color;
    colorTitle();
}

void FloatingTextField::colorTitle() {
    title->setTextColor(isEditing() && !text().isEmpty() ? titleActiveTextColour : titleTextColour);
}

void FloatingTextField::setText(const QString& text) {
    UITextField::setText(text);
    setNeedsLayout();
}

// How far the text makes room for the title, as far as it can.
double FloatingTextField::shift(const CGRect& bounds) const {
    // In 44 points with a text line of 19.1, 20 are free, and a title line of 12 plus 2 shifts by
    // 14. In 30 points only 6 are free, so the shift is 6.
    constexpr double least = 4;
    const double free = std::max(std::floor(bounds.height() - font().lineHeight() - least), 0.0);
    return text().isEmpty() ? 0 : std::min(free, std::ceil(title->font().lineHeight() + hintYPadding));
}

// The text begins where the placeholder did.
CGRect FloatingTextField::textRect(const CGRect& bounds) const {
    const CGRect room = UITextField::textRect(bounds), within = bounds.inset(insets);
    const double down = shift(bounds);
    // Each edge is the tighter one of the superclass's rectangle and the insets, and only the top
    // moves by the shift.
    return CGRect::fromEdges(std::max(room.minX(), within.minX()), std::max(room.minY(), within.minY()) + down,
                             std::min(room.maxX(), within.maxX()), std::min(room.maxY(), within.maxY()))
        .integral();
}

CGRect FloatingTextField::editingRect(const CGRect& bounds) const {
    const CGRect room = textRect(bounds);
    return text().isEmpty() ? room : room.inset({0, 0, 0, roomForCaret});
}

CGRect FloatingTextField::placeholderRect(const CGRect& bounds) const {
    return bounds.inset(insets);
}

CGRect FloatingTextField::clearButtonRect(const CGRect& bounds) const {
    return UITextField::clearButtonRect(bounds).offsetBy(0, shift(bounds) * 0.2).integral();
}

// alignTitle must set x first, since moveTitle keeps the x it finds and changes only y and alpha.
void FloatingTextField::layoutSubviews() {
    UITextField::layoutSubviews();
    colorTitle();
    alignTitle();
    moveTitle(!text().isEmpty());
}

void FloatingTextField::alignTitle() {
    const CGRect room = textRect(bounds());
    const CGSize size = title->frame().size;
    // With a room from 20 to 300 and a title 60 wide, x is 130 when centred, 240 at the right and
    // 20 for any other alignment.
    const double x = textAlignment() == NSTextAlignment::center  ? room.midX() - size.width / 2
                     : textAlignment() == NSTextAlignment::right ? room.maxX() - size.width
                                                                 : room.minX();
    performWithoutAnimation([&] { title->setFrame({{x, title->frame().minY()}, size}); });
}

void FloatingTextField::moveTitle(bool isShown) {
    const double lineHeight = title->font().lineHeight();
    const double y = isShown ? frame().height() / 2 - titleGap - lineHeight : lineHeight + hintYPadding;
    // Each layout pass comes through here; without this test it would start the animation again.
    if (title->alpha() == (isShown ? 1 : 0) && title->frame().minY() == y) return;
    // Text that is set while nobody is editing gets its title at once.
    const UIViewAnimation how{.duration = isEditing() ? animationDuration : 0,
                              .curve = isShown ? CAMediaTimingFunction::easeOut() : CAMediaTimingFunction::easeIn()};
    animate(how, [&] {
        title->setAlpha(isShown ? 1 : 0);
        title->setFrame({{title->frame().minX(), y}, title->frame().size});
    });
}
