#pragma once

#include <vector>

// A desktop cannot tap on a fingertip: what would be felt is only written down, for tests.
struct Haptic {
    enum class Kind { selection, impact, notification };

    Kind kind = Kind::selection;
    // The style of an impact or the type of a notification.
    int variant = 0;
    double intensity = 1;

    bool operator==(const Haptic&) const = default;
};

// The last hundred.
const std::vector<Haptic>& recordedHaptics();
void forgetHaptics();

class UISelectionFeedbackGenerator {
public:
    void selectionChanged() const;
};

class UIImpactFeedbackGenerator {
public:
    enum class Style { light, medium, heavy, soft, rigid };

    explicit UIImpactFeedbackGenerator(Style style = Style::medium)
        : style(style) {}
    void impactOccurred(double intensity = 1) const;

private:
    Style style;
};

class UINotificationFeedbackGenerator {
public:
    enum class FeedbackType { success, warning, error };

    void notificationOccurred(FeedbackType type) const;
};
