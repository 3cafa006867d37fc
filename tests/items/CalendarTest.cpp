/*
 * Checks the built-in calendar styles, how styles and calendars are read and written, and how the
 * shared manager stores a person's own styles. Many tests change something through the manager,
 * drop it with restart() and look at what a new one reads back from UserDefaults. Others write
 * damaged or special data under the store's keys first and then start the manager. Each calendar
 * wears a copy of a style, so several tests follow how the copies and the stored styles affect
 * each other.
 */
#include "Vantile/calendar/model/BuiltinCalendarStyles.h"
#include "Vantile/calendar/model/CalendarInfo.h"
#include "Vantile/calendar/model/CalendarStyleInfo.h"
#include "Vantile/calendar/model/CalendarStyleManager.h"
#include "Vantile/items/Font.h"
#include "platform/foundation/Coder.h"
#include "tests/support/TemporaryHome.h"
#include "tests/support/TestClock.h"

#include <gtest/gtest.h>

namespace {

// Tests that prepare stored data write here before restart(), as the manager reads it when it is
// created.
constexpr auto stylesKey = "store_calendarStylesKey";

// The JSON of a style with some members changed; a null removes the member.
Value with(const Ref<CalendarStyleInfo>& style, std::vector<Value::Member> changes) {
    const Value written = Coder::write(style);
    std::vector<Value::Member> members(written.members().begin(), written.members().end());
    for (const auto& change : changes) {
        // The old member goes before the new one is added, so no key appears twice. A changed
        // member therefore ends up last in the object.
        std::erase_if(members, [&](const auto& member) { return member.key == change.key; });
        if (!change.value.isNull()) members.push_back(change);
    }
    return Value::object(members);
}

class CalendarTest : public testing::Test {
protected:
    // The body runs before the members are destroyed, so the shared manager is dropped while the
    // temporary home and the clock still exist. The next test then starts without these styles.
    ~CalendarTest() override { CalendarStyleManager::replaceShared(nullptr); }

    // As if the program had ended and begun again.
    static const std::vector<Ref<CalendarStyleInfo>>& restart() {
        // The list returned belongs to the new manager, so it has to be fetched again after each
        // restart.
        CalendarStyleManager::replaceShared(nullptr);
        return CalendarStyleManager::shared()->styles;
    }
    // The count must not exceed the number of styles, as the entries are taken by index without a
    // check.
    static QStringList names(const std::vector<Ref<CalendarStyleInfo>>& styles, std::size_t count) {
        QStringList names;
        for (std::size_t i = 0; i < count; ++i)
            names.push_back(styles[i]->name);
        return names;
    }

    const TemporaryHome home;
    TestClock clock;
};

} // namespace

TEST_F(CalendarTest, shipsThirtyStyles) {
    const auto styles = builtinCalendarStyles();
    ASSERT_EQ(styles.size(), 30);
    EXPECT_EQ(styles.front()->name, "Classic Paper");
    EXPECT_EQ(styles.front()->titleFont->alignment, NSTextAlignment::justified);
    EXPECT_EQ(styles.front()->yearFont->alignment, NSTextAlignment::right);
    EXPECT_EQ(styles.back()->name, "Display Title");
    EXPECT_EQ(styles.back()->titleSizeScale, 1.8);

    // Taken by position, so inserting a shipped style before this one breaks the test and calls
    // for a new index.
    const auto& navy = *styles[5];
    EXPECT_EQ(navy.name, "Deep Navy");
    EXPECT_EQ(navy.selectedDayBacgroundID, CalendarBackgroundSelection::square);
    EXPECT_EQ(navy.buttonHighlightColor->color, UIColor(0x2E / 255.0, 0x6F / 255.0, 0xDB / 255.0, 0.25));
    // The year's font is tinted with the year's colour, so the two have to be changed together.
    EXPECT_EQ(navy.yearFont->tintColor.get()->color, navy.yearColor->color);

    const auto& sunday = *styles[26];
    EXPECT_EQ(sunday.name, "Sunday Start");
    EXPECT_FALSE(sunday.weekStartsMonday);
    EXPECT_FALSE(sunday.weekendHighlightEnabled);
}

TEST_F(CalendarTest, stylesAreReadWithWhatOlderOnesLack) {
    const auto style = builtinCalendarStyles().front();
    const Value written = Coder::write(style);
    EXPECT_EQ(written.members().size(), 36);
    const auto same = Coder::read<Ref<CalendarStyleInfo>>(written);
    EXPECT_EQ(Coder::write(same), written);
    // The JSON is equal although the ids differ, so the id is not part of what is written. A style
    // that is read gets a new one until recognize() finds where it belongs.
    EXPECT_NE(same->id, style->id);

    using Check = std::function<bool(const CalendarStyleInfo&)>;
    // An empty value removes the member, as in data saved before it existed. Without gridStyle,
    // showGrid alone decides, and showGrid false wins over any gridStyle. Values of the wrong kind
    // fall back as well: 3 becomes the normal case and "wide" becomes 28. A missing yearFont
    // becomes a separate copy of the title's font, so changing one later leaves the other alone.
    const std::pair<std::vector<Value::Member>, Check> cases[] = {
        {{{"gridStyle", {}}, {"showGrid", true}}, [](auto& s) { return s.gridStyle == CalendarGridStyle::full; }},
        {{{"gridStyle", "weekday"}, {"showGrid", false}},
         [](auto& s) { return s.gridStyle == CalendarGridStyle::none; }},
        {{{"gridStyle", "circles"}, {"showGrid", true}},
         [](auto& s) { return s.gridStyle == CalendarGridStyle::circles; }},
        {{{"selectedDayBacgroundID", "circle.fill"}},
         [](auto& s) { return s.selectedDayBacgroundID == CalendarBackgroundSelection::circle; }},
        {{{"titleTextCase", 3}}, [](auto& s) { return s.titleTextCase == TextCase::normal; }},
        {{{"weekTitleTextCase", {}}}, [](auto& s) { return s.weekTitleTextCase == TextCase::uppercase; }},
        {{{"yearFont", {}}},
         [](auto& s) { return s.yearFont != s.titleFont && hasSameFields(s.yearFont.get(), s.titleFont.get()); }},
        {{{"yearColor", {}}}, [](auto& s) { return s.yearColor == s.titleColor; }},
        {{{"outlineCornerRadius", "wide"}}, [](auto& s) { return s.outlineCornerRadius == 28; }},
    };
    for (const auto& [changes, isRight] : cases) {
        const auto read = Coder::read<Ref<CalendarStyleInfo>>(with(style, changes));
        EXPECT_TRUE(isRight(*read)) << changes.front().key.utf8();
    }
    // Not every member has a fallback: without showYear the style cannot be read.
    EXPECT_THROW(Coder::read<Ref<CalendarStyleInfo>>(with(style, {{"showYear", {}}})), DecodingError);
}

TEST_F(CalendarTest, elementsKeepMonthAndDaysWhenTheirStyleIsLost) {
    const auto calendar = make<CalendarInfo>(3, 2025);
    const Ref<CalendarStyleInfo> shipped = CalendarStyleManager::shared()->styles->front();
    EXPECT_EQ(calendar->style->id, shipped->id) << "of which style it is";
    EXPECT_NE(calendar->style, shipped) << "each calendar wears a copy";
    // The first and the last day that a month can have.
    calendar->selectedDays = std::set{1, 31};

    // The copy has its own style and its own days, so the changes below must show neither in the
    // first calendar nor in the shipped style.
    const auto copy = calendar->copy();
    EXPECT_EQ(copy->style->id, shipped->id);
    copy->style->name = QString("other");
    copy->selectedDays = std::set{2};
    EXPECT_EQ(calendar->style->name, "Classic Paper");
    EXPECT_EQ(shipped->name, "Classic Paper");
    EXPECT_EQ(calendar->selectedDays, (std::set{1, 31}));

    const Value written = Coder::write(calendar);
    EXPECT_EQ(Coder::write(Coder::read<Ref<CalendarInfo>>(written)), written);

    // An empty style and days of the wrong kind are replaced, by a style named "NONE" and by no
    // days. The month has no such fallback, so a wrong one throws.
    const auto bare = decodeJSON<Ref<CalendarInfo>>(R"({"month":2,"year":2024,"style":{},"selectedDays":"all"})");
    EXPECT_EQ(bare->month, 2);
    EXPECT_EQ(bare->style->name, "NONE");
    EXPECT_TRUE(bare->selectedDays->empty());
    EXPECT_THROW(decodeJSON<Ref<CalendarInfo>>(R"({"month":"May","year":2024})"), DecodingError);
}

TEST_F(CalendarTest, theStoreKeepsThePersonsStyles) {
    const auto manager = CalendarStyleManager::shared();
    const auto first = manager->styles->front()->copy();
    first->name = QString("first");
    manager->addStyle(first);
    const auto second = first->copy();
    manager->addStyle(second);
    // Renamed only after it was added, so the change has to reach the store without another call
    // to the manager.
    second->name = QString("second");
    // No time passes, but work that is already due gets its turn. Otherwise the restart could come
    // before the new name is saved.
    clock.advance(0);

    const auto& read = restart();
    ASSERT_EQ(read.size(), 32);
    // A person's styles stand before the shipped ones, the newest first.
    EXPECT_EQ(names(read, 3), (QStringList{"second", "first", "Classic Paper"}));

    // Held by its own reference, because the loop deletes it from the list and then passes it once
    // more. The second time must change nothing.
    const Ref<CalendarStyleInfo> deleted = read.front();
    for (int time = 0; time < 2; ++time)
        CalendarStyleManager::shared()->deleteStyle(*deleted);
    CalendarStyleManager::shared()->deleteStyle(*CalendarStyleManager::shared()->styles->back());
    EXPECT_EQ(names(restart(), 2), (QStringList{"first", "Classic Paper"}));
}

TEST_F(CalendarTest, onesOwnStyleFollowsTheCalendarThatWearsIt) {
    const auto manager = CalendarStyleManager::shared();
    const auto own = manager->styles->front()->copy();
    own->name = QString("own");
    manager->addStyle(own);
    const auto changed = make<CalendarInfo>(3, 2025), other = make<CalendarInfo>(3, 2025);
    // New calendars wear the first style in the list, which is now the person's own.
    ASSERT_EQ(changed->style->name, "own");
    changed->style->outlineCornerRadius = 7;
    // Carries the change from the worn copy back to the stored style. The other calendar keeps its
    // copy with 28.
    manager->follow(*changed->style.get());
    EXPECT_EQ(manager->styles->front()->outlineCornerRadius, 7);
    EXPECT_EQ(other->style->outlineCornerRadius, 28) << "what is changed in one calendar reaches no other";

    // A shipped style is not rewritten: after follow() it still has its 28, and only the worn copy
    // has 7.
    const auto shipped = manager->styles->back()->copyToWear();
    shipped->outlineCornerRadius = 7;
    manager->follow(*shipped);
    EXPECT_EQ(manager->styles->back()->outlineCornerRadius, 28);

    // Another day, the calendars come back from their pages.
    const Value written[] = {Coder::write(changed->style), Coder::write(other->style), Coder::write(shipped)};
    const auto& styles = restart();
    EXPECT_EQ(styles.front()->outlineCornerRadius, 7);
    // The empty entry means that the style keeps the id it was read with. The second calendar
    // still has 28 where the stored style now has 7, so it matches nothing. The shipped style is
    // found again although its copy was changed.
    const QString expected[] = {styles.front()->id, {}, styles.back()->id};
    for (int i = 0; i < 3; ++i) {
        const auto read = Coder::read<Ref<CalendarStyleInfo>>(written[i]);
        // Kept before recognize(), which may put another id in its place.
        const QString id = read->id;
        CalendarStyleManager::shared()->recognize(*read);
        EXPECT_EQ(read->id, expected[i].isEmpty() ? id : expected[i]) << i;
    }
}

TEST_F(CalendarTest, aDamagedStyleCostsNothing) {
    const auto style = builtinCalendarStyles().front();
    // The second style has a colour that cannot be read, so only the first should appear in the
    // list.
    std::vector<Value> stored{with(style, {{"name", "sound"}}),
                              with(style, {{"name", "newer"}, {"titleColor", "loud"}})};
    UserDefaults::standard().set(writeJSON(Value::list(stored)), stylesKey);

    EXPECT_EQ(names(restart(), 2), (QStringList{"sound", "Classic Paper"}));
    CalendarStyleManager::shared()->addStyle(style);
    const Value kept = readJSON(*UserDefaults::standard().object(stylesKey).bytes());
    // The new style, the sound one and the damaged one. The damaged style is not shown, but it is
    // written back as it was, so saving does not destroy it.
    ASSERT_EQ(kept.entries().size(), 3);
    EXPECT_TRUE(
        std::ranges::any_of(kept.entries(), [](const Value& each) { return each["titleColor"].text() == "loud"; }));

    const QByteArray nonsense = "no styles";
    UserDefaults::standard().set(nonsense, stylesKey);
    // When the whole value is unreadable, only the shipped styles remain.
    EXPECT_EQ(restart().size(), 30);
    CalendarStyleManager::shared()->addStyle(style);
    // The next save needs the key for itself, so the old bytes are moved to a key of their own
    // first.
    EXPECT_EQ(UserDefaults::standard().object("store_calendarStylesKey_unreadable").bytes(), nonsense);
}

TEST_F(CalendarTest, overridesTakeThePlaceOfShippedStyles) {
    // Both are the first shipped style under another name, since here only the names matter.
    const auto style = builtinCalendarStyles().front();
    std::vector<Value> overrides{with(style, {{"name", "Cinematic"}}), with(style, {{"name", "Seasonal"}})};
    UserDefaults::standard().set(writeJSON(Value::list(overrides)), "store_calendarBuiltinOverridesKey");
    const auto& styles = restart();
    // Of the 30 shipped styles one gives way to its override, and both overrides are added in
    // front: 30 - 1 + 2 = 31.
    EXPECT_EQ(styles.size(), 31);
    EXPECT_EQ(names(styles, 3), (QStringList{"Cinematic", "Seasonal", "Classic Paper"}));
}
