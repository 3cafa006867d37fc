/*
 * Joins a rounded text field and a cancel button into one bar and turns what happens in them into
 * calls to the bar's own delegate. The field reports focus and clearing to the bar as its
 * delegate, and each edit through a control event. A clearing is only noted at first, in a flag
 * that the next text change uses up. The Escape key takes the same way as a tap on the button.
 */
#include "platform/ui/UISearchBar.h"

#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/KeyboardFocus.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UIKey.h"

using namespace Qt::StringLiterals;

namespace {

constexpr double height = 36, radius = 12, magnifierSize = 18, gap = 8;
constexpr double duration = 0.25;
// A symbol is drawn on a box of 1.4 times its point size.
constexpr double boxOfPoint = 1.4;

// Its signs stand a little nearer to the ends than in other fields.
class SearchField final : public UITextField {
public:
    CGRect leftViewRect(const CGRect& bounds) const override {
        return UITextField::leftViewRect(bounds).offsetBy(-nearer, 0);
    }
    CGRect clearButtonRect(const CGRect& bounds) const override {
        return UITextField::clearButtonRect(bounds).offsetBy(nearer, 0);
    }

private:
    static constexpr double nearer = 2;
};

} // namespace

UISearchBar::UISearchBar(const CGRect& frame)
    : UIView(frame)
    , field(make<SearchField>())
    , cancel(make<UIButton>(UIButtonConfiguration::plain().small(), localized("common.cancel_button"))) {
    // The image view is to be 18 wide, so the symbol gets 18 / 1.4, about 12.9 points.
    const auto magnifier = make<UIImageView>(UIImage::system(
        u"magnifyingglass"_s, {.pointSize = magnifierSize / boxOfPoint, .weight = UIImageSymbolWeight::semibold}));
    magnifier->setContentMode(UIViewContentMode::center);
    magnifier->setTintColor(UIColor::named(u"secondaryLabel"_s));
    magnifier->setFrame({0, 0, magnifierSize, magnifierSize});
    field->setBorderStyle(UITextField::BorderStyle::roundedRect);
    field->layer()->setCornerRadius(radius);
    field->setLeftView(magnifier);
    field->delegate = this;
    field->addTarget(this, &UISearchBar::textChanged, UIControlEvents::editingChanged);
    addSubview(field);
    cancel->addTarget(this, &UISearchBar::cancelled, UIControlEvents::touchUpInside);
    // Agrees with isCancelShown, which starts as false: setShowsCancelButton(false) returns early
    // and would not hide the button.
    cancel->setAlpha(0);
    addSubview(cancel);
}

// Fade and new frames happen in one closure, so that the field makes room while the button
// appears. Layout is called directly, since a layout put off until later would fall outside the
// animation.
void UISearchBar::setShowsCancelButton(bool shows, bool animated) {
    if (isCancelShown == shows) return;
    isCancelShown = shows;
    const auto change = [&] {
        cancel->setAlpha(shows ? 1 : 0);
        layoutSubviews();
    };
    if (animated) {
        animate(duration, change);
    } else {
        change();
    }
}

void UISearchBar::textFieldDidBeginEditing(UITextField&) {
    if (const auto told = delegate.lock()) told->searchBarTextDidBeginEditing(*this);
}

void UISearchBar::textFieldDidEndEditing(UITextField&) {
    if (const auto told = delegate.lock()) told->searchBarTextDidEndEditing(*this);
}

// The delegate may let go of the bar, hence the reference held throughout. The flag is reset
// before the delegate is called, so that a text change made from there doesn't count as a clearing
// too.
void UISearchBar::textChanged() {
    const Ref<UIView> alive(this);
    const bool isCleared = std::exchange(isClearing, false);
    const auto told = delegate.lock();
    if (told) told->searchBarTextDidChange(*this, text());
    if (told && isCleared) told->searchBarTextWasCleared(*this);
}

void UISearchBar::cancelled() {
    if (const auto told = delegate.lock()) told->searchBarCancelButtonClicked(*this);
}

bool UISearchBar::keyPressed(const UIKey& key) {
    if (key.code == UIKey::Code::down && field->isFirstResponder() && moveBelow(*field)) return true;
    // The field has just let go of the keys. Whoever typed by keys alone goes on among what was found.
    if (key.code == UIKey::Code::enter && hasKeyboardFocus(*field) && moveBelow(*field)) return true;
    // Escape works whether or not the button is shown. The delegate hears of the cancelling while
    // the field still has the focus, and since it may let go of the bar there, the reference keeps
    // the field usable afterwards.
    if (key.code != UIKey::Code::escape || !field->isFirstResponder()) return UIView::keyPressed(key);
    const Ref<UIView> alive(this);
    cancelled();
    field->resignFirstResponder();
    return true;
}

CGSize UISearchBar::intrinsicContentSize() const {
    return {noIntrinsicMetric, height};
}

// With a width of 320 and a button 60 wide, the field gets 320 - 68 = 252 and the button starts at
// 260. A hidden button keeps its place at the end, transparent, while the field takes the whole
// width.
void UISearchBar::layoutSubviews() {
    const CGRect& own = bounds();
    const CGSize button = cancel->intrinsicContentSize();
    const double room = isCancelShown ? button.width + gap : 0;
    field->setFrame({own.minX(), own.midY() - height / 2, own.width() - room, height});
    cancel->setFrame({own.maxX() - button.width, own.midY() - button.height / 2, button.width, button.height});
}
