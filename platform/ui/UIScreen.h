#pragma once

#include "platform/graphics/Geometry.h"

#include <cmath>

// The one screen that the app sees: always upright and of the same size, however large the desktop shows it.
class UIScreen {
public:
    static UIScreen& main();

    CGRect bounds() const { return {{}, tablet ? CGSize{820, 1180} : CGSize{390, 844}}; }
    // Pixels of a point.
    double scale() const { return 2; }
    CGRect nativeBounds() const { return {{}, bounds().size * scale()}; }

    // A setting, made before the first window.
    bool isTablet() const { return tablet; }
    void setTablet(bool isTablet) { tablet = isTablet; }

private:
    bool tablet = false;
};

// The nearest place where an edge is sharp.
inline double onPixel(double place) {
    const double scale = UIScreen::main().scale();
    return std::round(place * scale) / scale;
}
