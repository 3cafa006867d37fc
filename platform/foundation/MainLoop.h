#pragma once

#include <functional>

// The main loop goes in turns: an input event, a timer, a posted block or a resumed task is one turn.
namespace MainLoop {

bool isCurrent() noexcept;

// Runs `block` in a turn of its own, never inline, in the order of posting. Any thread.
void post(std::function<void()> block);

// Runs `hook` when the running turn ends; outside of any turn, soon. Main loop only.
void atEndOfTurn(std::function<void()> hook);

// What happens during its life is one turn. Whoever hands input events on wraps each of them in one.
class Turn {
public:
    Turn() noexcept;
    ~Turn();
    Turn(const Turn&) = delete;
    Turn& operator=(const Turn&) = delete;
};

// Runs the blocks that are waiting now, not those that they post. Says whether there were any.
bool runPosted();

} // namespace MainLoop
