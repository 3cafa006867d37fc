#pragma once

#include "platform/foundation/Channel.h"
#include "platform/foundation/DispatchQueue.h"

#include <concepts>
#include <optional>
#include <tuple>
#include <variant>
#include <vector>

// A source of values as a value of its own: it may be copied, handed on and joined with others. It does not keep alive
// what it comes from; subscribing to something that is gone is allowed and brings nothing.
template <class T>
class Publisher {
public:
    using Subscribe = std::function<Token(Channel::Receive)>;
    using Value = std::conditional_t<std::is_void_v<T>, std::monostate, T>;

    explicit Publisher(Subscribe begin)
        : begin(std::move(begin)) {}

    // The function takes the value, the parts of a tuple, or nothing.
    template <class Function>
    Token sink(Function function) const {
        return subscribe(receiver<T>(std::move(function)));
    }
    Token subscribe(Channel::Receive next) const { return begin(std::move(next)); }

    template <class Function>
    auto map(Function function) const;

    template <class Same = std::equal_to<>>
    Publisher removeDuplicates(Same same = {}) const;

    Publisher dropFirst() const;

    // Values arrive in a later turn of the queue, in their order, and never after the end of the subscription.
    Publisher receive(const DispatchQueue& queue) const;

    // Brings the latest value to the main loop once the source has been silent for so long.
    Publisher debounce(double seconds) const;

private:
    static Value copy(const void* value) {
        if constexpr (std::is_void_v<T>) {
            return {};
        } else {
            return *static_cast<const T*>(value);
        }
    }

    Subscribe begin;
};

// One value, once.
template <class T>
Publisher<T> just(T value) {
    return Publisher<T>([value = std::move(value)](const Channel::Receive& next) {
        next(&value);
        return Token();
    });
}

// The values of all sources, as they come.
template <class T>
Publisher<T> merge(std::vector<Publisher<T>> sources);
template <class T, std::same_as<Publisher<T>>... More>
Publisher<T> merge(Publisher<T> first, More... more) {
    return merge(std::vector{std::move(first), std::move(more)...});
}

// The latest value of each source, whenever one changes: first when all have sent one.
template <class... T>
Publisher<std::tuple<T...>> combineLatest(Publisher<T>... sources);

// The same for a list; without sources there is nothing to combine.
template <class T>
std::optional<Publisher<std::vector<T>>> combineLatestAll(std::vector<Publisher<T>> sources);

#include "platform/foundation/PublisherOperators.h"
