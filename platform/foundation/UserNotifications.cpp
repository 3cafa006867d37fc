#include "platform/foundation/UserNotifications.h"

#include "platform/foundation/Clock.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/SessionBus.h"

#include <QDBusConnection>
#include <QDBusMessage>

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

UNUserNotificationCenter* replacement = nullptr;

UserDefaults& ownStore() {
    static auto& store =
        *new UserDefaults(appendingPathComponent(FileManager::preferencesDirectory(), u"notifications.plist"_s));
    return store;
}

// Connecting may take its time, and the answer comes when the desktop has it.
void tellDesktop(const UNNotificationRequest& request) {
    auto call = QDBusMessage::createMethodCall(u"org.freedesktop.Notifications"_s, u"/org/freedesktop/Notifications"_s,
                                               u"org.freedesktop.Notifications"_s, u"Notify"_s);
    constexpr uint replacesNone = 0;
    constexpr int usualTime = -1;
    // The body is markup.
    call << u"Vantile"_s << replacesNone << u"vantile"_s << request.title << request.body.toHtmlEscaped()
         << QStringList() << QVariantMap() << usualTime;
    if (hasSessionBus()) QDBusConnection::sessionBus().call(call);
}

void showOnDesktop(const UNNotificationRequest& request) {
    DispatchQueue::global(QualityOfService::utility).async([request] { tellDesktop(request); });
}

} // namespace

std::optional<Date> UNCalendarNotificationTrigger::nextTriggerDate() const {
    return Calendar::current().nextDate(Clock::current().now(), dateMatching);
}

void UNCalendarNotificationTrigger::fields(Coder& coder) {
    coder.required("day", dateMatching.day);
    coder.required("hour", dateMatching.hour);
    coder.required("minute", dateMatching.minute);
    coder.required("second", dateMatching.second);
    coder.required("repeats", repeats);
}

void UNNotificationRequest::fields(Coder& coder) {
    coder.required("identifier", identifier);
    coder.required("title", title);
    coder.required("body", body);
    coder.optional("badge", badge);
    coder.required("trigger", trigger);
}

void UNUserNotificationCenter::Pending::fields(Coder& coder) {
    coder.required("request", request);
    coder.required("due", due);
}

UNUserNotificationCenter& UNUserNotificationCenter::current() {
    if (replacement) return *replacement;
    static auto& center = *new UNUserNotificationCenter(ownStore(), showOnDesktop);
    return center;
}

UNUserNotificationCenter* UNUserNotificationCenter::replaceCurrent(UNUserNotificationCenter* center) noexcept {
    return std::exchange(replacement, center);
}

bool UNUserNotificationCenter::showMissed() {
    std::optional<UNNotificationRequest> latest;
    const UNUserNotificationCenter center(ownStore(), showOnDesktop, [&](const auto& request) { latest = request; });
    if (latest) tellDesktop(*latest);
    ownStore().synchronize();
    return !center.pending.empty();
}

UNUserNotificationCenter::UNUserNotificationCenter(UserDefaults& store, Show show, const Show& missed)
    : store(store)
    , show(std::move(show))
    , pending(store.codable<std::vector<Pending>>(u"pending"_s).value_or(std::vector<Pending>())) {
    takeDue(missed);
}

UNUserNotificationCenter::~UNUserNotificationCenter() {
    timer.cancel();
}

bool UNUserNotificationCenter::isAuthorized() const {
    return store.bool_(u"isAuthorized"_s);
}

void UNUserNotificationCenter::setAuthorized(bool isAuthorized) {
    store.set(isAuthorized, u"isAuthorized"_s);
}

std::optional<Date> UNUserNotificationCenter::add(const UNNotificationRequest& request,
                                                  const std::optional<Date>& date) {
    std::erase_if(pending, [&](const Pending& each) { return each.request.identifier == request.identifier; });
    const auto due = date ? date : request.trigger.nextTriggerDate();
    if (due) pending.insert(std::ranges::upper_bound(pending, *due, {}, &Pending::due), {request, *due});
    store.setCodable(pending, u"pending"_s);
    wait();
    return due;
}

std::vector<UNNotificationRequest> UNUserNotificationCenter::pendingNotificationRequests() const {
    std::vector<UNNotificationRequest> requests;
    for (const Pending& each : pending)
        requests.push_back(each.request);
    return requests;
}

void UNUserNotificationCenter::takeDue(const Show& take) {
    const auto later = std::ranges::upper_bound(pending, Clock::current().now(), {}, &Pending::due);
    const std::vector<Pending> due(pending.begin(), later);
    pending.erase(pending.begin(), later);
    if (!due.empty()) store.setCodable(pending, u"pending"_s);
    for (const auto& [request, date] : due) {
        if (request.trigger.repeats) add(request);
        if (take && isAuthorized()) take(request);
    }
    wait();
}

void UNUserNotificationCenter::wait() {
    timer.cancel();
    if (pending.empty()) return;
    // Never for long: the time that the computer sleeps does not count.
    constexpr double longest = 60;
    const double left = pending.front().due.timeIntervalSince(Clock::current().now());
    timer = DispatchQueue::main().asyncAfter(std::clamp(left, 0.0, longest), [this] { takeDue(show); });
}
