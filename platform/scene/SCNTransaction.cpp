#include "platform/scene/SCNTransaction.h"

#include "platform/foundation/DispatchQueue.h"

#include <vector>

namespace {

struct Transaction {
    SCNTransaction::Movement movement;
    std::function<void()> completion;
};

// The first one stands for none.
std::vector<Transaction>& open() {
    static std::vector<Transaction> transactions(1);
    return transactions;
}

} // namespace

void SCNTransaction::begin() {
    open().emplace_back();
}

void SCNTransaction::setAnimationDuration(double seconds) {
    open().back().movement.duration = seconds;
}

void SCNTransaction::setAnimationTimingFunction(const CAMediaTimingFunction& function) {
    open().back().movement.timingFunction = function;
}

void SCNTransaction::setCompletionBlock(std::function<void()> block) {
    open().back().completion = std::move(block);
}

void SCNTransaction::commit() {
    const Transaction ended = std::move(open().back());
    open().pop_back();
    if (ended.completion) DispatchQueue::main().asyncAfter(ended.movement.duration, ended.completion);
}

const SCNTransaction::Movement& SCNTransaction::current() {
    return open().back().movement;
}
