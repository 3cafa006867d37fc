#pragma once

#include "tests/support/ScreenDriver.h"

// A person at a screen whose contents come from the catalogue: time goes by for both.
class CatalogueScreen : public ScreenDriver {
public:
    void load(double seconds) {
        until([end = clock().mediaTime() + seconds, this] { return clock().mediaTime() >= end; });
    }

    // False if it does not come true within half a minute.
    bool until(const std::function<bool()>& condition) {
        constexpr double step = 0.1;
        for (int i = 0; i < 300; ++i) {
            if (condition()) return true;
            runUntil([turns = 0]() mutable { return ++turns > 3; });
            wait(step);
        }
        return false;
    }
};
