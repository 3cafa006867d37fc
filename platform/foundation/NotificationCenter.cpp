/*
 * Delivers notifications by name: each name has a channel, made when it is first asked for, which
 * observers join and post sends through. Tokens given to keep are stored by target until
 * removeObserver or the target's end lets them go. The lock guards the two tables and is free
 * again before anything is sent, so an observer may use the center.
 */
#include "platform/foundation/NotificationCenter.h"

#include "platform/foundation/DispatchQueue.h"

NotificationCenter& NotificationCenter::default_() {
    static NotificationCenter& center = *new NotificationCenter;
    return center;
}

Token NotificationCenter::addObserver(const QString& name, Observer observer, const Ref<Object>& sender) {
    // The sender is known weakly, so that observing does not keep it alive. A weak reference that
    // is empty could also mean a sender that has gone, so hearsAll notes separately that any
    // sender will do.
    return Token(channel(name)->add([observer = std::move(observer), sender = Weak<Object>(sender),
                                     hearsAll = sender == nullptr](const void* value) {
        const auto& notification = *static_cast<const Notification*>(value);
        if (hearsAll || sender == Weak<Object>(notification.sender)) observer(notification);
    }));
}

Token NotificationCenter::addObserver(const QString& name, const DispatchQueue& queue, Observer observer,
                                      const Ref<Object>& sender) {
    // The token owns the observer; notifications on their way know it weakly.
    auto receiver = std::make_shared<Observer>(std::move(observer));
    Token token = addObserver(
        name,
        [queue, weak = std::weak_ptr(receiver)](const Notification& notification) {
            // The block takes a copy of the notification, because the one in post ends with that
            // call.
            queue.async([weak, notification] {
                if (const auto living = weak.lock()) (*living)(notification);
            });
        },
        sender);
    return joined(std::move(token), std::move(receiver));
}

void NotificationCenter::removeObserver(Object* target) {
    std::vector<Token> removed; // let go outside of the lock
    const std::lock_guard guard(lock);
    // A target has one entry for each token that was kept for it.
    const auto [first, last] = targets.equal_range(target);
    for (auto each = first; each != last; ++each)
        removed.push_back(std::move(each->second));
    targets.erase(first, last);
}

void NotificationCenter::post(const QString& name, const Ref<Object>& sender, Notification::UserInfo userInfo) {
    const Notification notification{name, sender, std::move(userInfo)};
    channel(name)->send(&notification);
}

// The caller gets a share in the channel and can go on using it without the lock.
std::shared_ptr<Channel> NotificationCenter::channel(const QString& name) {
    const std::lock_guard guard(lock);
    auto& channel = channels[name];
    if (!channel) channel = std::make_shared<Channel>();
    return channel;
}

void NotificationCenter::keep(Object* target, Token token) {
    const std::lock_guard guard(lock);
    // Entries whose target has gone are cleared out whenever a new one comes in, so that they do
    // not pile up.
    std::erase_if(targets, [](const auto& entry) { return entry.first.isGone(); });
    targets.emplace(target, std::move(token));
}
