#include "platform/ui/StayAwake.h"

#include "platform/foundation/SessionBus.h"

#include <QCoreApplication>
#include <QDBusConnection>
#include <QDBusPendingCallWatcher>
#include <QDBusPendingReply>

namespace {

QDBusMessage call(const char* method) {
    return QDBusMessage::createMethodCall(QStringLiteral("org.freedesktop.ScreenSaver"),
                                          QStringLiteral("/org/freedesktop/ScreenSaver"),
                                          QStringLiteral("org.freedesktop.ScreenSaver"), QString::fromLatin1(method));
}

bool isWanted = false;
quint32 cookie = 0;

void release() {
    if (!cookie) return;
    QDBusMessage message = call("UnInhibit");
    message << std::exchange(cookie, 0);
    QDBusConnection::sessionBus().send(message);
}

} // namespace

void keepDesktopAwake(bool isNeeded) {
    if (std::exchange(isWanted, isNeeded) == isNeeded || !hasSessionBus()) return;
    if (!isNeeded) return release();
    QDBusMessage message = call("Inhibit");
    message << QCoreApplication::applicationName() << QStringLiteral("Working");
    auto* watcher = new QDBusPendingCallWatcher(QDBusConnection::sessionBus().asyncCall(message));
    QObject::connect(watcher, &QDBusPendingCallWatcher::finished, watcher, [watcher] {
        const QDBusPendingReply<quint32> reply = *watcher;
        if (reply.isValid()) cookie = reply.value();
        // The work may have been shorter than the answer took.
        if (!isWanted) release();
        watcher->deleteLater();
    });
}
