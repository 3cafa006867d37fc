/*
 * Checks which pictures a strip of video clips shows and where they lie. The fixture puts a strip
 * into a window; the tests give it segments, wait until the numbers painted on the film's pictures
 * can be read from the cells, and then compare edges. Pictures arrive later than the cells, so a
 * test waits for them before it measures.
 */
#include "Vantile/video/AssetVideoScrollView.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "platform/media/AVAsset.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UIViewController.h"
#include "tests/media/Clips.h"
#include "tests/support/ScreenDriver.h"

#include <filesystem>

namespace {

class Filmstrip : public testing::Test {
protected:
    Filmstrip() {
        const auto controller = make<UIViewController>();
        controller->view()->addSubview(strip);
        screen.window().setRootViewController(controller);
    }
    // The cache is reached without an object and so outlives the fixture. Clearing it keeps one
    // test's pictures out of the next.
    ~Filmstrip() override { ThumbnailStore::clearCache(); }

    static AssetVideoScrollView::Clip clip(const Ref<AVAsset>& film, double start, double duration, double shown) {
        return {film, {CMTime::fromSeconds(start, 1000), CMTime::fromSeconds(duration, 1000)}, shown};
    }

    struct Cell {
        double left, right;
        // Which picture of the film it shows.
        int number;
    };
    // Edges are in the strip's coordinates: the image view's frame counts from its cell, so the
    // cell's left side is added. A cell without a picture yet gets -1. Sorting by the left edge
    // lets tests pick cells by index.
    std::vector<Cell> cells() {
        std::vector<Cell> all;
        for (const auto& cell : strip->visibleCells()) {
            const auto view = as<UIImageView>(cell->contentView()->subviews().front());
            const double left = cell->frame().minX();
            all.push_back({left + view->frame().minX(), left + view->frame().maxX(),
                           view->image() ? numberOn(view->image()->cgImage()->pixels()) : -1});
        }
        std::ranges::sort(all, {}, &Cell::left);
        return all;
    }
    // Of about these times: what is near and can be had at once is good enough.
    void waitForPictures(const std::vector<int>& numbers) {
        constexpr int near = 24;
        const auto isNear = [](const Cell& cell, int number) {
            // The first condition matters: -1 is only 1 away from picture 0, so an empty cell
            // would pass for it. With 37 expected, 14 to 60 are accepted.
            return cell.number >= 0 && std::abs(cell.number - number) < near;
        };
        // The ranges are equal only if their lengths are too, so the number of cells is checked as
        // well.
        EXPECT_TRUE(screen.until([&] { return std::ranges::equal(cells(), numbers, isNear); }));
    }

    const Clips clips;
    ScreenDriver screen;
    const Ref<AssetVideoScrollView> strip = make<AssetVideoScrollView>(CGRect(0, 100, 390, 45));
};

} // namespace

// Pictures of 320 × 180 are 80 wide in a strip that is 45 high.
TEST_F(Filmstrip, ClipsHaveTheirPartsOfTheWidth) {
    const auto film = make<AVURLAsset>(clips.film("film.mov", 120));
    // The clips are shown for 2 and 1 seconds, so they share the 300 points as 200 and 100. The
    // cut lies at 200, with 3 points of gap on either side: 197 and 203.
    strip->setSegments({clip(film, 0, 4, 2), clip(film, 1, 2, 1)}, 300);
    waitForPictures({0, 37, 75, 30, 60});
    screen.save("filmstrip");
    const std::vector<Cell> all = cells();
    EXPECT_EQ(all[2].left, 160);
    EXPECT_EQ(all[2].right, 197) << "the end of the first clip, and half a gap";
    EXPECT_EQ(all[3].left, 203);
    EXPECT_EQ(all[4].right, 300);

    // Also when pictures are still to come.
    strip->setSegments({clip(film, 0, 3, 2)}, 300);
    strip->setSegments({}, 300);
    screen.wait(0.1);
    EXPECT_TRUE(cells().empty());
}

TEST_F(Filmstrip, AnotherFileInTheSamePlaceShowsItsOwnPictures) {
    const QUrl url = clips.film("movie.mov", 60);
    strip->setSegments({clip(make<AVURLAsset>(url), 1.5, 0.5, 2)}, 80);
    waitForPictures({45});
    // At 160 × 180 a picture is 40 wide in this strip, so 80 points now hold two, where the first
    // film filled them with one.
    const QUrl other = clips.film("other.mov", 30, 30, {160, 180});
    // The new film takes over the old one's path. Pictures remembered by path alone would still
    // show 45, which is too far from both 0 and 7.
    std::filesystem::rename(other.toLocalFile().toStdString(), url.toLocalFile().toStdString());
    strip->setSegments({clip(make<AVURLAsset>(url), 0, 0.5, 2)}, 80);
    waitForPictures({0, 7});
}
