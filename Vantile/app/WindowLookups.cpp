/*
 * Finds the screen that new ones can be presented from.
 */
#include "Vantile/app/WindowLookups.h"

#include "platform/ui/UIViewController.h"
#include "platform/ui/UIWindow.h"

Ref<UIViewController> topPresentedViewController() {
    const auto window = UIWindow::key();
    Ref<UIViewController> top = window ? window->rootViewController() : nullptr;
    // Each step goes one presentation up, until a screen presents nothing more.
    while (top && top->presentedViewController())
        top = top->presentedViewController();
    return top;
}
