/*
 * Keeps one list of the haptic events that the generators ask for, in the order in which they
 * came.
 */
#include "platform/ui/UIFeedbackGenerator.h"

namespace {

std::vector<Haptic> haptics;

void record(const Haptic& haptic) {
    constexpr std::size_t most = 100;
    // The oldest entry makes room: the 101st event drops the first, and the list stays at 100.
    if (haptics.size() == most) haptics.erase(haptics.begin());
    haptics.push_back(haptic);
}

} // namespace

const std::vector<Haptic>& recordedHaptics() {
    return haptics;
}

void forgetHaptics() {
    haptics.clear();
}

void UISelectionFeedbackGenerator::selectionChanged() const {
    record({Haptic::Kind::selection, 0, 1});
}

void UIImpactFeedbackGenerator::impactOccurred(double intensity) const {
    record({Haptic::Kind::impact, int(style), intensity});
}

void UINotificationFeedbackGenerator::notificationOccurred(FeedbackType type) const {
    record({Haptic::Kind::notification, int(type), 1});
}
