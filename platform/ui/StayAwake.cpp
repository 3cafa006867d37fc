/*
 * Asks the desktop's screen saver service over D-Bus to hold off, and later to go on as usual. The
 * request goes out without waiting, and its answer brings a cookie that has to be sent back to end
 * the inhibition. The latest wish and the cookie are kept for the whole process.
 */
#include "platform/ui/StayAwake.h"

#include "platform/foundation/SessionBus.h"

#include <QCoreApplication>
#include <QDBusConnection>
#include <QDBusPendingCallWatcher>
#include <QDBusPendingReply>

using namespace Qt::StringLiterals;

namespace {

QDBusMessage call(const char* method) {
    return QDBusMessage::createMethodCall(u"org.freedesktop.ScreenSaver"_s, u"/org/freedesktop/ScreenSaver"_s,
                                          u"org.freedesktop.ScreenSaver"_s, QString::fromLatin1(method));
}

bool isWanted = false;
quint32 cookie = 0;

void release() {
    // Zero stands for no cookie. If the wish is withdrawn before the answer has come, nothing is
    // sent here, and the handler of the answer calls this again.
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
    message << QCoreApplication::applicationName() << u"Working"_s;
    auto* watcher = new QDBusPendingCallWatcher(QDBusConnection::sessionBus().asyncCall(message));
    QObject::connect(watcher, &QDBusPendingCallWatcher::finished, watcher, [watcher] {
        const QDBusPendingReply<quint32> reply = *watcher;
        if (reply.isValid()) cookie = reply.value();
        // The work may have been shorter than the answer took.
        if (!isWanted) release();
        watcher->deleteLater();
    });
}
