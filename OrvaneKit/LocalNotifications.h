#pragma once

#include "platform/foundation/Calendar.h"
#include "platform/foundation/Error.h"

// The person has not allowed notifications.
class LocalNotificationsError final : public Error {
public:
    LocalNotificationsError();
};

struct LocalNotification {
    QString title, body;
    // Takes the place of one that waits under the same identifier. Without one it stands for itself.
    std::optional<QString> identifier = {};
    std::optional<int> badge = {};
    // Each month, on that day and at that time.
    bool repeats = false;
};

// Notifies the person later, for as long as the program runs. Returns the date at which that is due.
std::optional<Date> scheduleNotification(const LocalNotification& notification, int count, Calendar::Unit after);
