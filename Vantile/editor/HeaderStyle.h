#pragma once

// What stands above the page.
struct HeaderStyle {
    enum Kind {
        // The usual buttons.
        navigation,
        // Nothing, while a tool is open that keeps `reserved` points at the foot of the screen.
        none
    };

    Kind kind = navigation;
    double reserved = 0;
};
