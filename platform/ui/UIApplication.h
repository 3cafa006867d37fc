#pragma once

#include <QString>

#include <functional>
#include <vector>

class QUrl;

// What the program is told by the desktop, and tells it.
class UIApplication {
public:
    enum class State { active, inactive, background };

    static UIApplication& shared();

    static const QString didBecomeActiveNotification;
    static const QString willResignActiveNotification;
    static const QString willEnterForegroundNotification;
    static const QString didEnterBackgroundNotification;

    // Inactive while another window has the keyboard, in the background while nothing of the window can be seen.
    // Setting it posts the notifications on the way.
    State applicationState() const { return current; }
    void setApplicationState(State next);

    // Keeps the computer's screen from going dark during a long export.
    bool isIdleTimerDisabled() const { return staysAwake; }
    void setIdleTimerDisabled(bool isDisabled);

    // Gets documents that are dropped on the window or handed in at the start.
    std::function<void(const std::vector<QUrl>&)> openDocuments;
    // Shows where a person says what the program may do. The program sets it once it has such a screen.
    std::function<void()> openSettings;
    // F1.
    std::function<void()> openHelp;

private:
    State current = State::active;
    bool staysAwake = false;
};
