#pragma once

#include "platform/foundation/Operation.h"
#include "platform/foundation/ThreadPool.h"

#include <memory>

// Starts operations on the pool in the order of their arrival, at most `width` at once. What was added is worked off
// even if the queue goes; a copy is the same queue.
class OperationQueue {
public:
    explicit OperationQueue(int width, QualityOfService quality = QualityOfService::default_);

    void addOperation(Ref<Operation> operation) const;
    Ref<Operation> addOperation(std::function<void()> block) const;

    void cancelAllOperations() const;

    // How many operations are not finished.
    int operationCount() const;

private:
    struct State;
    std::shared_ptr<State> state;
};
