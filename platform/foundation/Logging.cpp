/*
 * Sends each line of text to the console, the system's log and rolling files, depending on what
 * keepLogs has set up. One lock covers both the settings and the writing, so lines from several
 * threads do not get mixed up.
 */
#include "platform/foundation/Logging.h"

#include "platform/foundation/Clock.h"
#include "platform/foundation/RollingFile.h"

#include <syslog.h>

#include <cstdio>

using namespace Qt::StringLiterals;

void print(const QString& text) {
    Logging::shared().write(text);
}

Logging& Logging::shared() {
    // Never destroyed: what ends after `main` may still have something to say.
    static Logging& logging = *new Logging;
    return logging;
}

Logging::Logging() = default;
Logging::~Logging() = default;

void Logging::keepLogs(const QString& folder, bool alsoOnConsole) {
    const std::lock_guard lock(mutex);
    isOnConsole = alsoOnConsole;
    openlog("vantile", LOG_PID, LOG_USER);
    file = std::make_unique<RollingFile>(folder, u"vantile"_s, 10'485'760, 7);
}

void Logging::write(const QString& text) {
    // Converted before the lock is taken, so that other threads wait only for the writing itself.
    const QByteArray line = text.toUtf8();
    const std::lock_guard lock(mutex);
    if (isOnConsole) {
        std::fwrite(line.constData(), 1, static_cast<std::size_t>(line.size()), stdout);
        std::fputc('\n', stdout);
        std::fflush(stdout);
    }
    if (!file) return;
    // The text is an argument and not the format, so a percent sign in it stays as it is.
    syslog(LOG_INFO, "%s", line.constData());
    file->append(iso8601Text(Clock::current().now()).toLatin1() + ' ' + line);
}
