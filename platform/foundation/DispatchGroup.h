#pragma once

#include <functional>
#include <memory>

// Waits for several pieces of work to end. Each `enter` needs one `leave`, from any thread; a copy is the same group.
class DispatchGroup {
public:
    DispatchGroup();

    void enter() const;
    void leave() const;

    // Runs `block` on the main queue when all that entered have left: soon, when nothing is under way.
    void notify(std::function<void()> block) const;

private:
    struct Members;
    std::shared_ptr<Members> members;
};
