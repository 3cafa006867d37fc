#pragma once

#include "platform/foundation/Object.h"

#include <vector>

// Keeps the delegate that answers for a control with closures. The control itself knows its delegate only weakly, and
// the delegate goes at the latest when the next control of its kind gets one.
template <class Delegator, class Delegate>
class DelegateWrapper {
public:
    // `setup` attaches a new delegate to the control.
    template <class Setup>
    static Ref<Delegate> obtain(Delegator& delegator, const Setup& setup) {
        std::erase_if(all(), [](const DelegateWrapper& each) { return each.delegator.isGone(); });
        const Weak<Delegator> wanted(&delegator);
        for (const DelegateWrapper& each : all())
            if (each.delegator == wanted) return each.delegate;
        const auto delegate = make<Delegate>();
        all().push_back({wanted, delegate});
        setup(*delegate);
        return delegate;
    }

    static void remove(Delegator& delegator) {
        std::erase_if(all(), [wanted = Weak<Delegator>(&delegator)](const DelegateWrapper& each) {
            return each.delegator == wanted;
        });
    }

private:
    DelegateWrapper(const Weak<Delegator>& delegator, const Ref<Delegate>& delegate)
        : delegator(delegator)
        , delegate(delegate) {}

    // Never destroyed: what the closures hold must not outlive the rest of the program.
    static std::vector<DelegateWrapper>& all() {
        static auto& wrappers = *new std::vector<DelegateWrapper>;
        return wrappers;
    }

    Weak<Delegator> delegator;
    Ref<Delegate> delegate;
};
