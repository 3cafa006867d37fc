#include "platform/layers/CATransaction.h"

#include "platform/foundation/MainLoop.h"

#include <utility>
#include <vector>

namespace {

struct Transaction {
    explicit Transaction(std::shared_ptr<void> outer)
        : outer(std::move(outer)) {}
    Transaction(const Transaction&) = delete;
    Transaction& operator=(const Transaction&) = delete;
    ~Transaction() {
        if (completion) MainLoop::post(std::move(completion));
    }

    std::function<void()> completion;
    // What is added here also belongs to the transaction around.
    std::shared_ptr<void> outer;
};

thread_local std::vector<std::shared_ptr<Transaction>> open;

} // namespace

void CATransaction::begin() {
    open.push_back(std::make_shared<Transaction>(current()));
}

void CATransaction::commit() {
    if (!open.empty()) open.pop_back();
}

void CATransaction::setCompletionBlock(std::function<void()> block) {
    if (!open.empty()) open.back()->completion = std::move(block);
}

std::shared_ptr<void> CATransaction::current() {
    return open.empty() ? nullptr : open.back();
}
