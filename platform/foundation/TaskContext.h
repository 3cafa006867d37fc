#pragma once

#include <atomic>
#include <coroutine>
#include <exception>
#include <functional>
#include <memory>

// What a started task shares with all that it awaits: whether it is cancelled, and how to end its current wait.
class TaskContext : public std::enable_shared_from_this<TaskContext> {
public:
    // While it lives, the main loop runs code of this task.
    class Running {
    public:
        explicit Running(TaskContext& context) noexcept;
        ~Running();
        Running(const Running&) = delete;
        Running& operator=(const Running&) = delete;

    private:
        TaskContext* const outer;
    };

    // Any thread.
    bool isCancelled() const noexcept { return cancelled.load(std::memory_order_acquire); }
    void cancel();
    void resumeLater(std::coroutine_handle<> frame);

    // Ends the wait that is beginning when the task is cancelled: at once, when it is already. Main loop only.
    void onCancel(std::function<void()> endWait);

private:
    std::atomic<bool> cancelled = false;
    std::function<void()> endWait;
};

// An answer that a suspended task waits for. The first one counts; if nobody is left who could give it, it is an error.
class PendingAnswer {
public:
    PendingAnswer(std::shared_ptr<TaskContext> context, std::coroutine_handle<> frame, std::exception_ptr& error)
        : context(std::move(context))
        , frame(frame)
        , error(error) {}
    PendingAnswer(const PendingAnswer&) = delete;
    PendingAnswer& operator=(const PendingAnswer&) = delete;
    ~PendingAnswer();

    // Whoever claims it stores the result and then delivers.
    bool claim() noexcept { return !isClaimed.exchange(true, std::memory_order_acq_rel); }
    void deliver() { context->resumeLater(frame); }
    void fail(std::exception_ptr reason);
    void onCancel(std::function<void()> endWait) { context->onCancel(std::move(endWait)); }

private:
    const std::shared_ptr<TaskContext> context;
    const std::coroutine_handle<> frame;
    std::exception_ptr& error;
    std::atomic<bool> isClaimed = false;
};
