#pragma once

#include <functional>
#include <type_traits>
#include <utility>

// Callbacks are taken by value: one may replace itself, or clear them all, while it runs.

template <class... Parameters, class... Arguments>
void tell(std::function<void(Parameters...)> callback, Arguments&&... arguments) {
    if (callback) callback(std::forward<Arguments>(arguments)...);
}

template <class Result, class... Parameters, class... Arguments>
Result ask(std::function<Result(Parameters...)> callback, std::type_identity_t<Result> otherwise,
           Arguments&&... arguments) {
    return callback ? callback(std::forward<Arguments>(arguments)...) : otherwise;
}
