#pragma once

#include "platform/graphics/Geometry.h"

// The one screen that the app sees: always upright and of the same size, however large the desktop shows it.
class UIScreen {
public:
    static UIScreen& main();

    CGRect bounds() const { return {{}, size}; }
    // Pixels of a point.
    double scale() const { return 2; }
    CGRect nativeBounds() const { return {{}, size * scale()}; }

    // A setting that counts before the first window.
    void useTabletForm() { size = {820, 1180}; }

private:
    CGSize size{390, 844};
};
