#pragma once

#include "platform/foundation/Property.h"

// A member that tells afterwards: the value is stored first, then didSet runs, then the observers get it. This is how
// frames, scroll offsets and a player's state are watched; models use Published.
template <class T>
class Observed : public Property<T> {
public:
    Observed() = default;
    Observed(Assignable<T> auto&& initial)
        : Property<T>(std::forward<decltype(initial)>(initial)) {}

    void set(T next) {
        std::swap(this->value, next);
        if (!this->hasListeners()) return;
        // An observer may drop the owner, or write again.
        const Ref<Object> alive = this->keepOwner();
        const bool isNews = this->isShown() && differ(this->value, next);
        this->react(&next);
        const T current = this->value;
        this->sendLatest(&current);
        if (isNews) this->tellThoseWhoShowIt();
    }

    Observed& operator=(Assignable<T> auto&& next) {
        set(std::forward<decltype(next)>(next));
        return *this;
    }
    Observed& operator=(const Observed& other) {
        set(other.get());
        return *this;
    }
};
