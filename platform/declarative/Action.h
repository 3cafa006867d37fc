#pragma once

#include "platform/foundation/Task.h"

#include <functional>
#include <type_traits>

// What a tap or another event does. It may return a task, which then runs to its end whatever happens to the screen.
class Action {
public:
    Action() = default;
    template <class Function>
        requires std::is_invocable_v<Function&>
    Action(Function function) {
        using Result = std::invoke_result_t<Function&>;
        static_assert(!isTask<Result> || std::is_same_v<Result, Task<>>,
                      "the task would never run: await it in a Task<>");
        if constexpr (std::is_same_v<Result, Task<>>) {
            work = std::move(function);
        } else {
            run = std::move(function);
        }
    }

    explicit operator bool() const { return run || work; }
    void operator()() const {
        if (run) run();
        if (work) Task<>::start(work);
    }

private:
    template <class>
    static constexpr bool isTask = false;
    template <class Result>
    static constexpr bool isTask<Task<Result>> = true;

    std::function<void()> run;
    std::function<Task<>()> work;
};
