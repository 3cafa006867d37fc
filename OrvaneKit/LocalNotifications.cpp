/*
 * Schedules one notification a number of calendar units from now and returns the date that the
 * notification centre answers with.
 */
#include "OrvaneKit/LocalNotifications.h"

#include "platform/foundation/Clock.h"
#include "platform/foundation/UUID.h"
#include "platform/foundation/UserNotifications.h"

using namespace Qt::StringLiterals;

LocalNotificationsError::LocalNotificationsError()
    : Error(u"LocalNotificationsError"_s, 0, u"authorizationStatusNotAuthorized"_s) {}

std::optional<Date> scheduleNotification(const LocalNotification& notification, int count, Calendar::Unit after) {
    auto& center = UNUserNotificationCenter::current();
    // Comes first, so without permission nothing is scheduled and the caller gets an exception,
    // not an empty date.
    if (!center.isAuthorized()) throw LocalNotificationsError();
    const Calendar calendar = Calendar::current();
    const Date due = calendar.adding(count, after, Clock::current().now());
    // A fresh UUID for a notification without identifier keeps it from replacing one that waits.
    return center.add({notification.identifier ? *notification.identifier : uuidString(),
                       notification.title,
                       notification.body,
                       notification.badge,
                       {calendar.components(due), notification.repeats}},
                      due);
}
