/*
 * Tests the older templates screen, from its stored feed to the choice of a project, and the
 * layout that arranges its tags. The fixture writes a cache file where the screen looks for one,
 * opens the screen in a navigation controller and catches the chosen project in a callback. Texts
 * in sight tell whether the stored feed or that of the backend is shown. The layout is tested by
 * itself, with a list of fixed widths.
 */
#include "Vantile/store/Project.h"
#include "Vantile/store/ProjectManager.h"
#include "Vantile/templates/TemplatesViewController.h"
#include "Vantile/templates/UIHorizontalTagsCollectionViewLayout.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/URL.h"
#include "platform/ui/UICollectionView.h"
#include "platform/ui/UINavigationController.h"
#include "tests/templates/Catalogue.h"
#include "tests/templates/CatalogueScreen.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

struct OlderTemplates : testing::Test {
    // The shared manager is replaced before and after each test, so that no test works with the
    // one another has used.
    OlderTemplates() { ProjectManager::replaceShared(nullptr); }
    ~OlderTemplates() override {
        Catalogue::trouble();
        ProjectManager::replaceShared(nullptr);
    }

    void open() {
        // The screen reports the chosen project here; until then opened stays null.
        const auto feed = make<TemplatesViewController>([this](const Ref<Project>& project) { opened = project; });
        screen.window().setRootViewController(make<UINavigationController>(feed));
    }
    // What the last start has left behind.
    static void keepFeed(const QByteArray& rows, const QByteArray& language, double date) {
        // Resolving "." against the file's address gives its directory, which has to exist before
        // the file is written.
        FileManager::createDirectory(templatesCacheURL().resolved(QUrl(u"."_s)));
        // The rows go in as they are, so several must already be joined by commas; language and
        // date together form "lastUpdate".
        FileManager::write(R"({"templateModels": [)" + rows + R"(], "lastUpdate": {"lang": ")" + language +
                               R"(", "date": )" + QByteArray::number(date) + "}}",
                           templatesCacheURL());
    }

    CatalogueScreen screen;
    Ref<Project> opened;
};

const QByteArray tags = R"({"type": "tagsHorizontal", "data": [
    {"_id": "1", "identifier": 1, "translationsMap": {"en": "Tea"}, "emoji": "🍵", "colorText": "#FFFFFF",
     "colorBackground": "#2E6B4F"},
    {"_id": "2", "identifier": 2, "translationsMap": {"en": "Rainy evenings"}, "emoji": "🌧", "colorText": "#14120F",
     "colorBackground": "#FFDE54"}]})";
const QByteArray gallery =
    R"({"type": "gallery", "data": {"_id": "g", "name": "Wind", "translationsMap": {"en": "Wind"},
    "author": "Ada", "authorUrl": "https://ada.test", "previewProjects": []}})";

TEST_F(OlderTemplates, ShowTheStoredFeedUntilThereIsANewerOne) {
    // With this date and the right language the stored feed counts as current, and the backend's
    // feed does not take its place.
    constexpr double lateEnough = 1e9;
    keepFeed(tags + ',' + gallery, "en", lateEnough);
    open();
    screen.load(2);
    EXPECT_TRUE(screen.shows("🍵 Tea"));
    EXPECT_TRUE(screen.shows("Ada"));
    EXPECT_FALSE(screen.shows("🌿 Quiet days"));
    screen.save("older-templates-stored");

    // The date is as before, but the language is another one, so the stored feed must not be
    // shown.
    keepFeed(tags, "de", lateEnough);
    open();
    EXPECT_TRUE(screen.until([&] { return screen.shows("🌿 Quiet days"); }));
    EXPECT_FALSE(screen.shows("🍵 Tea"));
    screen.load(2);
    screen.save("older-templates");
}

TEST_F(OlderTemplates, SayWhatHelpsWhenNothingComes) {
    // A feed stored by an earlier test could be shown instead of the failure.
    if (FileManager::fileExists(templatesCacheURL())) FileManager::removeItem(templatesCacheURL());
    Catalogue::trouble(u"fail=api/feed/"_s);
    open();
    EXPECT_TRUE(screen.until([&] { return screen.shows("Try again"); }));
    screen.save("older-templates-failed");
    // The backend recovers before the tap, so the second attempt has to succeed.
    Catalogue::trouble();
    screen.tap("Try again");
    EXPECT_TRUE(screen.until([&] { return screen.shows("🌿 Quiet days"); }));
}

TEST_F(OlderTemplates, OpenInLargeAsAGridAndInTheEditor) {
    open();
    ASSERT_TRUE(screen.until([&] { return screen.shows("🌿 Quiet days"); }));
    screen.load(1);
    screen.tap({70, 200});
    screen.load(2);
    // However hard it is thrown, the next one comes.
    const Ref<UIScrollView> pager = screen.scrollViewAt({195, 400});
    // Steps are measured from here, since the pager need not begin at 0.
    const double begin = pager->contentOffset().x;
    // The distance from one template to the next. The two moves below therefore end at begin + 290
    // and begin + 580.
    constexpr double pitch = 290;
    screen.fling({195, 400}, {-300, 0});
    screen.load(1);
    EXPECT_EQ(pager->contentOffset().x, begin + pitch);
    // Far less than one pitch, yet the pager has to come to rest exactly on the next template.
    screen.wheel({195, 400}, {0, 60});
    screen.load(1);
    EXPECT_EQ(pager->contentOffset().x, begin + 2 * pitch);
    screen.save("older-templates-pager");
    screen.tap({195, 400});
    screen.load(2);
    // This button belongs to the pager, so its absence shows that the tap has led on to the grid.
    EXPECT_FALSE(screen.shows("Use this template"));
    screen.save("older-templates-grid");
    screen.tap({195, 200});
    screen.load(1);
    screen.press(UIKey::Code::escape);
    screen.load(1);
    EXPECT_FALSE(screen.shows("Use this template"));

    // The same place as the first tap: the feed has to be in reach again after escape.
    screen.tap({70, 200});
    screen.load(1);
    screen.tap("Use this template");
    // Set by the callback that open has handed to the screen.
    EXPECT_TRUE(screen.until([&] { return opened != nullptr; }));
}

TEST(TagLines, AreFilledInTurn) {
    struct Tags final : Object, UICollectionViewDataSource {
        int numberOfItems(UICollectionView&, int) override { return 5; }
        Ref<UICollectionViewCell> cellForItem(UICollectionView&, IndexPath) override {
            return make<UICollectionViewCell>();
        }
    };
    const auto source = make<Tags>();
    const auto layout = make<UIHorizontalTagsCollectionViewLayout>();
    // The five items are 10, 20, 30, 40 and 50 wide.
    layout->widthForItem = [](IndexPath item) { return 10.0 * (item.item + 1); };
    const auto list = make<UICollectionView>(CGRect(0, 0, 300, 120), layout);
    list->dataSource = source.get();
    list->layoutIfNeeded();
    std::vector<CGRect> frames;
    for (const auto& item : layout->layoutAttributesForElements({0, 0, 300, 120}))
        frames.push_back(item.frame);
    // Three lines, 32 high and 8 apart, start at 4, 44 and 84. The fourth item returns to the
    // first line, after the 10 wide one: 4 + 10 + 8 = 22. The fifth follows on the second line at
    // 4 + 20 + 8 = 32.
    EXPECT_EQ(frames, (std::vector<CGRect>{
                          {4, 4, 10, 32}, {4, 44, 20, 32}, {4, 84, 30, 32}, {22, 4, 40, 32}, {32, 44, 50, 32}}));
    // The second line reaches furthest, to 32 + 50 = 82, and a margin of 4 makes it 86.
    EXPECT_EQ(layout->collectionViewContentSize(), CGSize(86, 120));
}

} // namespace
