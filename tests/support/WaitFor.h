/*
 * Lets an ordinary test function wait for a coroutine: a second task awaits the given one and
 * stores its result or error, while the main loop runs until either is there.
 */
#pragma once

#include "platform/foundation/Task.h"
#include "tests/support/TestClock.h"

#include <memory>
#include <stdexcept>

// Runs the main loop until the task has ended; returns its result or throws its error.
template <class T>
T waitFor(Task<T> task) {
    struct Outcome {
        std::optional<std::conditional_t<std::is_void_v<T>, std::monostate, T>> result;
        std::exception_ptr error;
    };
    // Shared with the coroutine, which may still write to it after this function has given up and
    // thrown.
    const auto outcome = std::make_shared<Outcome>();
    Task<>::start([outcome, task = std::make_shared<Task<T>>(std::move(task))]() -> Task<> {
        try {
            // A void task has no value to store, so an empty one marks its end.
            if constexpr (std::is_void_v<T>) {
                co_await std::move(*task);
                outcome->result.emplace();
            } else {
                outcome->result.emplace(co_await std::move(*task));
            }
        } catch (...) {
            outcome->error = std::current_exception();
        }
    });
    if (!runUntil([&] { return outcome->result || outcome->error; })) throw std::runtime_error("The task does not end");
    if (outcome->error) std::rethrow_exception(outcome->error);
    if constexpr (!std::is_void_v<T>) return *std::move(outcome->result);
}
