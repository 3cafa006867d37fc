#pragma once

#include "Vantile/onboarding/flow/PellamReviews.h"
#include "platform/declarative/View.h"

// The last page: what others say drifts by.
struct ReviewsScreen {
    const char* cta;
    Action onNext;

    struct State : ObservableObject {
        const PellamReviews reviews = PellamReviews::current();
    };
    View body(const Ref<State>& s) const;
};
