// How people's reviews are found and answered.

#include "Vantile/console/reviews/AdminReviewBulkSendViewModel.h"
#include "Vantile/console/reviews/AdminReviewFilters.h"
#include "Vantile/console/reviews/AdminReviewRowView.h"
#include "Vantile/console/reviews/AdminReviewsView.h"
#include "tests/console/Console.h"
#include "tests/support/WaitFor.h"

using namespace Qt::StringLiterals;

namespace {

const char* const silentFilm = "Love the fonts, but my video came out without sound. I tried three times.";

void choose(Console& screen, const char* tile, const char* option) {
    screen.tap(tile);
    screen.tap(option);
}

TEST(ConsoleReviews, TellWhereTheirReplyStands) {
    struct Case {
        const char *group, *state, *expected;
    };
    for (const auto& [group, state, expected] : {Case{" Published ", "", "published"},
                                                 {"approved", "rejected", "approved"},
                                                 {" ", "APPROVED", "published"},
                                                 {"", "publish_pending", "published"},
                                                 {"", "pending_publication", "moderation"},
                                                 {"", "review_rejected", "moderation"},
                                                 {"", "hidden", "rejected"},
                                                 {"", "accepted", "unknown"},
                                                 {"", " ", nullptr}}) {
        AdminReviewListItem review;
        review.responseStateGroup = QString::fromLatin1(group);
        review.responseState = QString::fromLatin1(state);
        const auto found = responseStateGroup(review);
        EXPECT_EQ(found.value_or(u"none"_s), QString::fromLatin1(expected ? expected : "none")) << group << state;
        EXPECT_EQ(responseStateChip(review).has_value(), expected != nullptr);
    }
    EXPECT_EQ(sendStatusLabel(u" SENDING\n"_s), u"Sending"_s);
    EXPECT_EQ(sendStatusLabel(u"retrying"_s), u"RETRYING"_s);
    EXPECT_FALSE(sendStatusLabel(u" "_s));
    EXPECT_FALSE(fromRawValue<AdminReviewRatingFilter>(6));
}

TEST(ConsoleReviews, SayInTheirRowWhatIsToBeDone) {
    const auto day = [](int number) { return Date::since1970(1.7e9 + number * 86400.0); };
    const auto row = [](const AdminReviewListItem& review) { return Screen(AdminReviewRowView(review, false)).text(); };
    AdminReviewListItem review;
    EXPECT_EQ(row(review), u"App Store\nNo text\nUnanswered"_s);
    review.rating = 0;
    review.body = u""_s;
    review.title = u"Lovely"_s;
    review.needsResponse = false;
    review.responseState = u"live"_s;
    review.hasAi = review.hasDraft = true;
    EXPECT_EQ(row(review), u"App Store\n0★\nLovely\nAnswered\nPublished\nAI\nDraft"_s);

    // A reply is out of date once the review has changed after it.
    review = {};
    review.hasResponse = true;
    review.reviewUpdatedDate = review.responseLastModifiedDate = day(2);
    EXPECT_FALSE(row(review).contains(u"Reply out of date"_s));
    review.reviewUpdatedDate = day(3);
    EXPECT_TRUE(row(review).contains(u"Reply out of date"_s));
    review.responseLastChangedAt = day(4);
    EXPECT_FALSE(row(review).contains(u"Reply out of date"_s));
    review.hasResponse = false;
    review.isResponseOutdated = true;
    EXPECT_TRUE(row(review).contains(u"Reply out of date"_s)) << "the server knows better";
}

TEST(ConsoleReviews, AreFoundByWhatTheyNeed) {
    Console screen{NavigationStack(AdminReviewsView())};
    screen.until(silentFilm);
    screen.save("admin-reviews");
    EXPECT_EQ(
        Console::sentText(u"admin/reviews/search"_s),
        uR"({"answered":"unanswered","hasAi":"all","limit":40,"offset":0,"responseOutdated":"all","store":"all"})");
    choose(screen, "Reply: Unanswered", "Unanswered");
    EXPECT_TRUE(Console::sent(u"admin/reviews/search"_s).isNull()) << "it was chosen already";

    // Another filter is chosen while the answer to the first is still on its way.
    Catalogue::trouble(u"slow=admin/reviews/search"_s);
    choose(screen, "Reply: Unanswered", "All");
    choose(screen, "Rating: All", "5★");
    choose(screen, "Store: All stores", "RuStore");
    screen.untilGone(QString::fromUtf8(silentFilm));
    Catalogue::trouble();
    EXPECT_TRUE(screen.shows("Answered"));
    EXPECT_FALSE(screen.shows("App Store"));
    const JSONValue last = Console::sent(u"admin/reviews/search"_s);
    EXPECT_EQ(last["rating"], Value(5));
    EXPECT_EQ(last["store"], Value(u"rustore"_s));

    screen.tap("App key");
    screen.type(u" nothing "_s);
    EXPECT_TRUE(Console::sent(u"admin/reviews/search"_s).isNull());
    screen.press(UIKey::Code::enter);
    screen.until(u"No reviews yet"_s);
    EXPECT_EQ(Console::sent(u"admin/reviews/search"_s)["appKey"], Value(u"nothing"_s));
}

TEST(ConsoleReviews, AreAnsweredByWhatWasChosenOrWritten) {
    Console screen{NavigationStack(AdminReviewsView())};
    screen.until(silentFilm);
    screen.tap(silentFilm);
    screen.until(u"Reply 1"_s);
    screen.save("admin-review-top");
    const auto scroll = [&](double way) {
        screen.drag({195, 500}, {0, way});
        screen.wait(1);
    };
    scroll(-250);
    screen.save("admin-review");
    scroll(-350);
    screen.save("admin-review-end");
}

TEST(ConsoleReviews, AreAnsweredTogether) {
    Console screen{NavigationStack(AdminReviewsView())};
    screen.until(silentFilm);
    screen.tap("Choose several");
    screen.save("admin-reviews-chosen");
    screen.drag({195, 600}, {0, -300});
    screen.tap(silentFilm);
    screen.drag({195, 300}, {0, 300});
    screen.tap("Look through and send");
    screen.until(u"Summary"_s);
    screen.save("admin-reviews-bulk");
}

TEST(ConsoleReviews, AreAnsweredInTheToneOfTheirApp) {
    Console screen{NavigationStack(AdminReviewsView())};
    screen.until(silentFilm);
    screen.tap("Reply settings");
    screen.wait(1);
    screen.save("admin-reviews-settings");
}

} // namespace
