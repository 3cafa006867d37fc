// What the console arranges is what people see, here on the sample backend.

#include "Vantile/admin/AdminFeedConfigsAPI.h"
#include "Vantile/admin/PromotionsAPI.h"
#include "Vantile/backend/AdminAPIProvider.h"
#include "Vantile/backend/FeedAPI.h"
#include "Vantile/templates/MainTabView.h"
#include "tests/console/Console.h"
#include "tests/support/WaitFor.h"

using namespace Qt::StringLiterals;

namespace {

// The ids in the order of the feed, with spaces between them. An item may be one of several kinds
// of record, and the visit reads the id from whichever it is.
QString feed(const APIClient& client, const QString& lang) {
    const auto reply = waitFor(FeedAPI{client}.get({.limit = 20, .lang = lang}));
    QStringList ids;
    for (const V2FeedItem& item : reply.data)
        ids.append(std::visit([](const auto& record) { return record.id; }, item));
    return ids.join(u' ');
}

// For three days, the first of which is so many days after the 1st of April.
PromotionsAPI::Promotion promote(const char* gallery, qint64 position, int firstDay) {
    // Counted in seconds from the 1st of January 2001: 9221 days of 86'400 seconds, 9131 of them
    // up to 2026 and 90 more up to April.
    const Date april = Date{796'694'400}; // the 1st of April 2026
    const Date from = april.addingTimeInterval(firstDay * 86'400.0);
    // With 12 as the first day, this runs from the 13th to the 16th of April.
    const std::vector<PromotionsAPI::DateRange> days{{from, from.addingTimeInterval(3 * 86'400)}};
    return waitFor(
        PromotionsAPI{AdminAPIProvider::shared().makeClient()}.create({.projectType = V2ProjectType::template_,
                                                                       .galleryId = QString::fromLatin1(gallery),
                                                                       .position = position,
                                                                       .dateRanges = days}));
}

TEST(PublicFeed, FollowsLayoutsAndPromotions) {
    Console screen{View()};
    const APIClient client = AdminAPIProvider::shared().makeClient();
    const QString usual = feed(client, u"en"_s);
    // Without a layout of its own, a language gets the usual feed.
    EXPECT_EQ(feed(client, u"nl"_s), usual) << "nobody has made one for this language";

    using Type = AdminFeedConfigsAPI::ContentType;
    waitFor(AdminFeedConfigsAPI{client}.create(
        {.name = u"Dutch"_s,
         .lang = u"nl"_s,
         .isActive = true,
         .contentLayout = {{u"1"_s, Type::gallery, {{.id = u"out-of-town"_s}}},
                           {u"2"_s, Type::tag, {{.ids = std::vector{u"calm"_s, u"shop"_s}}}}}}));
    // The layout alone decides what is in this feed and in which order, and a tag section gives
    // one item for each of its ids.
    EXPECT_EQ(feed(client, u"nl"_s), u"out-of-town calm shop");
    EXPECT_EQ(feed(client, u"en"_s), usual);

    // The backend's day is the 15th of April.
    promote("lazy-weekends", 3, 20);
    // This one includes the 15th and takes the second place, moving the tags down. The one before
    // starts on the 21st and must not show yet.
    const auto running = promote("lazy-weekends", 2, 12);
    EXPECT_EQ(feed(client, u"nl"_s), u"out-of-town lazy-weekends calm shop");
    // The feed falls back to the plain layout, although the later promotion of the same gallery is
    // still planned.
    waitFor(PromotionsAPI{client}.delete_(running.id));
    EXPECT_EQ(feed(client, u"nl"_s), u"out-of-town calm shop");
}

TEST(PublicFeed, IsNewWhenAnEditorComesBackToIt) {
    Console screen{MainTabView()};
    screen.until(u"🌿 Quiet days"_s);
    EXPECT_FALSE(screen.shows("🚲 Out of town"));
    screen.tap("For you");
    screen.wait(1);
    // Made while another tab is open, and its first day is the 15th, the backend's own day. Going
    // back to the first tab has to be enough to load the feed again.
    const auto first = promote("out-of-town", 1, 14);
    screen.tap("Templates");
    screen.until(u"🚲 Out of town"_s);
    waitFor(PromotionsAPI{AdminAPIProvider::shared().makeClient()}.delete_(first.id));
}

} // namespace
