#pragma once

#include "platform/ui/UIScrollView.h"
#include "tests/support/ScreenDriver.h"

#include <QElapsedTimer>

// A person at a screen whose contents come from the catalogue: time goes by for both.
class CatalogueScreen : public ScreenDriver {
public:
    void load(double seconds) {
        until([end = clock().mediaTime() + seconds, this] { return clock().mediaTime() >= end; });
    }

    Ref<UIScrollView> scrollViewAt(CGPoint place) {
        Ref<UIView> view = window().hitTest(place);
        while (!as<UIScrollView>(view))
            view = Ref(view->superview());
        return as<UIScrollView>(view);
    }

    // False if it does not come true. The catalogue needs real time, and more of it on a busy computer.
    bool until(const std::function<bool()>& condition) {
        constexpr double step = 0.1;
        constexpr int patience = 20'000;
        QElapsedTimer waited;
        waited.start();
        while (!condition()) {
            if (waited.elapsed() > patience) return false;
            runUntil([turns = 0]() mutable { return ++turns > 3; });
            wait(step);
        }
        return true;
    }
};
