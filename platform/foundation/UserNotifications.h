#pragma once

#include "platform/foundation/Calendar.h"
#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/UserDefaults.h"

#include <functional>
#include <optional>
#include <vector>

// Due at the next moment with this day of the month and this time of day; year and month do not count.
struct UNCalendarNotificationTrigger {
    Calendar::Components dateMatching;
    bool repeats = false;

    std::optional<Date> nextTriggerDate() const;
    void fields(Coder& coder);
};

struct UNNotificationRequest {
    QString identifier;
    QString title;
    QString body;
    std::optional<int> badge;
    UNCalendarNotificationTrigger trigger;

    void fields(Coder& coder);
};

// Shows notifications on the desktop at their time, for as long as the program runs and the person wants them. They are
// kept on disk, so that a later run goes on with them; what was due in between is dropped. Main loop only.
class UNUserNotificationCenter {
public:
    using Show = std::function<void(const UNNotificationRequest& request)>;

    // The first call, which belongs into the start of the program, sets the clock for what is waiting.
    static UNUserNotificationCenter& current();
    // For tests: puts `center` in place of the current one and returns what it replaces. None stands for the desktop's.
    static UNUserNotificationCenter* replaceCurrent(UNUserNotificationCenter* center) noexcept;

    // `missed` gets what was due while no program ran.
    UNUserNotificationCenter(UserDefaults& store, Show show, const Show& missed = {});
    ~UNUserNotificationCenter();

    // Whether the person wants to be notified at all. False until they have said so.
    bool isAuthorized() const;
    void setAuthorized(bool isAuthorized);

    // Takes the place of a waiting one with the same identifier. Returns the date at which it is due: that of its
    // trigger, which is never more than a month ahead, or another one.
    std::optional<Date> add(const UNNotificationRequest& request, const std::optional<Date>& date = {});
    std::vector<UNNotificationRequest> pendingNotificationRequests() const;

    // For a start at login that ends again at once: of what was due meanwhile, the desktop gets the latest. Returns
    // whether there is more to come.
    static bool showMissed();

private:
    struct Pending {
        UNNotificationRequest request;
        Date due;

        void fields(Coder& coder);
    };

    void takeDue(const Show& take);
    void wait();

    UserDefaults& store;
    const Show show;
    std::vector<Pending> pending; // by date
    DispatchWorkItem timer;
};
