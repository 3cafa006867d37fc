/*
 * Plans a series of local notifications over 55 days and keeps an autostart entry, so that they
 * can also be shown when nobody has opened the program. A yes to the question leads to
 * setRemindersOn, which stores the permission, plans the series and then writes or removes the
 * entry. The start at login shows what was missed and takes the entry away once showMissed answers
 * false. Two flags in UserDefaults remember that the question was put and that a series was
 * planned.
 */
#include "Vantile/onboarding/Reminders.h"

#include "OrvaneKit/LocalNotifications.h"
#include "OrvaneKit/OrvaneAlert.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/Random.h"
#include "platform/foundation/UserDefaults.h"
#include "platform/foundation/UserNotifications.h"

#include <QCoreApplication>
#include <QStandardPaths>

#include <random>

using namespace Qt::StringLiterals;

namespace {

const QString askedKey = u"remindersAsked"_s, plannedKey = u"ReminderNotifySend"_s;

constexpr std::array reminderTitles{"😎", "👻", "👀", "😏", "🏄🏻‍♂️", "🙈", "📸", "🎬",
                                    "🔥", "😇", "😈", "🏆"};
constexpr std::array days{1, 3, 7, 14, 21, 31, 45, 55};

// Anew only when all have come.
void scheduleReminderNotifications() {
    auto& defaults = UserDefaults::standard();
    const bool areSomeLeft = !UNUserNotificationCenter::current().pendingNotificationRequests().empty();
    // A series stays as it is while the flag is set and at least one request is pending, so
    // switching on twice does not double the reminders.
    if (defaults.codable<bool>(plannedKey).value_or(false) && areSomeLeft) return;
    // Both bounds are included: 12 titles give indices 0 to 11. The draws are independent, so a
    // title can come twice.
    std::uniform_int_distribution<std::size_t> anyTitle(0, reminderTitles.size() - 1);
    SystemRandomNumberGenerator random;
    for (const int day : days) {
        const QString title = QString::fromUtf8(reminderTitles[anyTitle(random)]);
        scheduleNotification({.title = title, .body = localized("reminderAboutApp"), .badge = 0}, day,
                             Calendar::Unit::Day);
    }
    defaults.setCodable(true, plannedKey);
}

// Desktops start what lies in this folder.
QUrl startAtLogin() {
    const QUrl settings = QUrl::fromLocalFile(QStandardPaths::writableLocation(QStandardPaths::GenericConfigLocation));
    return appendingPathComponent(appendingPathComponent(settings, u"autostart"_s), u"vantile-reminders.desktop"_s);
}

// As a word of a command in such a file, where backslashes are written twice once more.
QString quoted(QString word) {
    // Backslashes go first, or those added below would be multiplied again. The path /opt/a$b
    // becomes "/opt/a\\$b": reading the file leaves one backslash, reading the command leaves the
    // plain dollar.
    word.replace(u'%', u"%%"_s).replace(u'\\', u"\\\\\\\\"_s);
    for (const QChar special : u"\"`$"_s)
        word.replace(special, u"\\\\"_s + special);
    return u'"' + word + u'"';
}

void setStartsAtLogin(bool starts) {
    const QUrl entry = startAtLogin();
    try {
        if (starts) {
            FileManager::createDirectory(entry.adjusted(QUrl::RemoveFilename));
            const QString program = QCoreApplication::applicationFilePath();
            const QString text = u"[Desktop Entry]\nType=Application\nName=Vantile\nTryExec=%1\nExec=%2 --remind\n"
                                 u"NoDisplay=true\nX-GNOME-Autostart-Delay=20\n"_s;
            // Both places are filled in one call, so a %2 within the path itself is not taken for
            // a place to fill.
            FileManager::write(text.arg(program, quoted(program)).toUtf8(), entry);
        } else if (FileManager::fileExists(entry)) {
            FileManager::removeItem(entry);
        }
    } catch (const Error&) {
        // Reminders then only come while the program runs.
    }
}

} // namespace

void promptForPushPermission() {
    auto& defaults = UserDefaults::standard();
    if (defaults.bool_(askedKey)) return;
    // Noted before the alert is shown, so closing it without an answer counts as asked.
    defaults.set(true, askedKey);
    OrvaneAlert("reminders.title", "reminders.message")
        .cancelAction("reminders.no")
        .defaultAction("reminders.yes", [](UIAlertAction&) { setRemindersOn(true); })
        .show();
}

bool remindersAreOn() {
    return UNUserNotificationCenter::current().isAuthorized();
}

void setRemindersOn(bool areOn) {
    UserDefaults::standard().set(true, askedKey);
    UNUserNotificationCenter::current().setAuthorized(areOn);
    if (areOn) scheduleReminderNotifications();
    // Counted after the planning above, as a fresh series would not be seen before it. With
    // nothing pending the entry is removed even when reminders are on.
    setStartsAtLogin(areOn && !UNUserNotificationCenter::current().pendingNotificationRequests().empty());
}

void showRemindersThatAreDue() {
    if (!UNUserNotificationCenter::showMissed()) setStartsAtLogin(false);
}
