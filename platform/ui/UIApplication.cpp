/*
 * Holds the state of the program and walks it one step at a time, with a notification for each
 * step. It also passes the wish to stay awake on to the desktop and remembers it.
 */
#include "platform/ui/UIApplication.h"

#include "platform/foundation/NotificationCenter.h"
#include "platform/foundation/UserDefaults.h"
#include "platform/ui/StayAwake.h"

#include <QUrl>

using namespace Qt::StringLiterals;

const QString UIApplication::didBecomeActiveNotification = u"UIApplicationDidBecomeActiveNotification"_s;
const QString UIApplication::willResignActiveNotification = u"UIApplicationWillResignActiveNotification"_s;
const QString UIApplication::willEnterForegroundNotification = u"UIApplicationWillEnterForegroundNotification"_s;
const QString UIApplication::didEnterBackgroundNotification = u"UIApplicationDidEnterBackgroundNotification"_s;

UIApplication& UIApplication::shared() {
    static UIApplication application;
    return application;
}

// Relies on the order active, inactive, background in the enum. From active to background it posts
// willResignActive, then didEnterBackground; on the way back willEnterForeground, then
// didBecomeActive. Setting the present state again posts nothing.
void UIApplication::setApplicationState(State next) {
    const auto pass = [&](State state, const QString& notification) {
        // Stored before the post, so that observers read the new state.
        current = state;
        NotificationCenter::default_().post(notification);
    };
    while (current < next) {
        if (current == State::active) {
            pass(State::inactive, willResignActiveNotification);
            // Settings are written on leaving active, before a possible step to the background.
            UserDefaults::standard().synchronize();
        } else {
            pass(State::background, didEnterBackgroundNotification);
        }
    }
    while (current > next) {
        if (current == State::background) {
            pass(State::inactive, willEnterForegroundNotification);
        } else {
            pass(State::active, didBecomeActiveNotification);
        }
    }
}

void UIApplication::setIdleTimerDisabled(bool isDisabled) {
    staysAwake = isDisabled;
    keepDesktopAwake(isDisabled);
}
