/*
 * Short tests of a gesture's state. `isOver` relies on the order of the states, in which the final
 * ones come after `changed`.
 */
#pragma once

#include "platform/ui/UIGestureRecognizer.h"

inline bool hasBegun(const UIGestureRecognizer& gesture) {
    return gesture.state() == UIGestureRecognizer::State::began;
}

inline bool isCancelled(const UIGestureRecognizer& gesture) {
    return gesture.state() == UIGestureRecognizer::State::cancelled;
}

// Ended or cancelled.
inline bool isOver(const UIGestureRecognizer& gesture) {
    return gesture.state() > UIGestureRecognizer::State::changed;
}
