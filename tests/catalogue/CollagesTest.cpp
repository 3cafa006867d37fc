// The layouts that the program ships, and what becomes of damaged ones.

#include "Vantile/catalogue/model/CollagesDataManager.h"
#include "platform/foundation/Bundle.h"
#include "platform/foundation/FileManager.h"
#include "platform/graphics/CGPath.h"
#include "platform/graphics/SvgPath.h"
#include "tests/support/TemporaryHome.h"

#include <QTemporaryDir>
#include <QUrl>

#include <gtest/gtest.h>

#include <algorithm>
#include <set>

using namespace Qt::StringLiterals;

namespace {

TEST(Collages, EveryPointOfACanvasBelongsToOneCell) {
    const TemporaryHome home;
    const auto manager = make<CollagesDataManager>();
    manager->loadLocalCollages();
    ASSERT_EQ(manager->state, CollagesDataManager::State::loaded);
    std::set<qint64> ids;
    for (const CollageCategory& category : manager->categories.get()) {
        std::size_t cells = 0;
        for (const CollageItem& collage : category.collages) {
            EXPECT_TRUE(ids.insert(collage.id).second) << collage.id;
            EXPECT_GE(collage.placeholders.size(), cells) << "the last one has the most";
            cells = collage.placeholders.size();
            std::vector<CGPath> outlines;
            for (const CollageOutline& cell : collage.placeholders)
                outlines.push_back(pathFromSvg(cell.svgPath.toUtf8()).value_or(CGPath()));
            // Off the lines on which cells meet.
            for (double y = 0.0137; y < 1; y += 0.0617) {
                for (double x = 0.0173; x < 1; x += 0.0631) {
                    const auto owners = std::count_if(outlines.begin(), outlines.end(),
                                                      [&](const CGPath& cell) { return cell.contains({x, y}); });
                    ASSERT_EQ(owners, 1) << collage.id << " at " << x << ", " << y;
                }
            }
        }
    }
    EXPECT_GE(ids.size(), 40u);
    EXPECT_EQ(manager->maxPlaceholderCount(), 9);
}

TEST(Collages, ADamagedFileIsNotUsedAtAll) {
    const TemporaryHome home;
    const QTemporaryDir resources;
    Bundle::useAsMain(resources.path());
    const auto manager = make<CollagesDataManager>();
    const auto load = [&](const QByteArray& layouts) {
        FileManager::write(R"({"categories":[{"id":1,"width":1,"height":1,"title_ru":"","title_en":"","collages":[)" +
                               layouts + "]}]}",
                           QUrl::fromLocalFile(resources.filePath(u"collages_local_json.json"_s)));
        manager->loadLocalCollages();
        return manager->state.get();
    };
    using State = CollagesDataManager::State;
    manager->loadLocalCollages();
    EXPECT_EQ(manager->state, State::failed) << "there is no file";
    EXPECT_EQ(load(""), State::loaded);
    EXPECT_EQ(manager->maxPlaceholderCount(), 2);
    EXPECT_EQ(load(R"({"id":1,"placeholders":[],"dividers":[]},{"id":2,"placeholders":[]})"), State::failed);
    EXPECT_TRUE(manager->categories->empty());
    Bundle::useAsMain({});
}

TEST(Collages, HowPhotosFitIsKept) {
    const TemporaryHome home;
    using Ratio = CollagesDataManager::AspectRatio;
    EXPECT_EQ(make<CollagesDataManager>()->aspectRatioOnAdd, Ratio::aspectFill);
    make<CollagesDataManager>()->aspectRatioOnAdd = Ratio::aspectFit;
    EXPECT_EQ(make<CollagesDataManager>()->aspectRatioOnAdd, Ratio::aspectFit);
}

} // namespace
