#pragma once

// The operators of Publisher, included by its header.

#include "platform/foundation/Publisher.h"

template <class T>
template <class Function>
auto Publisher<T>::map(Function function) const {
    using Mapped = std::remove_cvref_t<decltype(callWith<T>(function, nullptr))>;
    return Publisher<Mapped>([source = *this, function](Channel::Receive next) {
        return source.subscribe([function, next = std::move(next)](const void* value) mutable {
            if constexpr (std::is_void_v<Mapped>) {
                callWith<T>(function, value);
                next(nullptr);
            } else {
                const Mapped mapped = callWith<T>(function, value);
                next(&mapped);
            }
        });
    });
}

template <class T>
template <class Same>
Publisher<T> Publisher<T>::removeDuplicates(Same same) const {
    return Publisher([source = *this, same](Channel::Receive next) {
        return source.subscribe([same, next = std::move(next), last = std::optional<T>()](const void* value) mutable {
            const T& current = *static_cast<const T*>(value);
            if (last && same(*last, current)) return;
            last = current;
            next(value);
        });
    });
}

template <class T>
Publisher<T> Publisher<T>::dropFirst() const {
    return Publisher([source = *this](Channel::Receive next) {
        return source.subscribe([next = std::move(next), isFirst = true](const void* value) mutable {
            if (!std::exchange(isFirst, false)) next(value);
        });
    });
}

// The token owns the receiver and the blocks under way know it weakly, so that it hears nothing after its end.
template <class T>
Publisher<T> Publisher<T>::receive(const DispatchQueue& queue) const {
    return Publisher([source = *this, queue](Channel::Receive next) {
        const auto receiver = std::make_shared<Channel::Receive>(std::move(next));
        Token token = source.subscribe([queue, weak = std::weak_ptr(receiver)](const void* value) {
            queue.async([weak, value = copy(value)] {
                if (const auto receiver = weak.lock()) (*receiver)(&value);
            });
        });
        return joined(std::move(token), receiver);
    });
}

template <class T>
Publisher<T> Publisher<T>::debounce(double seconds) const {
    return Publisher([source = *this, seconds](Channel::Receive next) {
        const auto receiver = std::make_shared<Channel::Receive>(std::move(next));
        Token token = source.subscribe(
            [seconds, weak = std::weak_ptr(receiver), last = DispatchWorkItem()](const void* value) mutable {
                last.cancel();
                last = DispatchQueue::main().asyncAfter(seconds, [weak, value = copy(value)] {
                    if (const auto receiver = weak.lock()) (*receiver)(&value);
                });
            });
        return joined(std::move(token), receiver);
    });
}

template <class T>
Publisher<T> merge(std::vector<Publisher<T>> sources) {
    return Publisher<T>([sources = std::move(sources)](Channel::Receive next) {
        Tokens tokens;
        const auto receiver = std::make_shared<Channel::Receive>(std::move(next));
        for (const auto& source : sources)
            tokens.add(source.subscribe([receiver](const void* value) { (*receiver)(value); }));
        return joined(std::move(tokens));
    });
}

template <class... T>
Publisher<std::tuple<T...>> combineLatest(Publisher<T>... sources) {
    struct State {
        void sendIfComplete() const {
            std::apply(
                [this](const auto&... part) {
                    if (!(part.has_value() && ...)) return;
                    const std::tuple<T...> all(*part...);
                    next(&all);
                },
                latest);
        }
        std::tuple<std::optional<T>...> latest;
        Channel::Receive next;
    };
    return Publisher<std::tuple<T...>>([sources = std::tuple(std::move(sources)...)](Channel::Receive next) {
        const auto state = std::make_shared<State>();
        state->next = std::move(next);
        return [&]<std::size_t... index>(std::index_sequence<index...>) {
            Tokens tokens;
            (tokens.add(std::get<index>(sources).sink([state](const T& value) {
                std::get<index>(state->latest) = value;
                state->sendIfComplete();
            })),
             ...);
            return joined(std::move(tokens));
        }(std::index_sequence_for<T...>());
    });
}

template <class T>
std::optional<Publisher<std::vector<T>>> combineLatestAll(std::vector<Publisher<T>> sources) {
    if (sources.empty()) return std::nullopt;
    struct State {
        std::vector<std::optional<T>> latest;
        Channel::Receive next;
    };
    return Publisher<std::vector<T>>([sources = std::move(sources)](Channel::Receive next) {
        const auto state = std::make_shared<State>(std::vector<std::optional<T>>(sources.size()), std::move(next));
        Tokens tokens;
        for (std::size_t index = 0; index < sources.size(); ++index) {
            tokens.add(sources[index].sink([state, index](const T& value) {
                state->latest[index] = value;
                std::vector<T> all;
                for (const auto& part : state->latest) {
                    if (!part) return;
                    all.push_back(*part);
                }
                state->next(&all);
            }));
        }
        return joined(std::move(tokens));
    });
}
