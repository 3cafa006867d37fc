#pragma once

#include "platform/foundation/Channel.h"
#include "platform/foundation/Object.h"

#include <QString>

#include <any>
#include <map>

class DispatchQueue;

struct Notification {
    using UserInfo = std::map<QString, std::any>;

    QString name;
    Ref<Object> sender;
    UserInfo userInfo;

    // The value under the key, if it is there and of this type.
    template <class T>
    const T* info(const QString& key) const {
        const auto found = userInfo.find(key);
        return found == userInfo.end() ? nullptr : std::any_cast<T>(&found->second);
    }
};

// Carries messages between parts that don't know each other. Observers are called within `post`, on its thread, or
// later on a queue of their choice. They may come and go meanwhile: those that left hear nothing, those that came
// neither.
class NotificationCenter {
public:
    using Observer = std::function<void(const Notification&)>;

    static NotificationCenter& default_();

    // Without a sender the observer hears all of them.
    Token addObserver(const QString& name, Observer observer, const Ref<Object>& sender = nullptr);
    Token addObserver(const QString& name, const DispatchQueue& queue, Observer observer,
                      const Ref<Object>& sender = nullptr);

    // Goes on until the target ends or is removed.
    template <class Target>
    void addObserver(Target* target, void (Target::*function)(const Notification&), const QString& name,
                     const Ref<Object>& sender = nullptr) {
        keep(target, addObserver(
                         name,
                         [weak = Weak<Target>(target), function](const Notification& notification) {
                             if (const auto living = weak.lock()) (living.get()->*function)(notification);
                         },
                         sender));
    }
    void removeObserver(Object* target);

    void post(const QString& name, const Ref<Object>& sender = nullptr, Notification::UserInfo userInfo = {});

private:
    std::shared_ptr<Channel> channel(const QString& name);
    void keep(Object* target, Token token);

    std::mutex lock;
    std::map<QString, std::shared_ptr<Channel>> channels;
    std::multimap<Weak<Object>, Token> targets;
};
