#include "PellamComponents/FloatingButtons.h"

#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UINavigationController.h"
#include "platform/ui/UIStackView.h"
#include "platform/ui/columnsFor.h"

namespace {

constexpr double floatingHeight = 52, floatingBottom = 20, heightInBar = 40;

void dress(UIButton& button, bool isInBar) {
    UIButtonConfiguration look = *button.configuration();
    const double height = isInBar ? heightInBar : floatingHeight, side = isInBar ? 16 : 24;
    look.font = UIFont::system(isInBar ? 15 : 17, UIFont::Weight::semibold);
    look.cornerRadius = height / 2;
    look.minimumSize = {0, height};
    look.contentInsets = {0, side, 0, side};
    look.imagePadding = isInBar ? 8 : 10;
    button.setConfiguration(look);
    button.layer()->setShadowOpacity(isInBar ? 0 : 0.35);
}

} // namespace

FloatingButtons::FloatingButtons(UIViewController& screen)
    : screen(screen)
    , foot(make<UIStackView>()) {
    foot->setSpacing(12);
    foot->pin(Anchor::centerX);
    foot->pin(Anchor::bottom, -floatingBottom);
    screen.view()->addSubview(foot);
}

Ref<UIButton> FloatingButtons::add(const UIButtonConfiguration& look, const char* title, const char* symbol,
                                   std::function<void()> action) {
    const auto button = make<UIButton>(look, localized(QLatin1String(title)));
    button->setImage(UIImage::system(QLatin1String(symbol), {.pointSize = 17}));
    button->layer()->setShadowOffset({0, 8});
    button->layer()->setShadowRadius(12);
    button->on(UIControlEvents::touchUpInside, std::move(action));
    return button;
}

void FloatingButtons::show(const std::vector<Ref<UIButton>>& buttons) {
    if (buttons == shown) return;
    shown = buttons;
    place();
}

void FloatingButtons::layOut() {
    const bool next = isWideRoom(screen.view()->bounds().width()) && screen.navigationController();
    if (next != std::exchange(inBar, next)) place();
}

void FloatingButtons::place() {
    for (const Ref<UIView>& each : std::vector(foot->arrangedSubviews()))
        each->removeFromSuperview();
    UINavigationItem::Items inItem;
    for (const Ref<UIButton>& button : shown) {
        dress(*button, inBar);
        if (!inBar) {
            foot->addArrangedSubview(button);
            continue;
        }
        button->sizeToFit();
        inItem.insert(inItem.begin(), make<UIBarButtonItem>(Ref<UIView>(button)));
    }
    screen.navigationItem().setForemostItems(inItem);
}
