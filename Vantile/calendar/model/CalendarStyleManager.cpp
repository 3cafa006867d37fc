/*
 * Merges two sources into the list that `styles` publishes: the person's own styles from the user
 * defaults, then the built-in ones, which are gathered once when the manager is made. Adding,
 * deleting and following change `localStyles`, save it and then call `localStylesChanged`, which
 * builds the list anew and subscribes to the own styles again. A later change inside an own style
 * thus leads back to a save.
 */
#include "Vantile/calendar/model/CalendarStyleManager.h"

#include "Vantile/calendar/model/BuiltinCalendarStyles.h"
#include "Vantile/calendar/model/CalendarStyleInfo.h"
#include "platform/foundation/Bundle.h"
#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Logging.h"
#include "platform/foundation/UserDefaults.h"
#include "platform/foundation/keepUnreadable.h"

namespace {

using Styles = std::vector<Ref<CalendarStyleInfo>>;

constexpr auto stylesKey = "store_calendarStylesKey";
constexpr auto overridesKey = "store_calendarBuiltinOverridesKey";

// Starts out null, so `shared` makes the manager at its first call, and again after
// `replaceShared` has been given null.
Ref<CalendarStyleManager>& sharedManager() {
    static Ref<CalendarStyleManager> manager;
    return manager;
}

// A program may be shipped with other styles than these.
Styles shippedStyles() {
    if (const auto file = Bundle::main().url("CalendarStyles", "json")) {
        try {
            Styles styles = decodeJSON<Styles>(FileManager::read(*file));
            // An empty list falls through to the built-in styles, just as a failed decoding does.
            if (!styles.empty()) return styles;
        } catch (const Error& error) {
            print("The calendar styles of the program cannot be read: " + error.localizedDescription());
        }
    }
    return builtinCalendarStyles();
}

Styles withOverrides(const Styles& shipped) {
    Styles styles = UserDefaults::standard().codable<Styles>(overridesKey).value_or(Styles());
    // Counted before anything is appended, so a shipped style is compared with the overrides alone
    // and not with shipped ones already added. An override of B and the shipped A, B, C give the
    // changed B, then A and C.
    const std::size_t overrides = styles.size();
    for (const auto& style : shipped) {
        const auto isReplacement = [&](const auto& other) { return other->name == style->name; };
        if (std::none_of(styles.begin(), styles.begin() + overrides, isReplacement)) styles.push_back(style);
    }
    return styles;
}

} // namespace

const Ref<CalendarStyleManager>& CalendarStyleManager::shared() {
    if (!sharedManager()) sharedManager() = make<CalendarStyleManager>();
    return sharedManager();
}

void CalendarStyleManager::replaceShared(Ref<CalendarStyleManager> manager) {
    sharedManager() = std::move(manager);
}

CalendarStyleManager::CalendarStyleManager()
    : builtinStyles(withOverrides(shippedStyles())) {
    if (auto stored = UserDefaults::standard().codable<TolerantList<Ref<CalendarStyleInfo>>>(stylesKey)) {
        localStyles = std::move(*stored);
    } else {
        keepUnreadable(stylesKey);
    }
    localStylesChanged();
}

void CalendarStyleManager::addStyle(const Ref<CalendarStyleInfo>& style) {
    localStyles.entries.insert(localStyles.entries.begin(), style);
    saveLocalStyles();
    localStylesChanged();
}

void CalendarStyleManager::deleteStyle(const CalendarStyleInfo& style) {
    const auto isSame = [&](const auto& other) { return other->id == style.id; };
    const auto found = std::ranges::find_if(localStyles.entries, isSame);
    if (found == localStyles.entries.end()) return;
    // Holds the object until the method ends, because `style` may refer to the very entry that is
    // erased.
    const Ref<CalendarStyleInfo> deleted = *found;
    localStyles.entries.erase(found);
    saveLocalStyles();
    localStylesChanged();
}

bool CalendarStyleManager::isOwn(const CalendarStyleInfo& style) const {
    return std::ranges::any_of(localStyles.entries, [&](const auto& own) { return own->id == style.id; });
}

void CalendarStyleManager::follow(const CalendarStyleInfo& worn) {
    for (Ref<CalendarStyleInfo>& own : localStyles.entries) {
        // Equal fields are passed over, so a report without a real difference causes neither a
        // save nor a new list.
        if (own->id != worn.id || hasSameFields(*own, worn)) continue;
        own = worn.copyToWear();
        saveLocalStyles();
        return localStylesChanged();
    }
}

// A known id stays. Otherwise an own style with the same fields lends its id, and after that a
// built-in one with the same name. If none fits, the id stays as it came.
void CalendarStyleManager::recognize(CalendarStyleInfo& worn) const {
    const auto isKnown = [&](const auto& style) { return style->id == worn.id; };
    if (std::ranges::any_of(styles.get(), isKnown)) return;
    const auto isOwn = [&](const auto& own) { return hasSameFields(*own, worn); };
    const auto own = std::ranges::find_if(localStyles.entries, isOwn);
    if (own != localStyles.entries.end()) {
        worn.id = (*own)->id;
        return;
    }
    // The names of shipped ones are their own, however they were changed.
    const auto isSource = [&](const auto& shipped) { return shipped->name == worn.name; };
    const auto shipped = std::ranges::find_if(builtinStyles, isSource);
    if (shipped != builtinStyles.end()) worn.id = (*shipped)->id;
}

void CalendarStyleManager::localStylesChanged() {
    Styles all = localStyles.entries;
    all.insert(all.end(), builtinStyles.begin(), builtinStyles.end());
    styles = std::move(all);

    // A style tells of a change before it has it, so saving waits for the next turn.
    changes.clear();
    for (const auto& style : localStyles.entries) {
        changes.add(style->objectWillChange.sink(weakly(this, [](CalendarStyleManager& self) {
            // Both steps hold the manager weakly, as it may be gone by the next turn.
            DispatchQueue::main().async(weakly(&self, [](CalendarStyleManager& later) { later.saveLocalStyles(); }));
        })));
    }
}

void CalendarStyleManager::saveLocalStyles() const {
    try {
        // Encoding runs before `set`, so when it throws, the stored list stays as it was.
        UserDefaults::standard().set(encodeJSON(localStyles), stylesKey);
    } catch (const Error& error) {
        print("Failed to save calendar styles to UserDefaults: " + error.localizedDescription());
    }
}
