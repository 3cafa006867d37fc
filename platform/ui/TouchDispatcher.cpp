#include "platform/ui/TouchDispatcher.h"

#include "platform/foundation/Clock.h"
#include "platform/foundation/MainLoop.h"
#include "platform/ui/UITapGestureRecognizer.h"
#include "platform/ui/UIWindow.h"

#include <algorithm>

namespace {

using Recognizer = UIGestureRecognizer;
using State = Recognizer::State;

bool isUnderWay(State state) {
    return state == State::began || state == State::changed;
}

bool isOver(State state) {
    return state == State::ended || state == State::cancelled || state == State::failed;
}

bool haveCommon(const UITouches& some, const UITouches& others) {
    return std::any_of(some.begin(), some.end(), [&](const auto& touch) {
        return std::find(others.begin(), others.end(), touch) != others.end();
    });
}

// The deeper a view lies, the sooner its recognisers are asked; those of one view in the order of adding.
std::pair<int, std::ptrdiff_t> rank(const Recognizer& recognizer) {
    if (!recognizer.view()) return {};
    int depth = 0;
    for (const UIView* view = recognizer.view(); view; view = view->superview())
        ++depth;
    const auto& all = recognizer.view()->gestureRecognizers();
    const auto place =
        std::find_if(all.begin(), all.end(), [&](const auto& each) { return each.get() == &recognizer; });
    return {-depth, place - all.begin()};
}

bool mayRunTogether(const Recognizer& one, const Recognizer& other) {
    const auto allows = [](const Recognizer& asked, const Recognizer& about) {
        const auto delegate = asked.delegate.lock();
        return delegate && delegate->shouldRecognizeSimultaneously(asked, about);
    };
    return allows(one, other) || allows(other, one);
}

} // namespace

TouchDispatcher::~TouchDispatcher() {
    *self = nullptr;
    for (const auto& recognizer : engaged) {
        recognizer->dispatcher = nullptr;
        // A touch owns its view, and that the recogniser.
        recognizer->tracked.clear();
        recognizer->known.clear();
    }
}

void TouchDispatcher::send(const std::vector<TouchStep>& steps, double time) {
    const MainLoop::Turn turn;
    const Ref<UIWindow> alive(&window);
    for (const auto& touch : down)
        touch->update(Phase::stationary, touch->now, time);
    for (const TouchStep& step : steps) {
        const auto known =
            std::find_if(down.begin(), down.end(), [&](const auto& touch) { return touch->finger == step.finger; });
        if (step.phase == Phase::began) {
            if (known == down.end()) begin(step, time);
        } else if (known != down.end()) {
            (*known)->update(step.phase, step.location, time);
        }
    }
    const UIEvent event(down, time);
    // An action or a view may send touches itself, to cancel them. Then the event that is under way finishes the work.
    const bool isWithinOther = std::exchange(isBusy, true);
    tellRecognizers(event);
    tellViews(event);
    std::erase_if(down, [](const auto& touch) { return touch->isOver(); });
    if (isWithinOther) return;
    act();
    clean();
    isBusy = false;
}

void TouchDispatcher::cancelTouches() {
    std::vector<TouchStep> steps;
    for (const auto& touch : down)
        steps.push_back({touch->finger, Phase::cancelled, touch->now});
    if (!steps.empty()) send(steps, Clock::current().mediaTime());
}

bool TouchDispatcher::isHolding() const {
    return std::any_of(down.begin(), down.end(), [](const auto& touch) { return !touch->isWheel(); });
}

void TouchDispatcher::begin(const TouchStep& step, double time) {
    const Ref<UIView> hit = window.hitTest(step.aim.value_or(step.location));
    if (!hit) return;
    bool isFirst = true;
    for (const auto& other : down) {
        const auto& owner = other->view();
        if (owner != hit && (owner->isExclusiveTouch || hit->isExclusiveTouch)) return;
        isFirst = isFirst && owner != hit;
    }
    const auto touch = make<UITouch>(step.finger, hit, step.location, time, step.hasShift);
    touch->isKeptFromView = !isFirst && !hit->isMultipleTouchEnabled;
    down.push_back(touch);
    bool isTapKept = false;
    for (UIView* view = hit.get(); view; view = view->superview()) {
        join(*view, touch, isTapKept);
        isTapKept = isTapKept || view->keepsTaps();
    }
}

void TouchDispatcher::join(UIView& view, const Ref<UITouch>& touch, bool isTapKept) {
    const auto recognizers = view.gestureRecognizers();
    for (const auto& recognizer : recognizers) {
        // One that has all it needs, and only waits for another to fail, takes nothing more.
        if (!recognizer->isEnabled() || isOver(recognizer->state()) || isOver(recognizer->heldBack)) continue;
        if (isTapKept && dynamic_cast<UITapGestureRecognizer*>(recognizer.get())) continue;
        const auto delegate = recognizer->delegate.lock();
        if (delegate && !delegate->shouldReceiveTouch(*recognizer, *touch)) continue;
        recognizer->tracked.push_back(touch);
        recognizer->known.push_back(touch);
        if (std::exchange(recognizer->dispatcher, this)) continue;
        const auto own = rank(*recognizer);
        const auto place =
            std::find_if(engaged.begin(), engaged.end(), [&](const auto& each) { return own < rank(*each); });
        engaged.insert(place, recognizer);
    }
}

void TouchDispatcher::tellRecognizers(const UIEvent& event) {
    const auto now = engaged;
    for (const auto& recognizer : now) {
        UITouches began, moved, ended, cancelled;
        for (const auto& touch : recognizer->tracked) {
            switch (touch->phase()) {
            case Phase::began:
                began.push_back(touch);
                break;
            case Phase::moved:
                moved.push_back(touch);
                break;
            case Phase::ended:
                ended.push_back(touch);
                break;
            case Phase::cancelled:
                cancelled.push_back(touch);
                break;
            case Phase::stationary:
                break;
            }
        }
        const auto tell = [&](const UITouches& touches,
                              void (Recognizer::*function)(const UITouches&, const UIEvent&)) {
            if (!touches.empty() && !isOver(recognizer->currentState)) (recognizer.get()->*function)(touches, event);
        };
        tell(began, &Recognizer::touchesBegan);
        tell(moved, &Recognizer::touchesMoved);
        if (ended.empty() && cancelled.empty()) continue;
        std::erase_if(recognizer->tracked, [](const auto& touch) { return touch->isOver(); });
        tell(ended, &Recognizer::touchesEnded);
        tell(cancelled, &Recognizer::touchesCancelled);
        // Whoever has found nothing by now will not.
        if (recognizer->tracked.empty() && recognizer->currentState == State::possible &&
            recognizer->heldBack == State::possible && !recognizer->isWaitingForTouches())
            fail(*recognizer);
    }
}

void TouchDispatcher::tellViews(const UIEvent& event) {
    struct News {
        Ref<UIView> view;
        UITouches began, moved, ended, cancelled;
    };
    std::vector<News> news;
    for (const auto& touch : event.allTouches()) {
        const bool isTaken = std::any_of(engaged.begin(), engaged.end(), [&](const auto& recognizer) {
            return recognizer->isFresh && recognizer->cancelsTouchesInView && haveCommon({touch}, recognizer->known);
        });
        if (touch->isKeptFromView) continue;
        const bool isNew = touch->phase() == Phase::began;
        if (!isNew && !touch->isWithView) continue;
        touch->isWithView = !isTaken;
        if ((isTaken && isNew) || (!isTaken && touch->phase() == Phase::stationary)) continue;
        auto about =
            std::find_if(news.begin(), news.end(), [&](const News& each) { return each.view == touch->view(); });
        if (about == news.end()) about = news.insert(news.end(), News{touch->view(), {}, {}, {}, {}});
        const bool isPress = touch->phase() == Phase::ended && !touch->isOfHand();
        UITouches& list = isTaken                          ? about->cancelled
                          : isNew                          ? about->began
                          : touch->phase() == Phase::moved ? about->moved
                          : isPress                        ? about->ended
                                                           : about->cancelled;
        list.push_back(touch);
    }
    for (const auto& recognizer : engaged)
        recognizer->isFresh = false;
    for (const News& each : news) {
        if (!each.began.empty()) each.view->touchesBegan(each.began, event);
        if (!each.moved.empty()) each.view->touchesMoved(each.moved, event);
        if (!each.ended.empty()) each.view->touchesEnded(each.ended, event);
        if (!each.cancelled.empty()) each.view->touchesCancelled(each.cancelled, event);
    }
}

void TouchDispatcher::act() {
    while (true) {
        const auto next =
            std::find_if(engaged.begin(), engaged.end(), [](const auto& recognizer) { return recognizer->hasNews; });
        if (next == engaged.end()) return;
        // An action may switch recognisers off, which brings one more action for each.
        const Ref<Recognizer> recognizer = *next;
        recognizer->hasNews = false;
        const auto actions = recognizer->actions;
        for (const auto& action : actions)
            action(*recognizer);
    }
}

void TouchDispatcher::clean() {
    std::erase_if(engaged, [](const auto& recognizer) {
        // One that was switched off between two actions has its last one still to come.
        if (!recognizer->tracked.empty() || recognizer->hasNews) return false;
        if (recognizer->currentState == State::possible && !recognizer->known.empty()) return false;
        recognizer->currentState = recognizer->heldBack = State::possible;
        recognizer->known.clear();
        recognizer->dispatcher = nullptr;
        recognizer->reset();
        return true;
    });
}

void TouchDispatcher::change(Recognizer& recognizer, State next) {
    if (recognizer.currentState == State::possible) {
        if (isOver(next) && next != State::ended) {
            fail(recognizer);
        } else if (next != State::possible) {
            recognize(recognizer, next);
        }
    } else if (isUnderWay(recognizer.currentState) && next != State::possible) {
        recognizer.currentState = next == State::began    ? State::changed
                                  : next == State::failed ? State::cancelled
                                                          : next;
        recognizer.hasNews = true;
    }
    settleSoon();
}

void TouchDispatcher::recognize(Recognizer& recognizer, State next) {
    if (recognizer.heldBack == State::possible) {
        const auto delegate = recognizer.delegate.lock();
        const bool mayBegin = recognizer.view() && recognizer.view()->gestureRecognizerShouldBegin(recognizer) &&
                              (!delegate || delegate->gestureRecognizerShouldBegin(recognizer));
        if (!mayBegin) return fail(recognizer);
    }
    recognizer.heldBack = next;
    const Permission answer = permission(recognizer);
    if (answer == Permission::later) return;
    if (answer == Permission::refused) return fail(recognizer);

    recognizer.heldBack = State::possible;
    recognizer.currentState = next;
    recognizer.hasNews = recognizer.isFresh = true;
    const auto others = engaged;
    for (const auto& other : others) {
        if (other.get() != &recognizer && other->currentState == State::possible &&
            haveCommon(other->known, recognizer.known) && recognizer.canPrevent(*other) &&
            !mayRunTogether(recognizer, *other))
            fail(*other);
    }
    // Those that waited for this one to fail.
    for (const auto& other : others) {
        if (other->heldBack != State::possible) recognize(*other, other->heldBack);
    }
}

void TouchDispatcher::fail(Recognizer& recognizer) {
    if (recognizer.currentState != State::possible) return;
    recognizer.currentState = State::failed;
    recognizer.heldBack = State::possible;
    const auto others = engaged;
    for (const auto& other : others) {
        if (other->heldBack != State::possible) recognize(*other, other->heldBack);
    }
}

TouchDispatcher::Permission TouchDispatcher::permission(const Recognizer& recognizer) const {
    const auto mustWaitFor = [&](const Recognizer& other) {
        const auto own = recognizer.delegate.lock(), others = other.delegate.lock();
        return std::any_of(recognizer.awaited.begin(), recognizer.awaited.end(),
                           [&](const auto& each) { return each.lock().get() == &other; }) ||
               (own && own->shouldRequireFailureOf(recognizer, other)) ||
               (others && others->shouldBeRequiredToFailBy(other, recognizer));
    };
    Permission answer = Permission::granted;
    for (const auto& other : engaged) {
        if (other.get() == &recognizer || other->currentState == State::failed ||
            other->currentState == State::cancelled || !haveCommon(other->known, recognizer.known))
            continue;
        const bool hasBegun = other->currentState != State::possible;
        if (mustWaitFor(*other)) {
            if (hasBegun) return Permission::refused;
            answer = Permission::later;
        } else if (hasBegun && other->canPrevent(recognizer) && !mayRunTogether(recognizer, *other)) {
            return Permission::refused;
        }
    }
    return answer;
}

// For recognisers that change between events: by a timer, or because somebody switches them off.
void TouchDispatcher::settleSoon() {
    if (isBusy || std::exchange(isSettlingSoon, true)) return;
    MainLoop::atEndOfTurn([self = self] {
        if (*self) (*self)->settle();
    });
}

void TouchDispatcher::settle() {
    isSettlingSoon = false;
    if (isBusy) return;
    const Ref<UIWindow> alive(&window);
    const double now = Clock::current().mediaTime();
    for (const auto& touch : down)
        touch->update(Phase::stationary, touch->now, now);
    isBusy = true;
    tellViews(UIEvent(down, now));
    act();
    clean();
    isBusy = false;
}
