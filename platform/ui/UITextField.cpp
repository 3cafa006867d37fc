/*
 * Runs a one-line text field around a TextEditor, which holds the text and its style, while the
 * field adds the hint, side views, clear button and background. Keys and touches go to the editor
 * once the field has the focus; the editor asks back before a change and reports after it, and the
 * field passes this on to its delegate, its control events and a notification. Changes of look,
 * focus or selection mostly just request layout, and layoutSubviews then works out every frame and
 * the scroll position of the text from the current state.
 */
#include "platform/ui/UITextField.h"

#include "platform/foundation/NotificationCenter.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/ControlLook.h"
#include "platform/ui/FocusRing.h"
#include "platform/ui/KeyboardFocus.h"
#include "platform/ui/TextCaret.h"
#include "platform/ui/TextSelectionGesture.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UIScreen.h"

#include <cmath>

using namespace Qt::StringLiterals;

namespace {

constexpr double fontSize = 15, height = 44, cornerRadius = 10;
// The symbol fills five sixths of its box.
constexpr double clearSymbolSize = 13, clearSize = 18, gap = 8;
constexpr double ringWidth = 1.5;

UIColor color(const char* name) {
    return UIColor::named(QLatin1String(name));
}

} // namespace

const QString UITextField::textDidChangeNotification = u"UITextFieldTextDidChangeNotification"_s;

// Belongs to the field: the Tab key passes it by.
class UITextField::ClearButton final : public UIControl {
public:
    ClearButton()
        : picture(make<UIImageView>(UIImage::system(
              u"xmark.circle.fill"_s, {.pointSize = clearSymbolSize, .weight = UIImageSymbolWeight::semibold}))) {
        picture->setContentMode(UIViewContentMode::center);
        picture->setTintColor(color("secondaryLabel"));
        picture->setFrame({0, 0, clearSize, clearSize});
        addSubview(picture);
    }

    bool canBecomeFirstResponder() const override { return false; }
    // The last letters are not within its reach.
    bool pointInside(CGPoint point) const override {
        // Negative insets enlarge the area: the box of 18 grows by 8 at each side and by (44 - 18)
        // / 2 = 13 above and below, to 34 by 44. textRect ends the text 8 before the button, so
        // the two areas meet without overlapping.
        return bounds().insetBy(-gap, -(height - clearSize) / 2).contains(point);
    }

protected:
    void stateDidChange() override { picture->setAlpha(isHighlighted() ? 0.6 : 1); }

private:
    const Ref<UIImageView> picture;
};

// The host base is private, so the cast to TextEditorHost has to happen here, where it is
// accessible. The style starts with a font, a colour and a paragraph style because font(),
// textColor() and textAlignment() dereference them unchecked.
UITextField::UITextField(const CGRect& frame)
    : UIControl(frame)
    , editor(make<TextEditor>(static_cast<TextEditorHost&>(*this),
                              TextEditor::Style{.isMultiline = false,
                                                .look = {.font = UIFont::system(fontSize),
                                                         .foregroundColor = color("label"),
                                                         .paragraphStyle = NSParagraphStyle()}}))
    , hint(make<UILabel>())
    , clearButton(make<ClearButton>()) {
    setClipsToBounds(true);
    editor->setClipsToBounds(true);
    hint->setFont(font());
    hint->setTextColor(color("secondaryLabel"));
    addSubview(hint);
    addSubview(editor);
    clearButton->setAccessibilityLabel(u"multiply.circle.fill"_s);
    clearButton->setHidden(true);
    clearButton->addTarget(this, &UITextField::clear, UIControlEvents::touchUpInside);
    addSubview(clearButton);
    const auto selecting = make<TextSelectionGesture>(this, &UITextField::touched);
    selecting->selectsWithoutFocus = true;
    selecting->cancelsTouchesInView = false;
    addGestureRecognizer(selecting);
}

UITextField::~UITextField() = default;

// Text and look

void UITextField::setText(const QString& text) {
    editor->setText(NSAttributedString(text));
}

QString UITextField::placeholder() const {
    return hint->text();
}

void UITextField::setPlaceholder(const QString& text) {
    hint->setText(text);
}

void UITextField::setAttributedPlaceholder(const NSAttributedString& text) {
    hint->setAttributedText(text);
}

// Edits a copy and hands it back whole, so the editor gets one complete new style, however many
// parts `change` touches.
void UITextField::changeStyle(const std::function<void(TextEditor::Style&)>& change) {
    TextEditor::Style style = editor->style();
    change(style);
    editor->setStyle(style);
}

void UITextField::setAllowsEditingTextAttributes(bool allows) {
    changeStyle([&](auto& style) { style.allowsLooks = allows; });
}

void UITextField::setFont(const UIFont& font) {
    changeStyle([&](auto& style) { style.look.font = font; });
    hint->setFont(font);
}

void UITextField::setTextColor(const UIColor& color) {
    changeStyle([&](auto& style) { style.look.foregroundColor = color; });
}

void UITextField::setTextAlignment(NSTextAlignment alignment) {
    changeStyle([&](auto& style) { style.look.paragraphStyle->alignment = alignment; });
    hint->setTextAlignment(alignment);
}

void UITextField::setMinimumFontSize(double size) {
    changeStyle([&](auto& style) { style.smallestSize = size; });
}

void UITextField::setDefaultTextAttributes(const TextAttributes& attributes) {
    // Merged into the style for what comes later, then added to the text already there. The hint
    // follows only the font and keeps its own colour.
    changeStyle([&](auto& style) { style.look = style.look.merging(attributes); });
    editor->addAttributes(attributes);
    if (attributes.font) hint->setFont(*attributes.font);
}

void UITextField::setSecureTextEntry(bool isSecure) {
    changeStyle([&](auto& style) { style.isSecure = isSecure; });
}

void UITextField::setBorderStyle(BorderStyle style) {
    if (border == style) return;
    border = style;
    const bool isRounded = style == BorderStyle::roundedRect;
    showSurface();
    layer()->setCornerRadius(isRounded ? cornerRadius : 0);
    // Replaces whatever clear button mode was set before, so a caller who wants another one must
    // set it after the border style. Setting the same style again returns early and leaves the
    // mode alone.
    setClearButtonMode(isRounded ? ViewMode::always : ViewMode::never);
    setNeedsLayout();
}

void UITextField::setShowsError(bool shows) {
    if (hasError == shows) return;
    hasError = shows;
    showSurface();
}

void UITextField::showSurface() {
    const UIColor error = color("errorColor");
    // An error wins over the border style. The border colour is set in either case, but a width of
    // 0 keeps it out of sight.
    setBackgroundColor(hasError                             ? error.withAlphaComponent(0.18)
                       : border == BorderStyle::roundedRect ? color("toolbarItemBackgroundColor")
                                                            : UIColor::clear());
    layer()->setBorderColor(error);
    layer()->setBorderWidth(hasError ? ringWidth : 0);
}

// `part` is the field's own `left` or `right`, so the old view must leave the hierarchy before the
// reference is overwritten. A null `next` just empties the place.
void UITextField::replace(Ref<UIView>& part, const Ref<UIView>& next) {
    if (part) part->removeFromSuperview();
    part = next;
    if (part) addSubview(part);
    setNeedsLayout();
}

void UITextField::setLeftView(const Ref<UIView>& view) {
    replace(left, view);
}

void UITextField::setLeftViewMode(ViewMode mode) {
    leftMode = mode;
    setNeedsLayout();
}

void UITextField::setRightView(const Ref<UIView>& view) {
    replace(right, view);
}

void UITextField::setRightViewMode(ViewMode mode) {
    rightMode = mode;
    setNeedsLayout();
}

void UITextField::setInputAccessoryView(const Ref<UIView>& view) {
    accessory = view;
    if (isFirstResponder()) reloadInputViews();
}

void UITextField::setBackground(const Ref<UIImage>& image) {
    enabledImage = image;
    showBackground();
}

void UITextField::setDisabledBackground(const Ref<UIImage>& image) {
    disabledImage = image;
    showBackground();
}

void UITextField::showBackground() {
    // Made on first use and put at index 0, behind the hint, the editor and the button.
    if (!background) insertSubview(background = make<UIImageView>(), 0);
    // Without a picture of its own, the disabled state keeps the enabled one.
    background->setImage(!isEnabled() && disabledImage ? disabledImage : enabledImage);
}

void UITextField::setClearButtonMode(ViewMode mode) {
    clearMode = mode;
    setNeedsLayout();
}

void UITextField::stateDidChange() {
    showDisabled(*layer(), !isEnabled());
    if (background) showBackground();
    // The clear button shows only in an enabled field, so the room for the text may change too.
    setNeedsLayout();
}

std::unique_ptr<FocusRing> UITextField::makeFocusRing() const {
    return hasKeyboardFocus(*this) ? std::make_unique<FocusRing>(*this, layer()->cornerRadius(), ringWidth) : nullptr;
}

// Places

CGRect UITextField::leftViewRect(const CGRect& bounds) const {
    // The view keeps the size it came with; only its position is set here. One of 20 by 20 in a
    // rounded field 44 high stands at x = 12, y = 12.
    const CGSize size = left ? left->bounds().size : CGSize();
    return {{bounds.minX() + padding(), bounds.minY() + onPixel((bounds.height() - size.height) / 2)}, size};
}

CGRect UITextField::rightViewRect(const CGRect& bounds) const {
    const CGSize size = right ? right->bounds().size : CGSize();
    return {{bounds.maxX() - padding() - size.width, bounds.minY() + onPixel((bounds.height() - size.height) / 2)},
            size};
}

CGRect UITextField::clearButtonRect(const CGRect& bounds) const {
    // Stands left of the right view if that is shown, otherwise at the padding. In a rounded field
    // 300 wide without a right view, end = 288 and the button begins at 270.
    const double end = showsRightView() ? rightViewRect(bounds).minX() - gap : bounds.maxX() - padding();
    return {end - clearSize, bounds.minY() + onPixel((bounds.height() - clearSize) / 2), clearSize, clearSize};
}

// Takes what the visible parts leave over. In a rounded field 300 wide with only the clear button,
// the text runs from 12 to 270 - 8 = 262, so it is 250 wide. When the parts need more than there
// is, the width stops at 0 instead of going negative.
CGRect UITextField::textRect(const CGRect& bounds) const {
    const double gapAfterView = border == BorderStyle::none ? 0 : gap;
    const double start = showsLeftView() ? leftViewRect(bounds).maxX() + gapAfterView : bounds.minX() + padding();
    const double end = showsClearButton() ? clearButtonRect(bounds).minX() - gap
                       : showsRightView() ? rightViewRect(bounds).minX() - gapAfterView
                                          : bounds.maxX() - padding();
    return {start, bounds.minY(), std::max(end - start, 0.0), bounds.height()};
}

bool UITextField::isDue(ViewMode mode) const {
    // `never` matches neither side. The other two modes depend on the focus, which is why gaining
    // or losing it requests layout.
    return mode == ViewMode::always || mode == (isEditing() ? ViewMode::whileEditing : ViewMode::unlessEditing);
}

bool UITextField::showsClearButton() const {
    return !text().isEmpty() && isEnabled() && isDue(clearMode);
}

void UITextField::layoutSubviews() {
    const CGRect& room = bounds();
    if (background) background->setFrame(room);
    if (left) left->setFrame(leftViewRect(room));
    if (left) left->setHidden(!showsLeftView());
    if (right) right->setFrame(rightViewRect(room));
    if (right) right->setHidden(!showsRightView());
    clearButton->setHidden(!showsClearButton());
    if (showsClearButton()) clearButton->setFrame(clearButtonRect(room));
    hint->setHidden(!editor->isEmpty());
    hint->setFrame(placeholderRect(room));
    placeText(roomForText());
}

// The text moves behind its frame, so that the caret is always seen.
void UITextField::placeText(const CGRect& room) {
    const CGSize text = editor->size();
    // With the caret behind the last letter.
    const double length = std::max(editor->caretRect({editor->layout().text().length()}).maxX(), text.width);
    // Negative when text and caret do not fit: a room of 250 and a length of 300 give -50.
    const double free = room.width() - length;
    double start = 0;
    if (isEditing() && free >= 0) {
        const NSTextAlignment alignment = textAlignment();
        // A negative start moves the text to the right: centred text 100 wide in a room of 250
        // gets -75. Right alignment uses `free`, which also leaves room for the caret.
        start = alignment == NSTextAlignment::center  ? -(room.width() - text.width) / 2
                : alignment == NSTextAlignment::right ? -free
                                                      : 0;
    } else if (isEditing()) {
        // Keeps the present scroll position and moves it only as far as the caret needs. With a
        // room of 250, a start of 0 and a caret from 280 to 282, it becomes 282 - 250 = 32. The
        // clamp then leaves no gap at either end; its upper limit is positive, since `free` is
        // below 0 here.
        const CGRect caret = editor->caretRect();
        start = std::max(std::min(editor->bounds().minX(), caret.minX()), caret.maxX() - room.width());
        start = std::clamp(start, 0.0, -free);
    }
    editor->setFrame(room);
    const double down = contentVerticalAlignment() == VerticalAlignment::top      ? 0
                        : contentVerticalAlignment() == VerticalAlignment::bottom ? 1
                                                                                  : 0.5;
    // Vertically the same sign applies: text 18 high in a room of 44, centred, gets -13 and so
    // moves down by 13.
    editor->setBounds({{start, -onPixel((room.height() - text.height) * down)}, room.size});
}

CGSize UITextField::intrinsicContentSize() const {
    // Without a border the field is as high as a line of its font, rounded up; the width is left
    // to the layout around it.
    return {noIntrinsicMetric, border == BorderStyle::none ? std::ceil(font().lineHeight()) : height};
}

QString UITextField::accessibilityLabel() const {
    const QString name = UIControl::accessibilityLabel();
    return name.isEmpty() ? placeholder() : name;
}

// Focus

bool UITextField::becomeFirstResponder() {
    if (isFirstResponder()) return true;
    if (!window() || !canBecomeFirstResponder()) return false;
    const auto asked = delegate.lock();
    // The delegate is asked last, only when the field is in a window and able to take the focus.
    return (!asked || asked->textFieldShouldBeginEditing(*this)) && UIControl::becomeFirstResponder();
}

bool UITextField::resignFirstResponder() {
    if (!isFirstResponder()) return true;
    const auto asked = delegate.lock();
    // Asked before composing ends, so a refusal leaves marked text as it was.
    if (asked && !asked->textFieldShouldEndEditing(*this)) return false;
    editor->endComposing();
    return UIControl::resignFirstResponder();
}

void UITextField::didBecomeFirstResponder() {
    editor->setActive(true);
    setNeedsLayout();
    // The delegate or an action may let go of the field; this keeps it alive for the lines that
    // follow.
    const Ref<UIView> alive(this);
    if (const auto told = delegate.lock()) told->textFieldDidBeginEditing(*this);
    sendActions(UIControlEvents::editingDidBegin);
    // Goes through empty(), so textFieldShouldClear can still keep the old text.
    if (clearsOnBeginEditing) empty();
    // With everything selected, the next typed letter replaces the old text.
    if (clearsOnInsertion) setSelectedRange({0, text().size()});
}

void UITextField::didResignFirstResponder() {
    editor->setActive(false);
    setNeedsLayout();
    if (const auto told = delegate.lock()) told->textFieldDidEndEditing(*this);
    sendActions(UIControlEvents::editingDidEnd);
}

// Editing

bool UITextField::editorShouldChange(NSRange range, const QString& replacement) {
    const auto asked = delegate.lock();
    // While empty() runs, textFieldShouldClear has already agreed, so the delegate is not asked a
    // second time about the same change.
    return isClearing || !asked || asked->textFieldShouldChangeCharacters(*this, range, replacement);
}

void UITextField::editorDidChange() {
    sendActions(UIControlEvents::editingChanged);
    NotificationCenter::default_().post(textDidChangeNotification, this);
}

void UITextField::clear() {
    const Ref<UIView> alive(this);
    // Clearing takes the focus first; if that is refused, the text stays.
    if (becomeFirstResponder()) empty();
}

void UITextField::empty() {
    const auto asked = delegate.lock();
    // An empty text returns before the delegate is asked, so there is no question without anything
    // to clear.
    if (text().isEmpty() || (asked && !asked->textFieldShouldClear(*this))) return;
    isClearing = true;
    editor->replaceAll({});
    isClearing = false;
}

bool UITextField::keyPressed(const UIKey& key) {
    if (!isFirstResponder()) return UIView::keyPressed(key);
    const Ref<UIView> alive(this);
    // The order decides who gets a key: Return ends the entry, then the editor, then the inherited
    // handling. Down and Escape move or give up the focus only if none of these used them.
    if (key.code == UIKey::Code::enter) return finish();
    if (editor->keyPressed(key) || UIView::keyPressed(key)) return true;
    if (key.code == UIKey::Code::down) return moveBelow(*this);
    return key.code == UIKey::Code::escape && resignFirstResponder();
}

// What holds the field may go on with the key: an alert does what its main button says.
bool UITextField::finish() {
    // Composed text must be settled first, so that the delegate and the actions see the final
    // text.
    editor->endComposing();
    const auto asked = delegate.lock();
    if (asked && !asked->textFieldShouldReturn(*this)) return true;
    sendActions(UIControlEvents::editingDidEndOnExit);
    resignFirstResponder();
    // Sent on after the attempt to give up the focus, whatever came of it. The key counts as
    // handled in each case, also when the delegate refuses.
    UIView::keyPressed({.code = UIKey::Code::enter});
    return true;
}

void UITextField::touched(TextSelectionGesture& gesture) {
    const bool wasEditing = isFirstResponder();
    if (!becomeFirstResponder()) return;
    // All of it is selected, since the next letter takes its place.
    if (!wasEditing && clearsOnInsertion && gesture.isTap()) return;
    // The place of the text may have changed with the focus.
    layoutIfNeeded();
    // What stands at the right goes on at its end, also when a person points at the room before it.
    const bool isBeside = textAlignment() == NSTextAlignment::right && gesture.isTap() &&
                          gesture.locationIn(editor.get()).x < editor->caretRect({0}).minX();
    if (isBeside) return setSelectedRange({text().size(), 0});
    editor->follow(gesture);
}

bool UITextField::openMenu(CGPoint point) {
    if (UIControl::openMenu(point)) return true;
    if (!becomeFirstResponder()) return false;
    layoutIfNeeded();
    // Converted only after layout, since the point depends on the editor's frame and scroll
    // position.
    editor->showMenuAt(editor->convertFrom(this, point));
    return true;
}
