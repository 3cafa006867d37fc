#include "platform/foundation/Task.h"

#include "platform/foundation/MainLoop.h"
#include "platform/foundation/UncaughtErrors.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

TaskContext* runningContext = nullptr;

// Runs a task that nobody awaits, and tells how it ended. The coroutine owns whatever the task needs.
struct Run {
    struct promise_type {
        template <class... Rest>
        explicit promise_type(const std::shared_ptr<TaskContext>& context, const Rest&...)
            : context(context.get()) {}

        Run get_return_object() const noexcept { return {}; }
        std::suspend_never initial_suspend() const noexcept { return {}; }
        std::suspend_never final_suspend() const noexcept { return {}; }
        void return_void() const noexcept {}
        [[noreturn]] void unhandled_exception() const noexcept { std::terminate(); }

        TaskContext* context;
    };
};

Run run([[maybe_unused]] std::shared_ptr<TaskContext> context, Task<> task,
        std::function<void(const std::exception_ptr&)> ended) {
    std::exception_ptr error;
    try {
        co_await std::move(task);
    } catch (...) {
        error = std::current_exception();
    }
    ended(error);
}

bool isCancellation(const std::exception_ptr& error) {
    try {
        std::rethrow_exception(error);
    } catch (const CancellationError&) {
        return true;
    } catch (...) {
        return false;
    }
}

// A coroutine lambda needs its closure to the end.
Task<> runKeeping(std::function<Task<>()> work) {
    co_await work();
}

} // namespace

TaskContext::Running::Running(TaskContext& context) noexcept
    : outer(std::exchange(runningContext, &context)) {}
TaskContext::Running::~Running() {
    runningContext = outer;
}

void TaskContext::cancel() {
    if (cancelled.exchange(true, std::memory_order_acq_rel)) return;
    const auto wake = [self = shared_from_this()] {
        if (const auto end = std::exchange(self->endWait, nullptr)) end();
    };
    if (MainLoop::isCurrent()) {
        wake();
    } else {
        MainLoop::post(wake);
    }
}

void TaskContext::resumeLater(std::coroutine_handle<> frame) {
    MainLoop::post([self = shared_from_this(), frame] {
        self->endWait = nullptr;
        const Running running(*self);
        frame.resume();
    });
}

void TaskContext::onCancel(std::function<void()> end) {
    if (isCancelled()) {
        end();
    } else {
        endWait = std::move(end);
    }
}

PendingAnswer::~PendingAnswer() {
    if (!isClaimed) fail(std::make_exception_ptr(Error(u"Task"_s, 1, u"The answer never came"_s)));
}

void PendingAnswer::fail(std::exception_ptr reason) {
    if (!claim()) return;
    error = std::move(reason);
    deliver();
}

Task<> TaskPromise<void>::get_return_object() {
    return Task<>(std::coroutine_handle<TaskPromise>::from_promise(*this));
}

CancellationError::CancellationError()
    : Error(u"CancellationError"_s, 1, u"The task was cancelled"_s) {}

TaskHandle TaskFunctions::start(std::function<Task<>()> work) {
    const auto context = std::make_shared<TaskContext>();
    MainLoop::post([context, work = std::move(work)]() mutable {
        const TaskContext::Running running(*context);
        run(context, runKeeping(std::move(work)), [context](const std::exception_ptr& error) {
            if (error && !context->isCancelled() && !isCancellation(error)) reportUncaught(error);
        });
    });
    return TaskHandle(context);
}

bool TaskFunctions::isCancelled() {
    return runningContext && runningContext->isCancelled();
}

Task<> TaskFunctions::sleepQuietly(double seconds) {
    // A loop that overlooks its cancellation must neither freeze the window nor burn the processor.
    constexpr double leastPause = 0.001;
    const bool wasCancelled = isCancelled();
    co_await continuation<>([=](const Continuation<>& end) {
        const auto timer = DispatchQueue::main().asyncAfter(wasCancelled ? std::min(seconds, leastPause) : seconds,
                                                            [end] { end.resume(); });
        if (wasCancelled) return;
        end.onCancel([timer, end] {
            timer.cancel();
            end.resume();
        });
    });
}

Task<> TaskFunctions::sleep(double seconds) {
    co_await sleepQuietly(seconds);
    if (isCancelled()) throw CancellationError();
}

Task<> all(std::vector<Task<>> tasks) {
    struct Member {
        std::shared_ptr<TaskContext> context = std::make_shared<TaskContext>();
        std::exception_ptr error;
        bool hasEnded = false;
    };
    std::vector<Member> members(tasks.size());
    std::exception_ptr firstError;
    std::size_t awaited = 0;
    const auto cancelAll = [&] {
        for (const auto& member : members)
            member.context->cancel();
    };

    if (!tasks.empty()) {
        co_await continuation<>([&](const Continuation<>& end) {
            end.onCancel(cancelAll);
            for (std::size_t index = 0; index < tasks.size(); ++index) {
                const TaskContext::Running running(*members[index].context);
                run(members[index].context, std::move(tasks[index]), [&, index, end](const std::exception_ptr& error) {
                    members[index].error = error;
                    members[index].hasEnded = true;
                    for (; awaited < members.size() && members[awaited].hasEnded; ++awaited) {
                        if (firstError || !members[awaited].error) continue;
                        firstError = members[awaited].error;
                        cancelAll();
                    }
                    if (awaited == members.size()) end.resume();
                });
            }
        });
    }
    if (firstError) std::rethrow_exception(firstError);
}
