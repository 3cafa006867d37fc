// Lists that are longer than a page.

#include "Vantile/console/galleries/AdminGalleriesView.h"
#include "Vantile/console/reviews/AdminReviewsView.h"
#include "Vantile/console/tags/AdminTagsView.h"
#include "tests/console/Console.h"

using namespace Qt::StringLiterals;

namespace {

// The catalogue is shared by the tests, so the destructor puts back both its behaviour and its
// contents, even after a failed expectation. The lists must reach beyond two pages for the test
// below.
struct LongLists : testing::Test {
    LongLists() { Catalogue::renew(300); }
    ~LongLists() override {
        Catalogue::trouble();
        Catalogue::renew();
    }
};

TEST_F(LongLists, GoOnWithWhatTheyShow) {
    // The page size gives the offsets expected: 0, 50 and 100 for tags and galleries, 0, 40 and 80
    // for reviews.
    const struct {
        View view;
        QString path;
        int page;
        const char* first;
        const char* tile;
        const char* option; // lets nothing through
        const char* empty;
    } cases[]{
        {AdminTagsView(), u"tags/search"_s, 50, "🎧 Music", "Visibility: All", "Hidden", "No tags yet"},
        {AdminGalleriesView(), u"galleries/search"_s, 50, "🛋️ Lazy weekends", "Test: Live", "Test", "No galleries yet"},
        {AdminReviewsView(), u"admin/reviews/search"_s, 40,
         "Love the fonts, but my video came out without sound. I tried three times.", "State of the reply: All",
         "Rejected", "Nothing found"},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.path.toStdString());
        Console screen{NavigationStack(each.view)};
        screen.until(QString::fromUtf8(each.first));
        Catalogue::trouble(u"slow="_s + each.path);

        // The third page begins behind the second. It is still on its way when the filter changes, and belongs to
        // nothing any more.
        std::vector<JSONValue> offsets;
        // Reading the log empties it, so the offsets are gathered over the rounds. The limit of
        // 200 ends the loop if the third page is never asked for.
        for (int i = 0; i < 200 && (offsets.empty() || offsets.back() != Value(2 * each.page)); ++i) {
            screen.fling({195, 600}, {0, -500});
            screen.wait(1);
            runUntil([n = 0]() mutable { return ++n > 20; });
            for (const JSONValue& body : Console::allSent(each.path))
                offsets.push_back(body["offset"]);
        }
        // Each page is asked for once, however many flings arrive while a slow answer is under
        // way.
        EXPECT_EQ(offsets, (std::vector{Value(0), Value(each.page), Value(2 * each.page)}));
        for (int i = 0; i < 200 && !screen.shows(each.tile); ++i)
            screen.fling({195, 200}, {0, 500});
        screen.wait(1);
        Catalogue::trouble();
        screen.tap(each.tile);
        screen.tap(each.option);
        screen.until(QString::fromUtf8(each.empty));
        // A new filter starts at the top again and does not go on from the old offset.
        EXPECT_EQ(Console::sent(each.path)["offset"], Value(0));
        // Leaves time for the late third page, whose rows would spoil the empty list.
        runUntil([n = 0]() mutable { return ++n > 1000; });
        screen.wait(1);
        EXPECT_TRUE(screen.shows(each.empty));
    }
}

} // namespace
