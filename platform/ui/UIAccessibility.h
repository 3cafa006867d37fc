#pragma once

#include <QString>

// What a person has told the desktop about themselves.
namespace UIAccessibility {

extern const QString reduceMotionStatusDidChangeNotification;

// Things that move by themselves disturb them. False until the desktop has said so.
bool isReduceMotionEnabled();
void setReduceMotionEnabled(bool isEnabled);

// Asks the desktop, and again whenever the person comes back to the program.
void followDesktop();

} // namespace UIAccessibility
