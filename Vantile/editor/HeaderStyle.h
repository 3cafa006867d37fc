#pragma once

#include <QString>

// What stands above the page.
struct HeaderStyle {
    enum Kind {
        // The usual buttons.
        navigation,
        // Nothing, while a tool is open that keeps `reserved` points at the foot of the screen.
        none,
        // Only the button that ends what the person does.
        done,
        // What the open tool is called, and the button that closes it.
        support
    };

    Kind kind = navigation;
    double reserved = 0;
    QString title = {};
};
