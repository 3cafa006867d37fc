/*
 * Takes pictures of elements and checks their pixels against known colours, or against the export
 * of the same element. Many tests keep one view and change the settings of its element between two
 * pictures, so the view has to follow its model by itself. What is made in the background has to
 * be waited for before a picture counts. The last tests put a view in a window, where animations
 * take real time.
 */
#include "Vantile/rendering/PreviewRenderView.h"

#include "Vantile/items/CompositionFilterInfo.h"
#include "Vantile/items/Drawing.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/Sticker.h"
#include "platform/graphics/ImageData.h"
#include "platform/ui/UIViewController.h"
#include "tests/rendering/Elements.h"
#include "tests/support/ScreenDriver.h"
#include "tests/support/Sheet.h"

#include <algorithm>
#include <cmath>

namespace {

QImage plain(const QColor& color, int width = 40, int height = 40) {
    QImage image(width, height, QImage::Format_RGB32);
    image.fill(color);
    return image;
}

// Elements lie in the middle of the canvas, so this pixel is theirs if they are seen and belongs
// to the stripes if not.
QColor middle(const QImage& page) {
    return page.pixelColor(page.width() / 2, page.height() / 2);
}

// Mixing rounds, so two steps of 255 are allowed in each of the three colours.
bool isNear(const QColor& one, const QColor& other) {
    return std::abs(one.red() - other.red()) <= 2 && std::abs(one.green() - other.green()) <= 2 &&
           std::abs(one.blue() - other.blue()) <= 2;
}

} // namespace

// The second base gives each test its own project folder, and photo() and sticker() without a
// prefix.
class RenderView : public testing::Test, protected Elements {};

TEST_F(RenderView, MixesWithWhatLiesBelow) {
    // The ground is measured at the same pixel of an empty canvas, as the stripes decide what lies
    // there.
    const QColor color(200, 100, 50), ground = middle(onCanvas(std::vector<Ref<PreviewRenderView>>()));
    const auto element = photo(plain(color));
    const auto view = make<PreviewRenderView>(element);
    // The view stays and its filter is replaced. That none comes last also shows that an earlier
    // filter leaves nothing behind.
    const auto seenWith = [&](CompositionFilterInfo::CompositionType type) {
        element->additionalInfo->compositionFilter = make<CompositionFilterInfo>(type);
        return middle(onCanvas(std::vector{view}));
    };
    const auto expected = [&](auto mix) {
        return QColor(mix(color.red(), ground.red()), mix(color.green(), ground.green()),
                      mix(color.blue(), ground.blue()));
    };
    using enum CompositionFilterInfo::CompositionType;
    // A red of 200 over a ground of 51 becomes 200 * 51 / 255 = 40.
    EXPECT_TRUE(isNear(seenWith(multiplyBlendMode), expected([](int a, int b) { return a * b / 255; })));
    EXPECT_TRUE(isNear(seenWith(differenceBlendMode), expected([](int a, int b) { return std::abs(a - b); })));
    EXPECT_TRUE(isNear(seenWith(none), color));
}

TEST_F(RenderView, ANewTintTakesThePlaceOfTheOldOne) {
    const auto element = sticker(plain(Qt::white));
    const auto item = as<Sticker>(element->item.get());
    item->tintColor = Gradient(UIColor(1, 0, 0));
    const auto view = make<PreviewRenderView>(element);
    EXPECT_EQ(middle(onCanvas(std::vector{view})), QColor(Qt::red));
    item->tintColor = Gradient(UIColor(0, 0, 1));
    EXPECT_EQ(middle(onCanvas(std::vector{view})), QColor(Qt::blue));
    // The new item was given no tint, so its own green has to show and not the blue that was laid
    // over the old one.
    element->item = stickerItem(pngData(make<CGImage>(plain(Qt::green))));
    element->regenerateImage(element->item, false);
    EXPECT_EQ(middle(onCanvas(std::vector{view})), QColor(Qt::green));
}

TEST_F(RenderView, TheLastOfSeveralQuickOutlinesStays) {
    const auto element = photo(landscape(1000, 700));
    const auto settings = element->additionalInfo.get();
    const auto view = make<PreviewRenderView>(element);
    // The test reads the contents of this layer directly, as it wants to know when they change and
    // not how the whole canvas looks.
    const Ref<CALayer> outline = view->animationLayer->sublayers().front();
    settings->outlineSize = 1;
    settings->outlineEnabled = true;
    // Nothing waits between the colours. Work for red and green may still be under way when blue
    // is asked for, and must not replace it when it ends later.
    for (const auto& color : {UIColor(1, 0, 0), UIColor(0, 1, 0), UIColor(0, 0, 1)})
        settings->outlineColor = Gradient(color);
    const auto isBlue = [&] {
        // There are no contents until the first outline is ready. The pixel is half way along a
        // photo 1000 pixels wide, close to its top edge, where the outline runs.
        return outline->contents() && outline->contents()->pixels().pixelColor(500, 3) == QColor(Qt::blue);
    };
    EXPECT_TRUE(runUntil(isBlue));

    // One that is finished too late does not come back.
    settings->outlineColor = Gradient(UIColor(1, 0, 0));
    settings->outlineEnabled = false;
    settings->outlineEnabled = true;
    settings->outlineColor = Gradient(UIColor(0, 0, 1));
    EXPECT_TRUE(runUntil(isBlue));
    // The new size asks for another picture just before the outline is switched off. Waiting for
    // the outline of a second element, which is asked for later, gives that work time to end. Its
    // picture must then not appear.
    settings->outlineSize = 0.5;
    settings->outlineEnabled = false;
    const auto next = make<PreviewRenderView>(photo(landscape(1000, 700)));
    next->model->additionalInfo->outlineEnabled = true;
    finishPictures(next);
    EXPECT_FALSE(outline->contents());
}

TEST_F(RenderView, IsSeenFromItsStartToItsEnd) {
    const auto element = photo(plain(Qt::black));
    const auto settings = element->additionalInfo.get();
    // A third has no exact double. Times that are rounded on their way must still count as the
    // first and the last moment.
    settings->startTime = CMTime(1, 3);
    settings->endTime = CMTime(7, 3);
    const auto isSeen = [&](CMTime time) {
        const bool onTheCanvas = middle(onCanvas(element, 1, time.seconds())) == QColor(Qt::black);
        // Canvas and export are asked at the same time and have to agree, whatever the answer is.
        EXPECT_EQ(middle(exported(element, 1, time.seconds())) == QColor(Qt::black), onTheCanvas) << time.seconds();
        return onTheCanvas;
    };
    // Until timeInitialized is set, start and end do not matter: 0 lies before 1/3 and the element
    // is seen.
    EXPECT_TRUE(isSeen(CMTime(0, 3)));
    settings->timeInitialized = true;
    // In steps of 1/900 the start is 300 and the end is 2100. So 299 and 2101 are one step
    // outside, 2099 is one step inside, and both ends themselves belong to the element.
    const struct {
        CMTime time;
        bool isSeen;
    } cases[] = {{{0, 3}, false},     {{299, 900}, false}, {{1, 3}, true},      {{1, 1}, true},
                 {{2099, 900}, true}, {{7, 3}, true},      {{2101, 900}, false}};
    for (const auto& [time, expected] : cases)
        EXPECT_EQ(isSeen(time), expected) << time.seconds();
    settings->isHidden = true;
    // One second lies between 1/3 and 7/3, so it is isHidden that takes the element away here.
    EXPECT_NE(middle(onCanvas(element, 1, 1)), QColor(Qt::black));
}

TEST_F(RenderView, MovesTheSameWayInExports) {
    const struct {
        const char* name;
        AnimationEffect in, loop, out;
    } cases[] = {
        {"fade", AnimationEffect::fadeIn, AnimationEffect::none, AnimationEffect::fadeOut},
        {"slide and spin", AnimationEffect::slideLeftIn, AnimationEffect::spin, AnimationEffect::slideUpOut},
        {"scale and beat", AnimationEffect::scale00Up, AnimationEffect::beat, AnimationEffect::scaleCenterDown},
        {"turn and bounce", AnimationEffect::rotateVerticalIn, AnimationEffect::bounce, AnimationEffect::rotateZOut},
    };
    std::vector<Named> pictures;
    for (const auto& [name, in, loop, out] : cases) {
        const auto element = photo(landscape());
        const auto settings = element->additionalInfo.get();
        settings->timeInitialized = true;
        settings->startTime = CMTime(1, 1);
        settings->endTime = CMTime(4, 1);
        settings->animationIn = in;
        settings->animationLoop = loop;
        settings->animationOut = out;
        // The element is there from 1 to 4, so it leaves between 3 and 4. The times 3.2, 3.6 and
        // 3.95 fall into that second, and 1.0 is the very first moment of its coming.
        settings->animationOutDuration = 1;
        for (const double time : {1.0, 1.2, 1.45, 2.1, 2.6, 3.2, 3.6, 3.95}) {
            const QImage seen = onCanvas(element, 1, time);
            EXPECT_LT(difference(seen, exported(element, 1, time)), 0.003) << name << " at " << time;
            pictures.push_back({QString::fromLatin1(name) + u' ' + QString::number(time), seen});
        }
    }
    sheet("element-animations", 8, pictures);
}

TEST_F(RenderView, WhatTurnsAllTheTimeGoesOnInTheSecondPartOfASplitOne) {
    const auto element = photo(landscape());
    const auto settings = element->additionalInfo.get();
    settings->timeInitialized = true;
    settings->endTime = CMTime(4, 1);
    settings->animationLoop = AnimationEffect::spin;
    // The reference: the element has turned for 1.6 seconds, which is one round and 0.6 of the
    // next.
    const QImage whole = onCanvas(element, 1, 1.6);
    // The second part begins at 1.5. At 1.6 it has played for 0.1 seconds, which would be a tenth
    // of a round and not 0.6.
    settings->startTime = CMTime(15, 10);
    EXPECT_GT(difference(onCanvas(element, 1, 1.6), whole), 0.01) << "it begins anew";
    // What the first part has played is added: 0.1 + 1.5 = 1.6, the same angle as before the
    // split.
    settings->playedBefore = 1.5;
    EXPECT_LT(difference(onCanvas(element, 1, 1.6), whole), 0.003);
    EXPECT_LT(difference(exported(element, 1, 1.6), whole), 0.003);
    // Here 2.1 - 1.5 + 1.5 gives 2.1 seconds of turning, so the round under way is complete at 3.
    EXPECT_NEAR(settings->restingTime(2.1), 3, 0.01) << "a round takes a second";
}

TEST_F(RenderView, MovingStickersNeverMissAFrame) {
    // The red of a frame tells its number: frame 20 has a red of 80. The 60 frames of the longest
    // sticker end at 4 * 59 = 236, which still fits into a colour.
    const auto frames = [](int count) {
        std::vector<QImage> result;
        for (int i = 0; i < count; ++i)
            result.push_back(plain(QColor(4 * i, 255 - 4 * i, 100)));
        return result;
    };
    std::vector<Ref<PreviewRenderView>> views;
    // Ten other stickers, with 20 to 47 frames and speeds from 1 to 3.7, run on the same canvas,
    // so that no two of them change frames in step.
    for (int other = 0; other < 10; ++other) {
        views.push_back(make<PreviewRenderView>(movingSticker(frames(20 + 3 * other), 0.1)));
        as<Sticker>(views.back()->item())->animationSpeed = 1 + 0.3 * other;
    }
    const auto element = movingSticker(frames(60));
    element->additionalInfo->startTime = CMTime(1, 1);
    // Added last, so that it lies over the small ones and the pixel in the middle is its own.
    views.push_back(make<PreviewRenderView>(element));
    for (const auto& view : views)
        finishPictures(view);
    const auto frameAt = [&](double time) {
        const int onTheCanvas = middle(onCanvas(views, 1, time)).red();
        EXPECT_EQ(middle(exported(element, 1, time)).red(), onTheCanvas) << time;
        // The 2 makes the division round to the nearest frame: a red of 79 or 81 still gives 20.
        return (onTheCanvas + 2) / 4;
    };
    // The sticker starts at 1 and a frame takes 0.1 seconds. The extra 0.05 aims at the middle of
    // a frame, away from the moment of change.
    for (int i = 0; i < 60; ++i)
        EXPECT_EQ(frameAt(1.05 + i * 0.1), i);
    // After 60 frames, which take 6 seconds, 7.05 is 0.05 seconds into the second round.
    EXPECT_EQ(frameAt(7.05), 0) << "it begins anew";
    as<Sticker>(element->item.get())->animationSpeed = 2;
    // At double speed 1.025 seconds count as 2.05, which is frame 20.
    EXPECT_EQ(frameAt(2.025), 20);
    element->additionalInfo->playedBefore = 1.5;
    // The time played before is sped up as well: (0.025 + 1.5) * 2 = 3.05, which is frame 30.
    EXPECT_EQ(frameAt(1.025), 30) << "the second part of a split one goes on";
}

TEST_F(RenderView, IsHitWhereItShows) {
    // The line falls by 60 over a length of 100. In a view 100 wide, {50, 30} is about its middle,
    // while {60, 20} lies inside the box but well above the line.
    PKDrawing line({{.points = {{.location = {10, 10}, .width = 6}, {.location = {110, 70}, .width = 6}}}});
    const auto drawn = make<EditorPreviewModel>(make<Drawing>(line), make<ItemAdditionalInfo>(), CATransform3D(),
                                                CGRect(0.1, 0.1, 0.5, 0.3));
    const struct {
        const char* name;
        Ref<EditorPreviewModel> element;
        CGPoint point;
        bool isHit;
    } cases[] = {
        {"on the line", drawn, {50, 30}, true},
        {"beside the line, in the middle of the element", drawn, {60, 20}, false},
        {"ray of a star", sticker(star()), {50, 8}, true},
        {"beside the ray", sticker(star()), {8, 8}, false},
        {"outside", sticker(star()), {50, -1}, false},
        {"the middle of a ring that is clear there", sticker(plain(Qt::white).copy(-40, -40, 41, 41)), {50, 50}, true},
    };
    for (const auto& [name, element, point, isHit] : cases) {
        const auto view = make<PreviewRenderView>(element);
        // The width is 100 for all, and the height follows from the shape of the content, so the
        // points in the cases can be read as hundredths of the width.
        view->setBounds({0, 0, 100, 100 / view->contentAspectRatio()});
        // No window lays the view out here, so it has to be done before the point is asked for.
        view->layoutIfNeeded();
        EXPECT_EQ(view->pointInside(point), isHit) << name;
    }
}

TEST_F(RenderView, TheFrameOfASelectedElementIsAsThickAtAnyZoom) {
    const auto element = photo(landscape());
    const auto view = make<PreviewRenderView>(element);
    view->setShowOutline(true);
    std::vector<Named> pictures;
    for (const double zoom : {0.5, 1.0, 2.0}) {
        element->transform = CATransform3D::scale(zoom, zoom, 1);
        const QImage page = onCanvas(std::vector{view}, 2);
        pictures.push_back({QString::number(zoom), page});
        // The line begins at the left edge of the element.
        const int y = page.height() / 2, left = int(page.width() / 2 - 100 * zoom);
        // At two pixels to a point the element is 200 * zoom pixels wide, so its left edge is at
        // 150, 100 and 0. The sixth pixel from there lies on the line and the tenth beyond it at
        // each zoom. A line that grew with the element would not keep to that.
        EXPECT_NE(page.pixelColor(left + 6, y), page.pixelColor(left + 10, y)) << zoom;
    }
    sheet("selected-element", 3, pictures);
}

TEST_F(RenderView, TheFrameOfASelectedElementIsNotBlended) {
    const auto element = sticker(star());
    const auto view = make<PreviewRenderView>(element);
    const auto left = [&](CompositionFilterInfo::CompositionType type) {
        element->additionalInfo->compositionFilter = make<CompositionFilterInfo>(type);
        const QImage page = onCanvas(std::vector{view}, 2);
        // The left edge is 100 pixels from the middle, so this is 3 pixels inside it, where the
        // frame is drawn.
        return page.pixelColor(page.width() / 2 - 100 + 3, page.height() / 2);
    };
    using enum CompositionFilterInfo::CompositionType;
    // Taken before the frame is shown, to prove that the line can be told from what is there
    // without it.
    const QColor ground = left(none);
    view->setShowOutline(true);
    const QColor line = left(none);
    EXPECT_NE(line, ground);
    // Multiplying or subtracting would mix the line with the ground. That its colour stays the
    // same shows that the filter does not reach the frame.
    for (const auto type : {multiplyBlendMode, differenceBlendMode})
        EXPECT_EQ(left(type), line);
}

class RenderViewOnScreen : public testing::Test {
protected:
    RenderViewOnScreen() {
        const auto controller = make<UIViewController>();
        controller->view()->setBackgroundColor(UIColor::black());
        screen.window().setRootViewController(controller);
        controller->view()->addSubview(view);
        // Red behind a green picture: wherever the picture does not cover its view, red can be
        // seen.
        view->setBackgroundColor(UIColor(1, 0, 0));
        view->setFrame({20, 100, 120, 120});
        screen.wait(0.1);
    }

    ScreenDriver screen;
    // Has to stand before the view, as members are made in this order and the view takes its photo
    // from here.
    Elements elements;
    const Ref<PreviewRenderView> view = make<PreviewRenderView>(elements.photo(plain(Qt::green)));
};

TEST_F(RenderViewOnScreen, ThePictureGrowsTogetherWithItsView) {
    UIView::animate(1, [this] { view->setFrame({60, 160, 280, 280}); });
    std::vector<Named> pictures;
    // Ten waits of 0.11 seconds make 1.1, so the last picture is taken after the animation of one
    // second has ended.
    for (int step = 0; step < 10; ++step) {
        screen.wait(0.11);
        const QImage picture = screen.picture(1);
        pictures.push_back({QString::number(step), picture.copy(0, 80, 390, 380)});
        int red = 0, green = 0;
        for (int y = 0; y < picture.height(); ++y) {
            for (int x = 0; x < picture.width(); ++x) {
                const QColor color = picture.pixelColor(x, y);
                red += color.red() > 100 && color.green() < 100;
                green += color.green() > 100;
            }
        }
        // The presentation layer has the size at this moment of the animation, while the layer
        // itself already has the final one.
        const double side = view->layer()->presentation()->bounds.width();
        EXPECT_EQ(red, 0) << "a part of the view is not covered at step " << step;
        // The green pixels make up a square, so the root of their number is its side: 78400 of
        // them give 280. Four pixels are left for soft edges.
        EXPECT_NEAR(std::sqrt(green), side, 4) << "at step " << step;
    }
    sheet("growing-element", 5, pictures);
}

TEST_F(RenderViewOnScreen, ALightRunsOverIt) {
    view->setBackgroundColor(UIColor::clear());
    const auto row = [this] {
        const QImage picture = screen.picture(1);
        std::vector<int> result;
        // Twelve points from 25 to 135, all inside the view, which reaches from 20 to 140. The row
        // at 160 is half way down.
        for (int x = 25; x < 140; x += 10)
            result.push_back(picture.pixelColor(x, 160).green());
        return result;
    };
    const auto still = row();
    EXPECT_EQ(std::ranges::count(still, 255), int(still.size()));
    view->startShimmer();
    screen.wait(0.7);
    const auto early = row();
    screen.wait(0.2);
    const auto late = row();
    EXPECT_LT(std::ranges::min(early), 230);
    // Compares the places of the lowest green, counted from the left: in 0.2 seconds it has to
    // move to the right.
    EXPECT_GT(std::ranges::min_element(late) - late.begin(), std::ranges::min_element(early) - early.begin());
}
