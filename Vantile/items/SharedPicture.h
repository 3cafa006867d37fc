#pragma once

#include "platform/graphics/UIImage.h"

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
    const Ref<UIImage>& get(Make make) const {
        std::call_once(state->once, [&] { state->picture = make(); });
        return state->picture;
    }

private:
    struct State {
        std::once_flag once;
        Ref<UIImage> picture;
    };
    std::shared_ptr<State> state = std::make_shared<State>();
};
