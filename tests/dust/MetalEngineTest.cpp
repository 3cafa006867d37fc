/*
 * Tests the packing of rectangles, the choice of surfaces and the frame cycle of the engine. Patch
 * and Subject ask for an update through setNeedsUpdate, and advancing the clock makes the engine
 * call them; they describe their steps on the context, which runs those whose inputs are there.
 * Pictures still held by somebody must keep their pixels, even at the price of a frame that is
 * left out.
 */
#include "MetalEngine/MetalEngine.h"

#include "MetalEngine/PooledResource.h"
#include "platform/graphics/CGImage.h"
#include "tests/support/TestClock.h"

#include <gtest/gtest.h>

namespace {

// Paints itself in one colour, in two steps.
class Patch final : public MetalEngineSubjectLayer, public MetalEngineSubject {
public:
    RenderLayerSpec format{100, 100, 0};
    Pixel color = 0xFF0000FF;
    int updates = 0, completions = 0;

    void update(MetalEngineSubjectContext& context) override {
        ++updates;
        // The colour is copied into the step, and its result reaches the painting step through
        // mixed, so the second step depends on the first.
        const auto mixed = context.compute([color = color](MTLCommandBuffer&) { return color; });
        context.renderToLayer(
            format, this,
            [](const MTLCanvas& canvas, const QRect&, Pixel color) {
                // The last row belongs to the area, as bottom of a QRect is top + height - 1.
                for (int y = canvas.area.top(); y <= canvas.area.bottom(); ++y)
                    std::fill_n(canvas.texture.at(canvas.area.left(), y), canvas.area.width(), color);
            },
            mixed);
        context.addCustomCompletion([this] { ++completions; });
    }
};

Pixel shown(const CALayer& layer) {
    // Looks at the last pixel of the top row, which would be wrong if the picture were cut too
    // wide. Without contents the answer is 0.
    return layer.contents() ? layer.contents()->pixels().pixel(layer.contents()->width() - 1, 0) : 0;
}

} // namespace

TEST(ShelfPack, FindsRoomAndGivesItBack) {
    EXPECT_TRUE(ShelfPackContext(0, -3).add(64, 64));
    ShelfPackContext pack(100, 100);
    // 60 and 40 fill a row of 100 by 40, and the third takes the 100 by 60 that remain. There is
    // no room left for even 10 by 10.
    const auto first = pack.add(60, 40), second = pack.add(40, 40), third = pack.add(100, 60);
    EXPECT_TRUE(first && second && third);
    EXPECT_FALSE(pack.add(10, 10));
    pack.remove(first.itemId);
    // Removing the same number twice must not free the place twice; the overlap check below would
    // show it.
    pack.remove(first.itemId);
    // Both have to fit into the 60 by 40 that the first one gave back.
    const auto again = pack.add(30, 40), beside = pack.add(30, 20);
    EXPECT_EQ(again.itemId, third.itemId + 2) << "A failed attempt uses up a number";
    EXPECT_TRUE(beside);
    // No two lie over each other.
    const std::vector items{second, third, again, beside};
    for (const auto& a : items)
        for (const auto& b : items)
            if (a.itemId != b.itemId)
                EXPECT_FALSE(QRect(a.x, a.y, a.width, a.height).intersects({b.x, b.y, b.width, b.height}));
    for (const auto& each : items)
        pack.remove(each.itemId);
    EXPECT_TRUE(pack.isEmpty());
    EXPECT_TRUE(pack.add(100, 100)) << "All of the room is one piece again";
}

TEST(MetalEngine, SmallLayersShareASurfaceLargeOnesHaveTheirOwn) {
    const auto size = [](int width, int height, int inset = 0) {
        const auto surface = MetalEngineSurface::fitting({width, height, inset});
        return QSize(surface->texture->width, surface->texture->height);
    };
    EXPECT_EQ(size(100, 100), QSize(2048, 2048));
    EXPECT_EQ(size(1023, 10), QSize(2048, 2048));
    // The border counts on both sides: 1021 + 2 * 2 = 1025 is too large to share. Twice that is
    // 2050, and the next multiple of 64 is 2112.
    EXPECT_EQ(size(1021, 10, 2), QSize(2112, 512));
    EXPECT_EQ(size(1024, 10), QSize(2048, 512));
    EXPECT_EQ(size(600, 1100), QSize(1216, 1152));
    // A size that can't be had gives null.
    EXPECT_FALSE(MetalEngineSurface::withSize(1 << 20, 1 << 20));
}

TEST(MetalEngine, PaintsInTheNextTurnAndNeverWhereSomebodyStillLooks) {
    TestClock clock;
    const auto patch = make<Patch>();
    const auto clone = make<CALayer>();
    patch->cloneLayers.push_back(clone);
    // Three requests before the clock moves make one update.
    for (int i = 0; i < 3; ++i)
        MetalEngine::shared().setNeedsUpdate(patch);
    EXPECT_EQ(patch->updates, 0);
    clock.advance(0);
    EXPECT_EQ(patch->updates, 1);
    EXPECT_EQ(patch->completions, 1);
    EXPECT_EQ(shown(*patch), 0xFF0000FF);
    EXPECT_EQ(clone->contents(), patch->contents());

    const auto frame = [&](Pixel color) {
        patch->color = color;
        MetalEngine::shared().setNeedsUpdate(patch);
        clock.advance(0);
        return shown(*patch);
    };
    // Holding on to the first picture keeps its place occupied. The next frame takes the other
    // place, and the one after that finds none, so the layer goes on showing green.
    Ref<CGImage> kept = patch->contents();
    EXPECT_EQ(frame(0xFF00FF00), 0xFF00FF00);
    EXPECT_EQ(frame(0xFFFF0000), 0xFF00FF00) << "Both places are in use: this frame is left out";
    EXPECT_EQ(kept->pixels().pixel(5, 5), 0xFF0000FF);
    clone->setContents(nullptr);
    kept = nullptr;
    EXPECT_EQ(frame(0xFFFF0000), 0xFFFF0000);
    // 1200 + 2 * 4 is too wide for the shared surface, so the layer has to change surfaces between
    // two frames.
    patch->format = {1200, 300, 4};
    EXPECT_EQ(frame(0x80808080), 0x80808080);
    EXPECT_EQ(patch->contents()->width(), 1200) << "Without the border";
}

TEST(MetalEngine, LeavesOutWhatItsStepsDoNotYetHave) {
    TestClock clock;
    struct Subject final : Object, MetalEngineSubject {
        void update(MetalEngineSubjectContext& context) override {
            // Nobody ever fills this placeholder. The step that waits for it doesn't run, nor does
            // the one that waits for that step, so only the third step counts.
            const auto missing = make<MetalEnginePlaceholder<int>>();
            const auto next = context.compute([this](MTLCommandBuffer&, int) { return ++steps; }, missing);
            context.compute([this](MTLCommandBuffer&, int) { return ++steps; }, next);
            context.compute([this](MTLCommandBuffer&) { return ++steps; });
            // The pool hands out three in a frame and null for the fourth.
            for (int i = 0; i < 4; ++i)
                taken += pool->get(context) != nullptr;
        }
        const Ref<PooledResource<MTLBuffer>> pool =
            make<PooledResource<MTLBuffer>>([] { return MTLBuffer::withLength(16); });
        int steps = 0, taken = 0;
    };
    const auto subject = make<Subject>();
    MetalEngine::shared().setNeedsUpdate(subject);
    clock.advance(0);
    EXPECT_EQ(subject->steps, 1);
    EXPECT_EQ(subject->taken, 3);
    MetalEngine::shared().setNeedsUpdate(subject);
    clock.advance(0);
    EXPECT_EQ(subject->taken, 6) << "They are free again after the frame";
}
