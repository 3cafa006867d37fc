#pragma once

#include "platform/graphics/UIImage.h"

#include <atomic>
#include <memory>
#include <mutex>

// A picture that is made when it is first asked for, on whatever thread, and only once for all copies of this. It may
// turn out that there is none.
class SharedPicture {
public:
    SharedPicture() = default;
    // The copies keep what they had.
    explicit SharedPicture(const Ref<UIImage>& picture) {
        get([&] { return picture; });
    }

    template <class Make>
    Ref<UIImage> get(Make make) const {
        const std::lock_guard guard(state->lock);
        if (!state->isMade) state->picture = make();
        state->isMade = true;
        return state->picture;
    }

    // These two never wait for somebody who is making it.
    bool isMade() const { return state->isMade; }
    Ref<UIImage> known() const {
        if (!state->isMade) return nullptr;
        const std::lock_guard guard(state->lock);
        return state->picture;
    }
    // For all copies. It is made again when it is next asked for. That there is none stays known.
    void forget() const {
        const std::lock_guard guard(state->lock);
        if (!state->picture) return;
        state->picture = nullptr;
        state->isMade = false;
    }

private:
    struct State {
        std::mutex lock;
        std::atomic<bool> isMade = false;
        Ref<UIImage> picture;
    };
    std::shared_ptr<State> state = std::make_shared<State>();
};
