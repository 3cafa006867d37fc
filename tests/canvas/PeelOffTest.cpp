/*
 * Peels a sticker off a cell in a scrolling list, carries it over the window and lets it lie down.
 * The fixture gives the cell a PeelOffInteraction whose delegate, the Listener, counts the moves
 * and keeps the last drop for the tests to read. Touches are sent to the window, so scrolling and
 * peeling compete for them. The drawing of the peel is checked apart from this, by measuring the
 * pictures that peeled() returns.
 */
#include "Vantile/canvas/PeelOffInteraction.h"
#include "Vantile/canvas/StickerView.h"
#include "Vantile/canvas/peeled.h"
#include "Vantile/catalogue/model/StickerModel.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIScrollView.h"
#include "tests/canvas/CanvasScreen.h"
#include "tests/support/Sheet.h"

#include <cmath>
#include <numbers>

using namespace Qt::StringLiterals;

namespace {

struct Listener : Object, PeelOffInteractionDelegate {
    int moves = 0;
    Ref<StickerModel> dropped;
    CGRect place;
    double angle = 0;

    void peelOffInteractionDidMove(const CGRect&) override { ++moves; }
    void peelOffInteractionDidEnd(const Ref<Object>& sticker, const CGRect& frame, double degrees) override {
        dropped = as<StickerModel>(sticker);
        place = frame;
        angle = degrees;
    }
};

class PeelOffTest : public testing::Test {
protected:
    // In the window the middle of the cell lies at (100, 500 + 40 + 40) = (100, 580), where the
    // touches begin. The picture fits the cell's height of 80 and so starts out at (60, 540, 80,
    // 80).
    PeelOffTest() {
        list->setContentSize({390, 1000});
        screen.window().addSubview(list);
        list->addSubview(cell);
        const auto image = make<UIImage>(make<CGImage>(CanvasScreen::ring()));
        // The closure holds its own references to image and model instead of the fixture's this.
        const auto interaction =
            make<PeelOffInteraction>([image, model = model] { return PeelOffInteraction::Sticker{model, image}; });
        interaction->delegate = listener;
        cell->addInteraction(interaction);
    }

    ScreenDriver screen;
    const Ref<UIScrollView> list = make<UIScrollView>(CGRect(0, 500, 390, 344));
    const Ref<UIView> cell = make<UIView>(CGRect(40, 40, 120, 80));
    const Ref<Listener> listener = make<Listener>();
    const Ref<StickerModel> model = make<StickerModel>(u"cat"_s);
};

} // namespace

TEST(PeeledTest, theUpperEdgeComesFirst) {
    const QImage sticker = CanvasScreen::ring();
    std::vector<Named> pictures;
    for (const double progress : {0.0, 0.25, 0.5, 0.75, 1.0})
        pictures.push_back({QString::number(progress), peeled(sticker, progress, 0.1)});
    sheet("canvas-peeled", 5, pictures);

    // Measures the middle column from the first to the last pixel that is at least half opaque, so
    // the hole of the ring between them does not matter.
    const auto box = [&](std::size_t index) {
        const QImage& picture = pictures[index].picture;
        int top = picture.height(), bottom = 0;
        for (int y = 0; y < picture.height(); ++y) {
            if (picture.pixelColor(picture.width() / 2, y).alpha() < 128) continue;
            top = std::min(top, y);
            bottom = y;
        }
        return std::pair(top, bottom);
    };
    const auto flat = box(0), half = box(2), up = box(4);
    EXPECT_NEAR(flat.second - flat.first, 156, 1) << "as it is";
    EXPECT_LT(half.first, flat.first - 4);
    EXPECT_NEAR(half.second, flat.second, 1) << "the lower edge still lies on the ground";
    // At full progress the picture is larger by 1 / (1 - 0.1), with the 0.1 passed to peeled():
    // 156 / 0.9 = 173.3.
    EXPECT_NEAR(up.second - up.first, 156 / 0.9, 2);
}

TEST_F(PeelOffTest, aStickerFollowsTheFingerAndLiesDown) {
    screen.drag({100, 580}, {0, -60});
    EXPECT_EQ(list->contentOffset().y, 60) << "without a hold the list scrolls";
    // Scrolled by 60, the cell would end at 560 and the next touch at 580 would miss it.
    list->setContentOffset({});

    screen.touchDown({100, 580});
    screen.wait(0.3);
    EXPECT_EQ(cell->alpha(), 0);
    for (int step = 1; step <= 10; ++step) {
        screen.wait(0.05);
        screen.moveTo({100, 580.0 - 30 * step});
    }
    screen.save("canvas-peel-off");
    EXPECT_EQ(list->contentOffset().y, 0);
    EXPECT_EQ(listener->moves, 10);
    screen.touchUp();
    screen.wait(0.7);
    // The sticker lies down first; the drop is reported between 0.7 and 0.9 seconds after the
    // finger lifts.
    EXPECT_FALSE(listener->dropped);
    screen.wait(0.2);
    EXPECT_EQ(listener->dropped, model);
    EXPECT_EQ(listener->place, CGRect(60, 240, 80, 80));
    EXPECT_EQ(cell->alpha(), 1);
    // The list is left, and the view that carried the sticker is gone.
    EXPECT_EQ(screen.window().subviews().size(), 1);
}

TEST_F(PeelOffTest, inAWideWindowTheMouseNeedNotWait) {
    screen.resize({1366, 768});
    screen.drag({100, 580}, {300, -300});
    EXPECT_EQ(list->contentOffset().y, 0);
    screen.wait(1);
    EXPECT_EQ(listener->dropped, model);
    EXPECT_EQ(listener->place, CGRect(360, 240, 80, 80));
    screen.drag({100, 580}, {0, -3});
    screen.wait(1);
    EXPECT_EQ(cell->alpha(), 1) << "a click that trembles";
}

TEST_F(PeelOffTest, twoMoreFingersSizeAndTurnIt) {
    using Phase = UITouch::Phase;
    const auto touch = [&](std::vector<TouchStep> steps) {
        screen.window().sendTouches(steps, screen.clock().mediaTime());
        screen.wait(0.02);
    };
    // Two fingers opposite each other, at the given reach from (200, 250), where the first finger
    // holds the sticker.
    const auto hand = [](Phase phase, double reach, double degrees) {
        const double angle = degrees * std::numbers::pi / 180;
        const CGPoint middle{200, 250}, out{reach * std::cos(angle), reach * std::sin(angle)};
        return std::vector<TouchStep>{{2, phase, middle - out}, {3, phase, middle + out}};
    };
    touch({{1, Phase::began, {100, 580}}});
    screen.wait(0.3);
    touch({{1, Phase::moved, {200, 250}}});
    touch(hand(Phase::began, 50, 0));
    // The reach grows from 50 to 100, so 80 points become 160. The turn that follows ends at 92
    // degrees, close enough to 90 to be caught.
    for (int step = 1; step <= 10; ++step)
        touch(hand(Phase::moved, 50 + 5 * step, 0));
    for (int degrees = 2; degrees <= 92; degrees += 2)
        touch(hand(Phase::moved, 100, degrees));
    screen.save("canvas-peel-off-turned");
    touch(hand(Phase::ended, 100, 92));
    touch({{1, Phase::ended, {200, 250}}});
    screen.wait(1);
    ASSERT_EQ(listener->dropped, model);
    EXPECT_NEAR(listener->place.width(), 160, 16);
    EXPECT_EQ(listener->angle, 90) << "held there by the magnet";
}
