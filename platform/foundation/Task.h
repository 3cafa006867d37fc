#pragma once

#include "platform/foundation/Continuation.h"
#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/Error.h"
#include "platform/foundation/TaskPromise.h"

#include <tuple>
#include <vector>

class TaskHandle;

// What `Task<>` offers beside being a task.
class TaskFunctions {
public:
    // Runs `work` in a later turn. The task keeps the closure with its captures. An error that it does not catch goes
    // to the log, unless it was cancelled.
    static TaskHandle start(std::function<Task<void>()> work);

    // Whether the running task is cancelled.
    static bool isCancelled();

    // Ends early when the task is cancelled, with a CancellationError or quietly.
    static Task<void> sleep(double seconds);
    static Task<void> sleepQuietly(double seconds);
};

// Work that waits, written as a coroutine:
//
//     Task<Project> load(QString id) { … co_return co_await download(id); }
//
//     task = Task<>::start([self = Ref(this)]() -> Task<> { self->show(co_await load(self->id)); });
//
// Tasks live on the main loop. Awaiting one runs it at once, up to its first real wait. Cancelling sets a flag and ends
// the current wait early; the task then runs on to its own end. Parameters are taken by value, and a coroutine lambda
// is handed to `start`: references and closures seldom outlive the first wait.
template <class T = void>
class [[nodiscard]] Task : public std::conditional_t<std::is_void_v<T>, TaskFunctions, std::monostate> {
public:
    using promise_type = TaskPromise<T>;

    explicit Task(std::coroutine_handle<promise_type> frame) noexcept
        : frame(frame) {}
    Task(Task&& other) noexcept
        : frame(std::exchange(other.frame, nullptr)) {}
    Task& operator=(Task&& other) noexcept {
        std::swap(frame, other.frame);
        return *this;
    }
    ~Task() {
        if (frame) frame.destroy();
    }

    TaskAwaiter<T> operator co_await() && noexcept { return {frame}; }

private:
    std::coroutine_handle<promise_type> frame;
};

// A started task. Dropping the handle changes nothing.
class TaskHandle {
public:
    TaskHandle() = default;
    explicit TaskHandle(std::shared_ptr<TaskContext> context)
        : context(std::move(context)) {}

    void cancel() const {
        if (context) context->cancel();
    }
    bool isCancelled() const { return context && context->isCancelled(); }

private:
    std::shared_ptr<TaskContext> context;
};

// Thrown where a cancelled task waits.
class CancellationError : public Error {
public:
    CancellationError();
};

// Runs a pure function on the pool and returns with its result. What the function holds ends on the main loop.
template <class Function>
Task<std::invoke_result_t<Function&>> onPool(Function work) {
    using Result = std::invoke_result_t<Function&>;
    co_return co_await continuation<Result>([&work](const Continuation<Result>& result) {
        DispatchQueue::global(QualityOfService::userInitiated).async([&work, result] {
            try {
                if constexpr (std::is_void_v<Result>) {
                    work();
                    result.resume();
                } else {
                    result.resume(work());
                }
            } catch (...) {
                result.fail(std::current_exception());
            }
        });
    });
}

// Starts the tasks together and returns when all have ended. The first error, in their order, cancels those that are
// still under way and is thrown.
Task<> all(std::vector<Task<>> tasks);

template <class T>
Task<> storeResult(Task<T> task, std::optional<T>& result) {
    result = co_await std::move(task);
}

template <class... T>
Task<std::tuple<T...>> all(Task<T>... tasks) {
    std::tuple<std::optional<T>...> results;
    std::vector<Task<>> storing;
    std::apply([&](auto&... result) { (storing.push_back(storeResult(std::move(tasks), result)), ...); }, results);
    co_await all(std::move(storing));
    co_return std::apply([](auto&... result) { return std::tuple<T...>(*std::move(result)...); }, results);
}
