/*
 * Gives calendar tests fresh shared managers and months dressed in a style found by name. The
 * style manager is only dropped at the start; the next call of shared() makes it again, so a test
 * can drop it once more after changing the language.
 */
#pragma once

#include "Vantile/calendar/CalendarMonthView.h"
#include "Vantile/calendar/model/CalendarInfo.h"
#include "Vantile/calendar/model/CalendarStyleInfo.h"
#include "Vantile/calendar/model/CalendarStyleManager.h"
#include "Vantile/catalogue/model/ItemsManager.h"
#include "platform/foundation/Locale.h"
#include "tests/support/ScreenDriver.h"
#include "tests/support/TemporaryHome.h"

#include <gtest/gtest.h>

#include <algorithm>

// A person who has all the fonts of the catalogue.
class CalendarStyles : public testing::Test {
protected:
    CalendarStyles() {
        ItemsManager::replaceShared(make<ItemsManager>());
        CalendarStyleManager::replaceShared(nullptr);
    }
    // Runs before screen and home are destroyed, and lets go of the shown controller before the
    // managers.
    ~CalendarStyles() override {
        screen.window().setRootViewController(nullptr);
        CalendarStyleManager::replaceShared(nullptr);
        ItemsManager::replaceShared(nullptr);
    }

    // The style has to be the exact name of one in the manager. Tests change the calendar's style
    // afterwards, so it wears what copyToWear() returns and not the manager's own entry.
    static Ref<CalendarInfo> month(int year, int month, const char* style) {
        const auto calendar = make<CalendarInfo>(month, year);
        const auto& styles = CalendarStyleManager::shared()->styles.get();
        const auto isIt = [style](const auto& each) { return each->name.get() == QLatin1String(style); };
        calendar->style = (*std::ranges::find_if(styles, isIt))->copyToWear();
        return calendar;
    }

    const TemporaryHome home;
    ScreenDriver screen;
};
