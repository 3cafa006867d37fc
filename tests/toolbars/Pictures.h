#pragma once

#include "platform/ui/UIImageView.h"
#include "tests/support/TestClock.h"

#include <algorithm>

// Cells show their pictures when these are made.
inline bool lacksPictures(const UIView& view) {
    if (view.isHidden() || view.alpha() == 0 || view.bounds().isEmpty()) return false;
    const auto* picture = dynamic_cast<const UIImageView*>(&view);
    if (picture && !picture->image()) return true;
    return std::ranges::any_of(view.subviews(), [](const auto& each) { return lacksPictures(*each); });
}

inline void waitForPictures(const Ref<UIView>& view) {
    EXPECT_TRUE(runUntil([&] { return !lacksPictures(*view); }));
}
