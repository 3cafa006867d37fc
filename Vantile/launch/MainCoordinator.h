#pragma once

#include "platform/foundation/Object.h"

class MainViewController;
class UIWindow;

// Decides what the window shows.
class MainCoordinator final : public Object {
public:
    explicit MainCoordinator(const Ref<UIWindow>& window);
    ~MainCoordinator() override;

    void showMainScreen();

private:
    const Ref<UIWindow> window;
};
