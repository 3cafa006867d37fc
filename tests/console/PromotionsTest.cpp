// Galleries that stand in front for some days, and how they are planned.

#include "Vantile/admin/AdminContextStore.h"
#include "Vantile/console/promotions/AdminPromotionCalendar.h"
#include "Vantile/console/promotions/AdminPromotionEditorSheet.h"
#include "platform/foundation/Calendar.h"
#include "platform/foundation/DateTexts.h"
#include "platform/foundation/Locale.h"
#include "tests/console/Console.h"
#include "tests/support/WaitFor.h"

using namespace Qt::StringLiterals;

namespace {

using Source = PromotionsAPI::PromotionSourceType;

// The year is fixed, so weekdays and holidays don't move. In the requests below these days appear
// as midnight in UTC.
Date dayOf(int month, int day) {
    return Calendar::current().date({.year = 2026, .month = month, .day = day});
}

// Down to where the text stands in the middle of the screen.
void scrollTo(Console& screen, const QString& text) {
    // Whether the text is shown is asked first, because its place is of use only then. After 20
    // drags the loop gives up without a word, and the caller's next tap or check is what fails.
    // The pause lets the list come to rest before it is measured.
    for (int i = 0; i < 20 && (!screen.shows(text) || screen.place(text).midY() > 700); ++i) {
        screen.drag({100, 700}, {0, -300});
        screen.wait(1.5);
    }
}

TEST(ConsolePromotions, ArePairedWithTheirHolidays) {
    const HolidayDefinition holiday{
        .key = u"may"_s, .name = u"May"_s, .startDate = dayOf(5, 1), .endDate = dayOf(5, 10)};
    const auto isPaired = [&](Promotion promotion) { return matches(promotion, holiday); };
    // Winter shares no day with the holiday, and the other range shares just the 1st of May with
    // it.
    const std::vector<PromotionsAPI::DateRange> winter{{dayOf(1, 1), dayOf(1, 2)}},
        touching{{dayOf(4, 1), dayOf(5, 1)}};
    // Both ends of a range belong to it, so one common day is enough.
    EXPECT_TRUE(isPaired({.dateRanges = touching}));
    // The key alone doesn't pair them: without the yearly repeat, the dates decide, and January is
    // not May. With the repeat, the next case, the key is enough whatever the dates are.
    EXPECT_FALSE(isPaired({.dateRanges = winter, .sourceType = Source::holiday, .holidayKey = u"may"_s}));
    EXPECT_TRUE(isPaired(
        {.dateRanges = winter, .sourceType = Source::holiday, .holidayKey = u"may"_s, .repeatAnnually = true}));
    // The key counts only for a promotion whose source is a holiday. This one has the key and the
    // repeat, but not the source.
    EXPECT_FALSE(isPaired({.dateRanges = winter, .holidayKey = u"may"_s, .repeatAnnually = true}));
    // The ranges give no dates here, so the single start and end are used instead, and they meet
    // the holiday on its last day, the 10th of May.
    EXPECT_TRUE(isPaired({.dateRanges = {{}}, .startDate = dayOf(5, 10), .endDate = dayOf(6, 1)}));
    // A start without an end is no range, even though the 2nd of May lies within the holiday.
    EXPECT_FALSE(isPaired({.startDate = dayOf(5, 2)}));
}

TEST(ConsolePromotions, FillSixWeeksFromTheFirstWeekday) {
    const auto firstOf = [](const char* locale, Date month) {
        // Holds until the lambda returns, so each grid is built with the first weekday of its own
        // locale and the next call starts afresh.
        const LocaleOverride person(QString::fromLatin1(locale));
        const std::vector<Date> days = calendarGridDays(month);
        EXPECT_EQ(days.size(), 42u);
        return dayKey(days.front()) + u' ' + dayKey(days.back());
    };
    // Any day of the month will do, here the 28th. The 1st of February 2026 is a Sunday, so a week
    // that starts on Sunday begins right there, and 41 days later it is the 14th of March.
    EXPECT_EQ(firstOf("en_US", dayOf(2, 28)), u"2026-02-01 2026-03-14");
    // With Monday first, the grid reaches back to the 26th of January to fill the week of that
    // Sunday, and so ends on the 8th of March.
    EXPECT_EQ(firstOf("ru_RU", dayOf(2, 28)), u"2026-01-26 2026-03-08");
}

TEST(ConsolePromotions, AreFiltered) {
    Console screen{NavigationStack(AdminPromotionsView())};
    screen.until(u"🎄 Christmas"_s);
    screen.save("admin-promotions");
    const auto sent = [] { return Console::sent(u"promotions/list"_s); };
    // Reading a request also takes it off the record. This throws away those of the first load, so
    // that the next body belongs to the filter.
    sent();
    screen.tap("Only active: All");
    screen.tap("Only active");
    screen.until(u"Only active: Only active"_s);
    JSONValue body = sent();
    EXPECT_EQ(body["activeOnly"], Value(true));
    // Active and current are two separate flags, and the tile sets only the first. Without the
    // date filter, no dates are sent.
    EXPECT_EQ(body["currentOnly"], Value(false));
    EXPECT_TRUE(body["fromDate"].isNull());

    screen.tap("By date: All");
    screen.tap("By date");
    screen.until(u"From"_s);
    body = sent();
    // The test picks no dates, so these are the ones the filter proposes. The first ten characters
    // are the day; the time behind them is left open.
    EXPECT_EQ(body["fromDate"].text().value_or(QString()).first(10), u"2026-04-25");
    EXPECT_EQ(body["toDate"].text().value_or(QString()).first(10), u"2026-06-08");

    screen.tap("Gallery: Any");
    screen.tap("Choose a gallery");
    screen.until(u"open-a-cafe"_s);
    screen.tap("open-a-cafe");
    screen.until(u"Gallery: 🥐 Open a café"_s);
    EXPECT_EQ(sent()["galleryId"], Value(u"open-a-cafe"_s));
    screen.save("admin-promotions-filtered");

    // Another type has other galleries.
    AdminContextStore::shared()->selectedProjectType = V2ProjectType::calendar;
    // The type is changed in the shared store and not on this screen, which has to notice it,
    // forget the gallery and load again.
    screen.until(u"Gallery: Any"_s);
    body = screen.nextSent(u"promotions/list"_s);
    // The store is shared by the whole process, so the type is put back before anything else
    // relies on it.
    AdminContextStore::shared()->selectedProjectType = V2ProjectType::template_;
    EXPECT_EQ(body["projectType"], Value(u"calendar"_s));
    EXPECT_TRUE(body["galleryId"].isNull());
}

TEST(ConsolePromotions, ArePlannedForADayAndAskAboutClashes) {
    Console screen{NavigationStack(AdminPromotionsView())};
    screen.until(u"🎄 Christmas"_s);
    scrollTo(screen, u"Plan a promotion"_s);
    // The chosen day goes into the form: it is both the start and the end in the request below.
    screen.tap("May 20, 2026");
    screen.wait(0.3);
    screen.save("admin-promotions-month");
    // Remembered to be compared after the promotion is saved, when the list above has been loaded
    // again.
    const double before = screen.place(u"Plan a promotion"_s).minY();
    EXPECT_TRUE(screen.shows("On May 20, 2026"));
    screen.tap("Plan a promotion");
    screen.wait(0.6);
    screen.tap("Choose a gallery");
    screen.until(u"out-of-town"_s);
    screen.tap("out-of-town");
    screen.until(u"🚲 Out of town"_s);
    screen.tap("Name");
    screen.type("Bicycle day");
    screen.save("admin-promotion-editor");

    // Whoever cannot look for clashes asks.
    const auto wasSent = [] { return !Console::sent(u"promotions/create"_s).isNull(); };
    // A check that fails is not taken for one that found nothing. Saving stops at a question, and
    // Cancel leads back to the form with the name still in it and nothing sent.
    Catalogue::trouble(u"fail=promotions/checkConflicts"_s);
    screen.tap("Save");
    screen.until(u"The check for clashes failed. Save anyway?"_s);
    screen.save("admin-promotion-check-failed");
    screen.tap("Cancel");
    screen.wait(0.6);
    EXPECT_FALSE(wasSent());
    Catalogue::trouble();
    EXPECT_TRUE(screen.shows("Bicycle day"));

    // The check works again and finds no clash, so this time no question comes between Save and
    // the alert.
    screen.tap("Save");
    screen.closeAlert("The promotion is planned.");
    // The form goes when the list has come anew.
    screen.untilGone(u"Description"_s);
    // The day, the gallery and the name were entered; position 1, priority 100 and the rest are
    // what a new form starts with. The description was left empty and is not sent.
    const JSONValue body = Console::sent(u"promotions/create"_s);
    EXPECT_EQ(QString::fromUtf8(writeJSON(body, JSONStyle::compact)),
              uR"({"dateRanges":[{"endDate":"2026-05-20T00:00:00Z","startDate":"2026-05-20T00:00:00Z"}],)"
              uR"("galleryId":"out-of-town","isActive":true,"name":"Bicycle day","position":1,"priority":100,)"
              uR"("projectType":"template","repeatAnnually":false,"sourceType":"manual"})");

    EXPECT_EQ(screen.place(u"Plan a promotion"_s).minY(), before) << "the reload moves nothing";

    // Somebody else has the first place this week.
    screen.tap("New promotion");
    screen.wait(0.6);
    // Neither a day nor a place is entered this time, so the clash comes from the dates and the
    // position that the form proposes.
    screen.tap("Choose a gallery");
    screen.until(u"open-a-cafe"_s);
    screen.tap("open-a-cafe");
    screen.wait(0.6);
    screen.tap("Save");
    screen.until(u"Other promotions have the same place on these days. Save anyway?"_s);
    // Reading the first promotion's request above took it off the record, so this asks about the
    // second one alone.
    EXPECT_FALSE(wasSent());
    screen.save("admin-promotion-clash");
    screen.tap("OK");
    screen.closeAlert("The promotion is planned.");
    screen.save("admin-promotions-clash");

    // On its own screen it is switched and deleted.
    scrollTo(screen, u"Bicycle day"_s);
    screen.tap("Bicycle day");
    screen.wait(0.6);
    screen.save("admin-promotion");
    // This opens the question, and the same words further down answer it. Until then nothing may
    // be sent.
    screen.tap("Turn off");
    screen.until(u"Turn the promotion off? Its gallery loses its place in front."_s);
    EXPECT_TRUE(Console::sent(u"promotions/setActive"_s).isNull());
    screen.tap("Turn off");
    screen.closeAlert("The promotion is off.");
    EXPECT_EQ(Console::sent(u"promotions/setActive"_s)["isActive"], Value(false));
    // Turning it on takes nothing from anybody, so no question is asked.
    screen.tap("Turn on");
    screen.closeAlert("The promotion is on.");
    EXPECT_EQ(Console::sent(u"promotions/setActive"_s)["isActive"], Value(true));
    screen.tap("Delete promotion");
    screen.wait(0.6);
    screen.tap("Delete promotion");
    screen.closeAlert("The promotion is deleted.");
    screen.press(UIKey::Code::escape);
    // The list underneath must have let go of the promotion too, not just the screen that deleted
    // it.
    screen.untilGone(u"Bicycle day"_s);
}

TEST(ConsolePromotions, AskOneQuestionAfterTheOther) {
    const Promotion promotion{.id = u"summer-begins"_s,
                              .galleryId = u"out-of-town"_s,
                              .position = 1,
                              .dateRanges = {{{dayOf(5, 8), dayOf(5, 9)}, {dayOf(5, 10), dayOf(5, 11)}}},
                              .name = u"Summer begins"_s};
    // A promotion is handed to the sheet, so Save updates it instead of planning another one.
    Console screen{AdminPromotionEditorSheet{make<AdminPromotionsViewModel>(), promotion}};
    screen.until(u"🚲 Out of town"_s);
    // Changing the type brings up the first question. The ranges of the promotion bring up the
    // second, which may appear only once the first is answered.
    screen.tap("Template");
    screen.tap("Calendar");
    Console::sent({});
    screen.tap("Save");
    screen.until(u"Save with another project type?"_s);
    screen.tap("OK");
    screen.until(u"Other promotions have the same place on these days. Save anyway?"_s);
    const auto checks = Console::allSent(u"promotions/checkConflicts"_s);
    ASSERT_EQ(checks.size(), 2u) << "one for each range";
    // The promotion itself is left out of the check, or it would clash with its own dates.
    EXPECT_EQ(checks[0]["excludeId"], Value(u"summer-begins"_s));
    screen.tap("OK");
    screen.untilGone(u"Other promotions have the same place on these days. Save anyway?"_s);
    // The update goes out after both answers, and the new type is in it.
    EXPECT_EQ(screen.nextSent(u"promotions/update"_s)["projectType"], Value(u"calendar"_s));
}

TEST(ConsolePromotions, TellTheirClashesWhileTheyMakeWay) {
    const Promotion promotion{.id = u"summer-begins"_s,
                              .galleryId = u"out-of-town"_s,
                              .position = 1,
                              .dateRanges = {{{dayOf(5, 8), dayOf(5, 9)}}}};
    Console screen{AdminPromotionEditorSheet{make<AdminPromotionsViewModel>(), promotion}};
    // Tall enough to show the clashes and the name field together, without scrolling between them.
    screen.resize({500, 1600});
    screen.until(u"🚲 Out of town"_s);
    // Clashes can be looked for without saving. What was found has to survive a change that can't
    // affect it, such as the name.
    screen.tap("Look for clashes");
    screen.until(u"Clashes"_s);
    screen.tap("Name");
    screen.type("Summer begins");
    screen.save("admin-promotion-clashes");
    EXPECT_TRUE(screen.shows("Clashes")) << "a name is in nobody's way";
}

TEST(ConsolePromotions, ArePreparedByTheirHoliday) {
    Console screen{NavigationStack(AdminPromotionsView())};
    screen.until(u"🌷 Women’s Day"_s);
    screen.tap("2027");
    // The holiday is a single day, while its promotion is shown from a week before: the 1st to the
    // 8th of March.
    screen.until(u"Mar 8, 2027. Shown Mar 1, 2027 to Mar 8, 2027"_s);
    // The button is found by its place, 45 below the holiday's title, which ties the tap to this
    // holiday and not to another one in the list.
    const double y = screen.place(u"🌷 Women’s Day"_s).maxY() + 45;
    screen.tap({60, y});
    screen.wait(0.6);
    screen.save("admin-promotion-holiday");
    // The form opens with the key of the holiday already in it and the yearly repeat explained.
    EXPECT_TRUE(screen.shows("womens-day"));
    EXPECT_TRUE(screen.shows("It follows the holiday every year."));
}

TEST(ConsolePromotions, AreSentAsTheyShouldBe) {
    const Console somebodySignedIn{Text(QString())};
    const auto model = make<AdminPromotionsViewModel>();
    // Nearly every field is blank or out of range on purpose. The steps below mend one thing at a
    // time and see what is complained about next.
    AdminPromotionEditorPayload form{
        .galleryId = u" "_s, .position = 0, .priority = -1, .name = u" "_s, .holidayKey = u"may"_s};
    const Promotion promotion{.id = u"november-sales"_s,
                              .galleryId = u"first-words"_s,
                              .position = 1,
                              .priority = 100,
                              .dateRanges = {{{dayOf(11, 20), dayOf(11, 25)}}},
                              .name = u"November"_s,
                              .isActive = false};
    // The form is taken by reference, so each call tries it as it stands at that moment, expects a
    // refusal and hands back its message.
    const auto problem = [&] {
        EXPECT_FALSE(waitFor(model->updatePromotion(promotion, form)));
        return model->errorMessage.get().value_or(QString());
    };
    // Gallery, dates and holiday are asked for in this order, one at a time. A single space counts
    // as no gallery.
    EXPECT_EQ(problem(), u"Choose a gallery first.");
    form.galleryId = u" first-words "_s;
    EXPECT_EQ(problem(), u"Add the dates first.");
    // The range runs backwards, from the 30th to the 20th. It isn't refused but turned round, as
    // the request below shows.
    form.dateRanges = {{dayOf(11, 30), dayOf(11, 20)}};
    form.sourceType = Source::holiday;
    form.holidayKey = u" "_s;
    EXPECT_EQ(problem(), u"Choose a holiday first.");

    form.sourceType = Source::manual;
    // Left over from another choice: a manual promotion has no holiday, so the key must not be
    // sent.
    form.holidayKey = u"may"_s;
    Console::sent({});
    EXPECT_TRUE(waitFor(model->updatePromotion(promotion, form)));
    // The gallery is the same once its spaces are gone, and position 0 counts as the 1 it was, so
    // both are left out. Priority -1 is raised to 0, which differs from 100. The blank name
    // becomes null, and the form is active by default while the promotion was not.
    EXPECT_EQ(QString::fromUtf8(writeJSON(Console::sent(u"promotions/update"_s), JSONStyle::compact)),
              uR"({"dateRanges":[{"endDate":"2026-11-30T00:00:00Z","startDate":"2026-11-20T00:00:00Z"}],)"
              uR"("id":"november-sales","isActive":true,"name":null,"priority":0})")
        << "what was changed, and null for what was emptied";
}

// Or it could not be switched on again.
TEST(ConsolePromotions, AreKnownWhenNoListHasThemAnymore) {
    const Console somebodySignedIn{Text(QString())};
    const auto model = make<AdminPromotionsViewModel>();
    // With this filter on, a promotion leaves the list as soon as it is turned off, which is the
    // case in question.
    model->activeOnly = true;
    waitFor(model->loadPromotions());
    ASSERT_FALSE(model->items->empty());
    // A copy, because the list it comes from changes below. It goes on saying "active" whatever
    // happens to the promotion.
    const Promotion promotion = model->items->front();
    waitFor(model->toggleActive(promotion));
    EXPECT_FALSE(model->current(promotion).isActive);
    // The second switch has to start from the model's latest state and not from the copy, which
    // still has the state before the first.
    waitFor(model->toggleActive(model->current(promotion)));
    EXPECT_TRUE(model->current(promotion).isActive);
}

} // namespace
