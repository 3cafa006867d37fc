/*
 * Keeps the accessory view found along the responder chain docked at the foot of the window, and
 * posts the keyboard notifications. FocusChange objects bracket each move of the focus, and the
 * last to end calls reload() and then tell(). That order matters, since tell() reports the height
 * of the dock that reload() has left.
 */
#include "platform/ui/KeyboardArea.h"

#include "platform/foundation/NotificationCenter.h"
#include "platform/ui/UIWindow.h"

namespace {

constexpr double duration = 0.25;

} // namespace

// Lies between the accessory view and its owner in the chain.
class KeyboardArea::Dock final : public UIView {
public:
    Dock(const CGRect& frame, const Ref<UIView>& content, UIResponder* owner)
        : UIView(frame)
        , content(content)
        , owner(owner) {
        content->setFrame(bounds());
        addSubview(content);
    }

    // With the focus inside the accessory view, the search in reload() climbs through here to the
    // owner and finds the same view again.
    UIResponder* nextResponder() const override { return owner.lock().get(); }

    const Ref<UIView> content;
    Weak<UIResponder> owner;
};

KeyboardArea::KeyboardArea(UIWindow& window)
    : window(window) {}

KeyboardArea::~KeyboardArea() = default;

KeyboardArea::FocusChange::FocusChange(KeyboardArea& area)
    : area(area)
    , alive(&area.window) {
    ++area.changes;
}

KeyboardArea::FocusChange::~FocusChange() {
    // Changes may nest: with two open, the inner one leaves the count at 1 and stays silent.
    if (--area.changes > 0) return;
    area.reload();
    area.tell();
}

void KeyboardArea::reload() {
    for (UIResponder* each = window.firstResponder().get(); each; each = each->nextResponder()) {
        if (const auto view = each->inputAccessoryView()) return show(view, each);
    }
    hide();
}

Ref<UIView> KeyboardArea::view() const {
    return dock;
}

void KeyboardArea::show(const Ref<UIView>& view, UIResponder* owner) {
    // Still docked, so it stays without sliding in anew; only the owner may differ.
    if (dock && dock->content == view && view->superview() == dock.get()) {
        dock->owner = Weak<UIResponder>(owner);
        return;
    }
    hide();
    const double wanted = view->bounds().height();
    const CGSize screen = window.bounds().size;
    // A view without a height yet gets its intrinsic one: 44 on a screen of 800 slides from 800 up
    // to 756.
    const CGSize size{screen.width, wanted > 0 ? wanted : std::max(view->intrinsicContentSize().height, 0.0)};
    dock = make<Dock>(CGRect({0, screen.height}, size), view, owner);
    window.addSubview(dock);
    UIView::animate(duration, [&] { dock->setFrame({{0, screen.height - size.height}, size}); });
}

void KeyboardArea::hide() {
    // The dock is given up before editing ends, so a call that comes back here meanwhile finds
    // nothing to hide.
    const Ref<Dock> leaving = std::exchange(dock, nullptr);
    if (!leaving) return;
    window.endEditing(*leaving);
    leaving->setUserInteractionEnabled(false);
    UIView::animate(
        duration, [&] { leaving->setFrame(leaving->frame().offsetBy(0, leaving->bounds().height())); },
        [leaving](bool) { leaving->removeFromSuperview(); });
}

void KeyboardArea::tell() {
    const Ref<UIResponder> now = window.firstResponder();
    const bool isText = now && now->textInput();
    // Going from one text to another is told again, staying in the same one is not, and an end is
    // told only after a beginning.
    if (isText ? editor == Weak<UIResponder>(now) : !isEditing) return;
    isEditing = isText;
    editor = isText ? Weak<UIResponder>(now) : nullptr;
    const CGSize screen = window.bounds().size;
    const double height = dock ? dock->bounds().height() : 0;
    NotificationCenter::default_().post(
        isText ? UIResponder::keyboardWillShowNotification : UIResponder::keyboardWillHideNotification, nullptr,
        {{UIResponder::keyboardFrameEndUserInfoKey, CGRect(0, screen.height - height, screen.width, height)}});
}
