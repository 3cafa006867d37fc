/*
 * Keeps one flag that says whether movement is to be reduced, and fills it from the settings
 * portal on the session bus. followDesktop asks once straight away and again at each
 * didBecomeActive notification. The answer comes later through a watcher, is weighed against a
 * short table of signs and ends in setReduceMotionEnabled, which posts a notification when the
 * flag really changes.
 */
#include "platform/ui/UIAccessibility.h"

#include "platform/foundation/MainLoop.h"
#include "platform/foundation/NotificationCenter.h"
#include "platform/foundation/SessionBus.h"
#include "platform/ui/UIApplication.h"

#include <QDBusArgument>
#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusPendingCallWatcher>

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

bool isMotionReduced = false;

// Each desktop has its own word for it.
struct Sign {
    const char* area;
    const char* key;
    // The number that asks for less movement: 1 where the setting reduces motion, 0 where it
    // switches animations on or sets how long they last.
    double value;
};
constexpr Sign signs[]{{"org.freedesktop.appearance", "reduced-motion", 1},
                       {"org.gnome.desktop.interface", "enable-animations", 0},
                       {"org.kde.kdeglobals.KDE", "AnimationDurationFactor", 0}};

// One matching sign is enough. A key that the desktop lacks gives an invalid QVariant, which
// converts to 0 with isNumber false; without that second test a missing enable-animations would
// pass for one that is 0.
bool reducesMotion(const QMap<QString, QVariantMap>& settings) {
    return std::ranges::any_of(signs, [&](const Sign& sign) {
        bool isNumber = false;
        const QVariant value = settings.value(QString::fromLatin1(sign.area)).value(QString::fromLatin1(sign.key));
        return value.toDouble(&isNumber) == sign.value && isNumber;
    });
}

// The answer may take long, or never come.
void askDesktop() {
    static bool isAsking = false;
    // While a question is open no other is sent, however often the program becomes active. The
    // watcher's block opens the way again.
    if (isAsking || !hasSessionBus()) return;
    isAsking = true;
    auto question =
        QDBusMessage::createMethodCall(u"org.freedesktop.portal.Desktop"_s, u"/org/freedesktop/portal/desktop"_s,
                                       u"org.freedesktop.portal.Settings"_s, u"ReadAll"_s);
    QStringList areas;
    for (const Sign& sign : signs)
        areas << QString::fromLatin1(sign.area);
    question << areas;
    auto* watcher = new QDBusPendingCallWatcher(QDBusConnection::sessionBus().asyncCall(question));
    QObject::connect(watcher, &QDBusPendingCallWatcher::finished, watcher, [watcher] {
        const MainLoop::Turn turn;
        isAsking = false;
        const QDBusMessage answer = watcher->reply();
        watcher->deleteLater();
        // An error or a reply of another shape leaves the flag as it was. The signature is tested
        // first, because constFirst needs an argument to be there.
        if (answer.type() != QDBusMessage::ReplyMessage || answer.signature() != u"a{sa{sv}}") return;
        UIAccessibility::setReduceMotionEnabled(
            reducesMotion(qdbus_cast<QMap<QString, QVariantMap>>(answer.arguments().constFirst())));
    });
}

} // namespace

const QString UIAccessibility::reduceMotionStatusDidChangeNotification =
    u"UIAccessibilityReduceMotionStatusDidChangeNotification"_s;

bool UIAccessibility::isReduceMotionEnabled() {
    return isMotionReduced;
}

void UIAccessibility::setReduceMotionEnabled(bool isEnabled) {
    if (std::exchange(isMotionReduced, isEnabled) == isEnabled) return;
    NotificationCenter::default_().post(reduceMotionStatusDidChangeNotification);
}

void UIAccessibility::followDesktop() {
    askDesktop();
    // Being static, the observer is added once, even if followDesktop is called again.
    static const Token token = NotificationCenter::default_().addObserver(UIApplication::didBecomeActiveNotification,
                                                                          [](const Notification&) { askDesktop(); });
}
