#include "platform/ui/ButtonTip.h"

#include "platform/foundation/Clock.h"
#include "platform/ui/ListCell.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UIScrollView.h"
#include "platform/ui/UIWindow.h"
#include "platform/ui/spokenName.h"

#include <algorithm>

namespace {

constexpr double rest = 0.6, duration = 0.15;
constexpr double height = 28, padding = 10, gap = 4, screenMargin = 8;

bool hasWords(const UIView& view) {
    if (view.isHidden()) return false;
    const auto* label = dynamic_cast<const UILabel*>(&view);
    return (label && !label->text().isEmpty()) ||
           std::ranges::any_of(view.subviews(), [](const auto& child) { return hasWords(*child); });
}

// What a button says about its state comes after its name.
QString tipFor(const UIView& button) {
    const QString state = dynamic_cast<const UIButton*>(&button) ? button.accessibilityValue() : QString();
    return spokenName(button) + (state.isEmpty() ? state : " · " + state);
}

// A sample in a list or a grid.
bool isChoice(const UIView& view) {
    const auto* cell = dynamic_cast<const ListCell*>(&view);
    return cell ? cell->tellsName : !view.accessibilityLabel().isEmpty() && !view.gestureRecognizers().empty();
}

// The innermost button or choice that lies there, if it only shows a picture.
Ref<UIView> wordlessButton(UIWindow& window, CGPoint place) {
    for (Ref<UIView> view = window.hitTest(place); view; view = view->superview()) {
        if (dynamic_cast<UIControl*>(view.get()) || isChoice(*view)) return hasWords(*view) ? nullptr : view;
        // Between the choices.
        if (dynamic_cast<UIScrollView*>(view.get())) return nullptr;
    }
    return nullptr;
}

} // namespace

ButtonTip::ButtonTip(UIWindow& window)
    : window(window) {}

ButtonTip::~ButtonTip() {
    *self = nullptr;
}

void ButtonTip::pointAt(CGPoint place) {
    const auto next = wordlessButton(window, place);
    if (next == button.lock()) return;
    hide();
    button = Weak<UIView>(next);
    if (!next || tipFor(*next).isEmpty()) return;
    Clock::current().schedule(Clock::current().mediaTime() + rest, [self = self, expected = rests] {
        if (*self && (*self)->rests == expected) (*self)->show();
    });
}

void ButtonTip::hide() {
    ++rests;
    if (const auto old = std::exchange(bubble, nullptr)) {
        UIView::animate(duration, [&] { old->setAlpha(0); }, [old](bool) { old->removeFromSuperview(); });
    }
}

void ButtonTip::show() {
    const auto named = button.lock();
    if (!named || named->window() != &window) return;
    const auto words = make<UILabel>();
    words->setText(tipFor(*named));
    words->setFont(UIFont::system(13));
    words->setTextColor(UIColor::named("label"));
    const double most = window.bounds().width() - 2 * (screenMargin + padding);
    const double textWidth = std::min(std::ceil(words->intrinsicContentSize().width), most);
    words->setFrame({padding, 0, textWidth, height});

    // Below the button, where that has room.
    const CGRect place = named->convertTo(&window, named->bounds());
    const double width = textWidth + 2 * padding, below = place.maxY() + gap;
    const double x = std::clamp(place.midX() - width / 2, screenMargin, window.bounds().width() - screenMargin - width);
    const bool hasRoom = below + height + screenMargin <= window.bounds().height();
    bubble = make<UIView>(CGRect(x, hasRoom ? below : place.minY() - gap - height, width, height));
    bubble->setUserInteractionEnabled(false);
    bubble->setBackgroundColor(UIColor::named("toolbarItemBackgroundColor"));
    CALayer& layer = *bubble->layer();
    layer.setCornerRadius(10);
    layer.setBorderWidth(0.5);
    layer.setBorderColor(UIColor::gray(1, 0.12));
    layer.setShadowOpacity(0.35);
    layer.setShadowOffset({0, 8});
    layer.setShadowRadius(12);
    bubble->addSubview(words);
    bubble->setAlpha(0);
    window.addSubview(bubble);
    UIView::animate(duration, [&] { bubble->setAlpha(1); });
}
