#pragma once

#include "platform/foundation/TaskContext.h"

#include <optional>
#include <utility>

// The coroutine machinery behind Task. Nobody but Task needs it.

template <class T>
class Task;

struct TaskPromiseBase {
    struct End {
        bool await_ready() const noexcept { return false; }
        template <class Promise>
        std::coroutine_handle<> await_suspend(std::coroutine_handle<Promise> ended) const noexcept {
            return ended.promise().awaiting;
        }
        void await_resume() const noexcept {}
    };

    std::suspend_always initial_suspend() const noexcept { return {}; }
    End final_suspend() const noexcept { return {}; }
    void unhandled_exception() noexcept { error = std::current_exception(); }
    void rethrowError() const {
        if (error) std::rethrow_exception(error);
    }

    TaskContext* context = nullptr;
    std::coroutine_handle<> awaiting;
    std::exception_ptr error;
};

template <class T>
class TaskPromise : public TaskPromiseBase {
public:
    Task<T> get_return_object() { return Task<T>(std::coroutine_handle<TaskPromise>::from_promise(*this)); }
    template <class Value = T>
    void return_value(Value&& value) {
        result.emplace(std::forward<Value>(value));
    }
    T takeResult() {
        rethrowError();
        return *std::move(result);
    }

private:
    std::optional<T> result;
};

template <>
class TaskPromise<void> : public TaskPromiseBase {
public:
    Task<void> get_return_object();
    void return_void() const noexcept {}
    void takeResult() const { rethrowError(); }
};

// Runs a task inside the context of the one that awaits it.
template <class T>
struct TaskAwaiter {
    bool await_ready() const noexcept { return false; }
    template <class Promise>
    std::coroutine_handle<> await_suspend(std::coroutine_handle<Promise> awaiting) const noexcept {
        frame.promise().context = awaiting.promise().context;
        frame.promise().awaiting = awaiting;
        return frame;
    }
    T await_resume() const { return frame.promise().takeResult(); }

    std::coroutine_handle<TaskPromise<T>> frame;
};
