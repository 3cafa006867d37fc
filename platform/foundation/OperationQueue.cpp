#include "platform/foundation/OperationQueue.h"

#include <deque>
#include <mutex>

void Operation::start() {
    if (!isCancelled()) main();
    finish();
}

void Operation::finish() {
    if (finished.exchange(true, std::memory_order_acq_rel)) return;
    if (const auto leave = std::exchange(leaveQueue, nullptr)) leave();
}

struct OperationQueue::State : std::enable_shared_from_this<State> {
    State(int width, QualityOfService quality)
        : width(width)
        , quality(quality) {}

    void startWaiting() {
        const std::lock_guard guard(lock);
        while (running < width && !waiting.empty()) {
            ++running;
            Ref<Operation> next = std::move(waiting.front());
            waiting.pop_front();
            started.push_back(next);
            ThreadPool::run(quality, [operation = std::move(next)] { operation->start(); });
        }
    }

    void remove(const Operation* operation) {
        Ref<Operation> last; // let go outside of the lock
        {
            const std::lock_guard guard(lock);
            --running;
            const auto place = std::ranges::find(started, operation, &Ref<Operation>::get);
            last = std::move(*place);
            started.erase(place);
        }
        startWaiting();
    }

    const int width;
    const QualityOfService quality;
    std::mutex lock;
    std::deque<Ref<Operation>> waiting;
    std::vector<Ref<Operation>> started;
    int running = 0;
};

OperationQueue::OperationQueue(int width, QualityOfService quality)
    : state(std::make_shared<State>(width, quality)) {}

void OperationQueue::addOperation(Ref<Operation> operation) const {
    operation->leaveQueue = [state = state, operation = operation.get()] { state->remove(operation); };
    {
        const std::lock_guard guard(state->lock);
        state->waiting.push_back(std::move(operation));
    }
    state->startWaiting();
}

Ref<Operation> OperationQueue::addOperation(std::function<void()> block) const {
    Ref<Operation> operation = make<BlockOperation>(std::move(block));
    addOperation(operation);
    return operation;
}

void OperationQueue::cancelAllOperations() const {
    const std::lock_guard guard(state->lock);
    for (const auto& operation : state->waiting)
        operation->cancel();
    for (const auto& operation : state->started)
        operation->cancel();
}

int OperationQueue::operationCount() const {
    const std::lock_guard guard(state->lock);
    return static_cast<int>(state->waiting.size() + state->started.size());
}
