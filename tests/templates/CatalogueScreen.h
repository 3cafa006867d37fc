#pragma once

#include "platform/ui/UIScrollView.h"
#include "tests/support/ScreenDriver.h"

// A person at a screen whose contents come from the catalogue: time goes by for both.
class CatalogueScreen : public ScreenDriver {
public:
    using ScreenDriver::ScreenDriver;

    void load(double seconds) {
        until([end = clock().mediaTime() + seconds, this] { return clock().mediaTime() >= end; });
    }

    Ref<UIScrollView> scrollViewAt(CGPoint place) {
        Ref<UIView> view = window().hitTest(place);
        while (!as<UIScrollView>(view))
            view = Ref(view->superview());
        return as<UIScrollView>(view);
    }
};
