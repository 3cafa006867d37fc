#pragma once

#include <functional>
#include <memory>

// Brackets changes, to be told when the animations added in between have ended. Layers never animate by themselves.
namespace CATransaction {

void begin();
void commit();

// Called in a turn of its own once the transaction is committed and its animations have ended or were removed.
void setCompletionBlock(std::function<void()> block);

// Held by each animation that was added in the running transaction.
std::shared_ptr<void> current();

} // namespace CATransaction
