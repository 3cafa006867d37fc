#pragma once

#include "platform/foundation/TaskContext.h"

#include <optional>
#include <type_traits>
#include <utility>
#include <variant>

// Hands a task the answer that it waits for, from any thread. The first answer counts; the task goes on in a later
// turn.
template <class T = void>
class Continuation {
public:
    using Value = std::conditional_t<std::is_void_v<T>, std::monostate, T>;

    Continuation(std::shared_ptr<PendingAnswer> answer, std::optional<Value>& value)
        : answer(std::move(answer))
        , value(&value) {}

    template <class... Given>
        requires std::constructible_from<Value, Given...>
    void resume(Given&&... given) const {
        if (!answer->claim()) return;
        value->emplace(std::forward<Given>(given)...);
        answer->deliver();
    }
    void fail(std::exception_ptr reason) const { answer->fail(std::move(reason)); }

    // How to end the wait when the task is cancelled; called at once when it is already. The answer must still come.
    // To be set before the function given to `continuation` returns.
    void onCancel(std::function<void()> endWait) const { answer->onCancel(std::move(endWait)); }

private:
    std::shared_ptr<PendingAnswer> answer;
    std::optional<Value>* value;
};

template <class T, class Start>
class ContinuationAwaiter {
public:
    explicit ContinuationAwaiter(Start start)
        : start(std::move(start)) {}

    bool await_ready() const noexcept { return false; }
    template <class Promise>
    void await_suspend(std::coroutine_handle<Promise> frame) {
        auto context = frame.promise().context->shared_from_this();
        const Continuation<T> answer(std::make_shared<PendingAnswer>(std::move(context), frame, error), value);
        try {
            start(answer);
        } catch (...) {
            answer.fail(std::current_exception());
        }
    }
    T await_resume() {
        if (error) std::rethrow_exception(error);
        if constexpr (!std::is_void_v<T>) return *std::move(value);
    }

private:
    Start start;
    std::optional<typename Continuation<T>::Value> value;
    std::exception_ptr error;
};

// Suspends the task until somebody answers: co_await continuation<Reply>([](Continuation<Reply> reply) { … }).
template <class T = void, class Start>
[[nodiscard]] ContinuationAwaiter<T, Start> continuation(Start start) {
    return ContinuationAwaiter<T, Start>(std::move(start));
}
