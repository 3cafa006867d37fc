#pragma once

#include "platform/foundation/Object.h"

#include <QString>

#include <functional>
#include <vector>

class MainViewController;
class UIWindow;

// Decides what the window shows.
class MainCoordinator final : public Object {
public:
    explicit MainCoordinator(const Ref<UIWindow>& window);
    ~MainCoordinator() override;

    // The first run, for who has not seen it, or the main screen. The setting VANTILE_ONBOARDING knows better.
    void start();
    void startOnboarding();
    void showOnboardingVariant(const QString& variant);
    void showMainScreen();

    // At once if the main screen is there, or when it comes.
    void onMainScreen(std::function<void()> action);

private:
    const Ref<UIWindow> window;
    bool isOnMainScreen = false;
    std::vector<std::function<void()>> waiting;
};
