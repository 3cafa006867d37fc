/*
 * Plays one haptic for a style, with a feedback generator that is made for the call and dropped
 * after it.
 */
#include "OrvaneKit/Haptics.h"

#include "platform/ui/UIFeedbackGenerator.h"

void Vibrate(VibroStyle style) {
    using Impact = UIImpactFeedbackGenerator;
    using Notification = UINotificationFeedbackGenerator;
    // Each style has its case and there is no default, so a compiler can warn when a new style is
    // left out.
    switch (style) {
    case VibroStyle::light:
        return Impact(Impact::Style::light).impactOccurred();
    case VibroStyle::medium:
        return Impact(Impact::Style::medium).impactOccurred();
    case VibroStyle::heavy:
        return Impact(Impact::Style::heavy).impactOccurred();
    case VibroStyle::soft:
        return Impact(Impact::Style::soft).impactOccurred();
    case VibroStyle::success:
        return Notification().notificationOccurred(Notification::FeedbackType::success);
    case VibroStyle::warning:
        return Notification().notificationOccurred(Notification::FeedbackType::warning);
    case VibroStyle::error:
        return Notification().notificationOccurred(Notification::FeedbackType::error);
    // Uses the selection generator, which has no strength or type to choose.
    case VibroStyle::minimal:
        return UISelectionFeedbackGenerator().selectionChanged();
    }
}
