#include "OrvaneKit/Controllers.h"

#include "platform/ui/UINavigationController.h"

#include <algorithm>

bool isModal(const UIViewController& controller) {
    if (const auto* stack = controller.navigationController()) {
        const auto& screens = stack->viewControllers();
        const auto found =
            std::find_if(screens.begin(), screens.end(), [&](const auto& each) { return each.get() == &controller; });
        if (found != screens.begin() && found != screens.end()) return false;
    }
    return controller.presentingViewController();
}
