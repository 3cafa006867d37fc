#pragma once

#include "platform/foundation/Object.h"

// A piece of work for an OperationQueue. Cancelling sets a flag; before its start that keeps `main` from running.
class Operation : public Object {
public:
    void cancel() noexcept { cancelled.store(true, std::memory_order_release); }
    bool isCancelled() const noexcept { return cancelled.load(std::memory_order_acquire); }
    bool isFinished() const noexcept { return finished.load(std::memory_order_acquire); }

protected:
    virtual void main() {}

    // Does the work and finishes, now or later. Every queued operation is started, also a cancelled one.
    virtual void start();

    // Makes room for the next one in the queue. Only the first call counts.
    void finish();

private:
    friend class OperationQueue;

    std::atomic<bool> cancelled = false;
    std::atomic<bool> finished = false;
    std::function<void()> leaveQueue;
};

class BlockOperation final : public Operation {
public:
    explicit BlockOperation(std::function<void()> block)
        : block(std::move(block)) {}

protected:
    void main() override { std::exchange(block, nullptr)(); }

private:
    std::function<void()> block;
};

// Ends only when its block, or whatever the block began, calls `finish`, from any thread. The block runs even if the
// operation was cancelled before: it has to look, and to finish all the same.
class AsynchronousBlockOperation final : public Operation {
public:
    using Block = std::function<void(const Ref<AsynchronousBlockOperation>& operation)>;

    explicit AsynchronousBlockOperation(Block block)
        : block(std::move(block)) {}

    using Operation::finish;

protected:
    void start() override { std::exchange(block, nullptr)(this); }

private:
    Block block;
};
