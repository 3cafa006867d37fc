#pragma once

#include "platform/foundation/Lazy.h"
#include "platform/foundation/Publisher.h"

// Sends values to those who listen at that moment, and remembers none.
template <class T>
class Subject {
public:
    using Value = typename Publisher<T>::Value;

    Subject() = default;

    void send(Value value) const
        requires(!std::is_void_v<T>)
    {
        if (const auto listeners = channel.peek()) listeners->send(&value);
    }
    void send() const
        requires std::is_void_v<T>
    {
        if (const auto listeners = channel.peek()) listeners->send(nullptr);
    }

    template <class Function>
    Token sink(Function function) const {
        return Token(listeners()->add(receiver<T>(std::move(function))));
    }

    Publisher<T> publisher() const {
        return Publisher<T>(
            [listeners = listeners()](Channel::Receive next) { return Token(listeners->add(std::move(next))); });
    }

    bool hasListeners() const noexcept { return channel.isMade(); }

private:
    const std::shared_ptr<Channel>& listeners() const { return channel.get(std::make_shared<Channel>); }

    Lazy<Channel> channel;
};
