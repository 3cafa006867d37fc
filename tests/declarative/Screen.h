#pragma once

#include "platform/declarative/UIHostingController.h"
#include "platform/declarative/declarative.h"
#include "tests/support/ScreenDriver.h"

inline void PrintTo(const CGRect& rect, std::ostream* out) {
    *out << rect.minX() << ", " << rect.minY() << ", " << rect.width() << " x " << rect.height();
}

// A declarative view that fills the screen.
class Screen : public ScreenDriver {
public:
    explicit Screen(const View& view)
        : controller(make<UIHostingController>(view)) {
        window().setRootViewController(controller);
        wait(0);
    }

    // Where on the screen the text or name stands.
    CGRect place(const QString& text) {
        const Ref<UIView> found = find(text);
        return found->convertTo(nullptr, found->bounds());
    }

    const Ref<UIHostingController> controller;
};
