/*
 * Keeps reported events in one queue behind a mutex; taking them copies the queue and empties it
 * under the same lock.
 */
#include "platform/foundation/Analytics.h"

#include <deque>
#include <mutex>

namespace {

constexpr std::size_t mostEvents = 1000;

std::mutex mutex;
std::deque<AnalyticsEvent> events;

} // namespace

void reportEvent(const QString& name, std::vector<Value::Member> parameters) {
    const std::lock_guard lock(mutex);
    // Made before the push, so the queue never grows past the limit.
    if (events.size() == mostEvents) events.pop_front();
    events.push_back({name, Value::object(parameters)});
}

std::vector<AnalyticsEvent> takeReportedEvents() {
    const std::lock_guard lock(mutex);
    std::vector<AnalyticsEvent> taken(events.begin(), events.end());
    events.clear();
    return taken;
}
