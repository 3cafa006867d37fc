#pragma once

#include "platform/foundation/Object.h"

#include <QString>

#include <memory>

class UIWindow;

// The desktop's window around the screen. The screen stands in its middle on black and grows and shrinks evenly with
// it. It is painted on the pool, at most 60 times a second, only where it has changed, and not at all while nothing
// does.
class ScreenWindow {
public:
    ScreenWindow(const Ref<UIWindow>& window, const QString& title);
    ~ScreenWindow();

    void show();

private:
    class Surface;
    std::unique_ptr<Surface> surface;
};
