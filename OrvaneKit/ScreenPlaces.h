#pragma once

#include "platform/ui/UIScreen.h"

// Measures and points of the screen. Views come and go beyond its edges.

inline CGSize screenSize() {
    return UIScreen::main().bounds().size;
}
inline double screenWidth() {
    return screenSize().width;
}
inline double screenHeight() {
    return screenSize().height;
}
inline double screenLongSide() {
    return std::max(screenWidth(), screenHeight());
}
inline CGPoint screenRightPoint() {
    return {screenWidth(), 0};
}
inline CGPoint screenLeftPoint() {
    return {-screenWidth(), 0};
}
inline CGPoint screenBottomLeftPoint() {
    return {0, screenHeight()};
}
inline CGPoint screenBottomCenterPoint() {
    return {screenWidth() / 2, screenHeight()};
}
