#include "Vantile/calendar/model/CalendarInfo.h"
#include "Vantile/calendar/model/CalendarStyleInfo.h"
#include "Vantile/calendar/model/CalendarStyleManager.h"
#include "Vantile/export/renderSceneImage.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/toolbars/SmallColorPickerView.h"
#include "tests/editor/EditorTest.h"
#include "tests/support/KeptPictures.h"
#include "tests/support/difference.h"

namespace {

class CalendarElement : public EditorTest {
protected:
    CalendarElement() { CalendarStyleManager::replaceShared(nullptr); }
    ~CalendarElement() override { CalendarStyleManager::replaceShared(nullptr); }

    void openNewCalendar() {
        screen.tap("Add");
        screen.wait(0.5);
        screen.tap("Calendar");
        screen.wait(1.5);
    }
    void finish(const char* button) {
        screen.tap(button);
        waitFor("the month closes", [&] { return !editor()->presentedViewController(); });
        screen.wait(0.5);
    }
    QImage exported() {
        const auto picture = std::make_shared<Ref<CGImage>>();
        Task<>::start(
            [picture, shown = Ref(&page())]() -> Task<> { *picture = co_await paintedPage(shown, {540, 960}); });
        waitFor("the export", [&] { return *picture != nullptr; });
        return (*picture)->pixels();
    }
    CalendarInfo& calendar() { return *elements().back()->additionalInfo->calendar.get(); }
};

} // namespace

TEST_F(CalendarElement, aMonthIsMarkedAndFoundAgain) {
    newProject();
    openNewCalendar();
    screen.save("calendar-new");
    screen.tap("14");
    screen.tap("20");
    screen.tap("20");
    finish("Save");
    screen.save("calendar-page");
    ASSERT_EQ(elements().size(), 1u);
    EXPECT_EQ(calendar().selectedDays.get(), std::set{14});
    const auto picture = as<Sticker>(elements()[0]->item.get());
    EXPECT_GE(picture->image()->cgImage()->width(), 1080) << "sharp in every export";

    screen.tap("Undo");
    screen.wait(0.3);
    EXPECT_TRUE(elements().empty()) << "a calendar is one step, whatever was done in it";
    screen.tap("Redo");
    screen.wait(0.5);

    screen.tap(placeOf(*elements()[0]));
    screen.wait(0.5);
    screen.tap("Calendar");
    screen.wait(1.5);
    for (const auto& [tab, picture] :
         {std::pair{"Font", "calendar-font"}, std::pair{"Format", "calendar-format"},
          std::pair{"Color", "calendar-color"}, std::pair{"Marked days", "calendar-marked"},
          std::pair{"Details", "calendar-details"}}) {
        screen.tap(tab);
        screen.wait(0.6);
        screen.save(picture);
    }
    screen.tap("Next month");
    screen.wait(0.3);
    finish("Save");
    const int month = calendar().month;
    const double ratio = elements()[0]->aspectRatio().value();
    screen.tap("Undo");
    screen.wait(0.3);
    EXPECT_EQ(calendar().month, month - 1);
    EXPECT_NE(elements()[0]->aspectRatio(), ratio) << "with its picture";
    screen.tap("Redo");
    screen.wait(0.3);
    EXPECT_EQ(calendar().month, month);
    EXPECT_EQ(elements()[0]->aspectRatio(), ratio);
    const QImage before = keep("calendar-exported", exported());
    const auto size = [&] { return as<Sticker>(elements()[0]->item.get())->image()->size(); };
    const CGSize sizeBefore = size();
    reopen();
    screen.save("calendar-again");
    ASSERT_EQ(elements().size(), 1u);
    EXPECT_EQ(size(), sizeBefore) << "the measures of its shadow and outline go by it";
    EXPECT_EQ(calendar().month, month);
    EXPECT_LT(difference(exported(), before), 0.01);
    EXPECT_EQ(calendar().selectedDays.get(), std::set{14});
}

TEST_F(CalendarElement, leavesThePageAsItWasWhenItIsGivenUp) {
    newProject();
    openNewCalendar();
    screen.press(UIKey::Code::escape);
    waitFor("nobody is asked who changed nothing", [&] { return !editor()->presentedViewController(); });
    openNewCalendar();
    screen.tap("3");
    // The way back stands beside the panel, not under it.
    screen.resize({1366, 768});
    screen.wait(0.5);
    screen.save("calendar-wide", 1);
    screen.tap("Back");
    screen.wait(0.5);
    screen.tap("Cancel");
    screen.wait(0.5);
    screen.resize({390, 844});
    screen.wait(0.5);
    screen.tap("Back");
    screen.wait(0.5);
    finish("Discard changes");
    EXPECT_TRUE(elements().empty());

    openNewCalendar();
    screen.tap("14");
    finish("Save");
    screen.tap(placeOf(*elements()[0]));
    screen.wait(0.5);
    screen.tap("Calendar");
    screen.wait(1.5);
    screen.tap("20");
    screen.press(UIKey::Code::escape);
    screen.wait(0.5);
    finish("Discard changes");
    EXPECT_EQ(calendar().selectedDays.get(), std::set{14});
    screen.tap("Undo");
    screen.wait(0.3);
    EXPECT_TRUE(elements().empty()) << "what was given up is no step";
}

// In one colour nothing of it can be read.
TEST_F(CalendarElement, getsAnotherPanelThanTheColorsUnlessTheyAreCalled) {
    screen.resize({1366, 768});
    newProject();
    beginText();
    screen.type("May");
    screen.tap("Color");
    screen.wait(0.5);
    ASSERT_TRUE(onScreen<SmallColorPickerView>());
    screen.press(UIKey::Code::escape);
    openNewCalendar();
    finish("Save");
    EXPECT_FALSE(onScreen<SmallColorPickerView>());
    screen.tap("Color");
    screen.wait(0.5);
    EXPECT_TRUE(onScreen<SmallColorPickerView>());
}
