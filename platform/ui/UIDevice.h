#pragma once

#include <QString>

// What the app takes the computer for.
class UIDevice {
public:
    static UIDevice& current();

    // "18.5", from the version that ProcessInfo has.
    QString systemVersion() const;
    // Of the hardware, as in "x86_64".
    QString machineName() const;
};
