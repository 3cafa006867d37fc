/*
 * Passes messages to Qt's logging, one category per severity, if the matching bit of `output` is
 * set at the time of the call.
 */
#include "composition/Log.h"

#include <QLoggingCategory>

void Log::error(const QString& message) {
    static const QLoggingCategory category("com.orvane.composition.error");
    // The message goes in as an argument, so percent signs in it are not read as a format.
    if (output & errors) qCCritical(category, "%s", qUtf8Printable(message));
}

void Log::warning(const QString& message) {
    static const QLoggingCategory category("com.orvane.composition.warning");
    if (output & warnings) qCWarning(category, "%s", qUtf8Printable(message));
}
