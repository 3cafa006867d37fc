#pragma once

#include "platform/foundation/Object.h"
#include "platform/layers/CAMediaTimingFunction.h"
#include "platform/layers/CATransaction.h"

#include <functional>

class CAAnimation;

inline constexpr CAMediaTimingFunction easeInOutQuad{0.455, 0.03, 0.515, 0.955};
inline constexpr CAMediaTimingFunction easeOutCubic{0.215, 0.61, 0.355, 1};
inline constexpr CAMediaTimingFunction easeInCubic{0.55, 0.055, 0.675, 0.19};
inline constexpr CAMediaTimingFunction easeOutQuad{0.25, 0.46, 0.45, 0.94};
inline constexpr CAMediaTimingFunction easeInQuad{0.55, 0.085, 0.68, 0.53};

// Layers never animate by themselves, so both just make the changes. The names say what the caller counts on.
namespace CATransaction {

inline void performWithoutActions(const std::function<void()>& changes) {
    changes();
}

// For changes that go along with an animation, which adds its own.
inline void perform(const Ref<const CAAnimation>& /*matching*/, const std::function<void()>& changes) {
    changes();
}

} // namespace CATransaction
