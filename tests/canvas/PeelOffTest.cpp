#include "Vantile/canvas/PeelOffInteraction.h"
#include "Vantile/canvas/StickerView.h"
#include "Vantile/canvas/peeled.h"
#include "Vantile/catalogue/model/StickerModel.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIScrollView.h"
#include "tests/canvas/CanvasScreen.h"
#include "tests/support/Sheet.h"

namespace {

struct Listener : Object, PeelOffInteractionDelegate {
    int moves = 0;
    Ref<StickerModel> dropped;
    CGRect place;

    void peelOffInteractionDidMove(const CGRect&) override { ++moves; }
    void peelOffInteractionDidEnd(const Ref<StickerModel>& sticker, const CGRect& frame, double) override {
        dropped = sticker;
        place = frame;
    }
};

} // namespace

TEST(PeelOffTest, theUpperEdgeComesFirst) {
    const QImage sticker = CanvasScreen::ring();
    std::vector<Named> pictures;
    for (const double progress : {0.0, 0.25, 0.5, 0.75, 1.0})
        pictures.push_back({QString::number(progress), peeled(sticker, progress, 0.1)});
    sheet("canvas-peeled", 5, pictures);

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
    EXPECT_NEAR(up.second - up.first, 156 / 0.9, 2);
}

TEST(PeelOffTest, aStickerFollowsTheFingerAndLiesDown) {
    ScreenDriver screen;
    const auto list = make<UIScrollView>(CGRect(0, 500, 390, 344));
    list->setContentSize({390, 1000});
    screen.window().addSubview(list);
    const auto cell = make<UIView>(CGRect(40, 40, 120, 80));
    list->addSubview(cell);
    const auto listener = make<Listener>();
    const auto model = make<StickerModel>(QStringLiteral("cat"));
    const auto image = make<UIImage>(make<CGImage>(CanvasScreen::ring()));
    const auto interaction = make<PeelOffInteraction>([=] { return PeelOffInteraction::Sticker{model, image}; });
    interaction->delegate = listener;
    cell->addInteraction(interaction);

    screen.drag({100, 580}, {0, -60});
    EXPECT_EQ(list->contentOffset().y, 60) << "without a hold the list scrolls";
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
    EXPECT_FALSE(listener->dropped);
    screen.wait(0.2);
    EXPECT_EQ(listener->dropped, model);
    EXPECT_EQ(listener->place, CGRect(60, 240, 80, 80));
    EXPECT_EQ(cell->alpha(), 1);
    EXPECT_EQ(screen.window().subviews().size(), 1);
}
