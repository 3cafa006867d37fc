#pragma once

#include "platform/foundation/Token.h"

#include <functional>
#include <mutex>
#include <tuple>
#include <type_traits>

// Where the subscribers of one source stand in line. This is the plain core below Subject, Published and Observed,
// which know the type of what is sent. Any thread may subscribe, send and cancel.
class Channel {
public:
    using Receive = std::function<void(const void* value)>;

    // Lets the source look at its own value while nothing is stored. `underWay` is the value being sent, if any.
    using Look = std::function<void(const void* underWay)>;

    struct Receiver final : Subscription {
        explicit Receiver(Receive receive)
            : receive(std::move(receive)) {}
        const Receive receive;
    };

    // The receiver hears what is sent from now on, for as long as somebody holds it.
    std::shared_ptr<Receiver> add(Receive receive, const Look& look = nullptr);

    // Calls all that stood in line at the start and are not cancelled meanwhile.
    void send(const void* value);

    // The same, but a newer value that is sent meanwhile ends the round of the older one, since everybody has heard it.
    void sendLatest(const void* value);

    // Sends the value while it is under way, and stores it afterwards.
    void sendThenStore(const void* value, const std::function<void()>& store);

private:
    class Round;
    void sweep();

    std::mutex lock;
    std::vector<std::weak_ptr<Receiver>> line;
    int sending = 0;
    int rounds = 0;
    std::vector<const void*> underWay;
};

// Calls a subscriber's function, which takes the value, nothing, or the parts of a tuple.
template <class T, class Function>
decltype(auto) callWith(Function& function, const void* value) {
    if constexpr (std::is_void_v<T>) {
        return function();
    } else if constexpr (std::is_invocable_v<Function&, const T&>) {
        return function(*static_cast<const T*>(value));
    } else if constexpr (std::is_invocable_v<Function&>) {
        return function();
    } else {
        return std::apply(function, *static_cast<const T*>(value));
    }
}

template <class T, class Function>
Channel::Receive receiver(Function function) {
    return [function = std::move(function)](const void* value) mutable { callWith<T>(function, value); };
}
