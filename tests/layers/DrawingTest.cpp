/*
 * Draws small layer trees and compares the pixels with values worked out by hand, with other
 * drawings of the same tree, or with the picture that was put in. A test builds its layers, draws
 * them directly or through a snapshot, and reads the resulting QImage. busyPage is the scene
 * shared by the tests of repeated, threaded, partial and incremental drawing. The raster cache,
 * the row reader and the display are also driven directly. Some tests hand their pictures to keep
 * or sheet as well.
 */
#include "platform/graphics/CGContext.h"
#include "platform/graphics/ShrunkRows.h"
#include "platform/graphics/UIImage.h"
#include "platform/layers/CABackdropLayer.h"
#include "platform/layers/CAGradientLayer.h"
#include "platform/layers/CAShapeLayer.h"
#include "platform/layers/LayerDisplay.h"
#include "platform/layers/RasterCache.h"
#include "tests/layers/Pictures.h"

#include <QColor>
#include <QFile>

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <numbers>
#include <thread>

using namespace Qt::StringLiterals;

namespace {

constexpr double pi = std::numbers::pi;

Ref<CABackdropLayer> glass(const CGRect& frame, double blur) {
    const auto layer = make<CABackdropLayer>();
    layer->setFrame(frame);
    layer->setFilters({CAFilter::gaussianBlur(blur)});
    return layer;
}

// In megabytes.
double peakMemory() {
    // Linux reports the largest resident size so far in this file, in kilobytes. Where it can't be
    // opened the answer is 0.
    QFile status(u"/proc/self/status"_s);
    if (!status.open(QIODevice::ReadOnly)) return 0;
    // The text after the key runs to the end of the file; simplified drops the leading blanks, so
    // the first piece is the number. "VmHWM:   20480 kB" gives 20.
    const QByteArray text = status.readAll(), key = "VmHWM:";
    return text.mid(text.indexOf(key) + key.size()).simplified().split(' ')[0].toDouble() / 1024;
}

double resetPeakMemory() {
    QFile references(u"/proc/self/clear_refs"_s);
    if (references.open(QIODevice::WriteOnly)) references.write("5");
    return peakMemory();
}

// Everything at once: pictures turned and shrunk, shadows, masks, glass, gradients, and an animation.
Ref<CALayer> busyPage() {
    // The order of the sublayers is part of the contract: 0 is the gradient, 1 to 4 are the
    // photos, 5 is the folder with the glass, and the turning star comes last. The display test
    // reaches for them by index.
    const auto page = picture({0, 0, 200, 200}, stripes(200, 200, 10));
    const auto gradient = make<CAGradientLayer>();
    gradient->setFrame({0, 120, 200, 80});
    gradient->setColors({UIColor(1, 0, 0), UIColor(0, 0, 1, 0.2)});
    page->addSublayer(gradient);
    for (int i = 0; i < 4; ++i) {
        const auto element = picture({10.0 + 40 * i, 20.5, 70, 70}, photo());
        element->setTransform(CATransform3D::rotation(0.2 * i, 0.2 * i, 0.1, 1));
        element->setShadowOpacity(0.7);
        element->setShadowRadius(2.0 + i);
        page->addSublayer(element);
    }
    const auto folder = box({20, 60, 160, 120});
    folder->setOpacity(0.7);
    page->addSublayer(folder);
    const auto holder = box({0, 0, 120, 120});
    // The glass sits two levels deep, in a masked holder inside a faded folder, so drawing it
    // needs what lies behind both of them on the page.
    holder->addSublayer(glass({0, 0, 120, 120}, 6));
    holder->setMask(picture({0, 0, 120, 120}, star()));
    folder->addSublayer(holder);
    const auto moving = picture({100, 100, 60, 60}, star());
    CABasicAnimation turn(u"transform.rotation.z"_s);
    // A plain 0 would mean "now" to Core Animation; this constant stands for the zero of the
    // timeline, so the angle depends on the drawn time alone: a quarter turn at 1, half a turn at
    // 2.
    turn.beginTime = AVCoreAnimationBeginTimeAtZero;
    turn.duration = 4;
    turn.toValue = 2 * pi;
    moving->add(turn, u"turn"_s);
    page->addSublayer(moving);
    return page;
}

// Draws a snapshot, whereas the helper of the same name takes a layer. The size is cut down to
// whole pixels, so region times scale should come out whole. Mind the order: time comes before
// scale here, and after it in the helper.
QImage drawn(const LayerTree& tree, double time, double scale, const CGRect& region) {
    QImage image(int(region.width() * scale), int(region.height() * scale), QImage::Format_ARGB32_Premultiplied);
    draw(tree, time, image, scale, region);
    return image;
}

TEST(Drawing, GivesTheSameBytesInAnyOrderOfTimesAndThreads) {
    const LayerTree tree = snapshot(*busyPage());
    const CGRect all(0, 0, 200, 200);
    // Times 3 and 1 catch the star at different angles, so the two images must differ. Otherwise
    // the comparisons below could not tell a mixed-up time from a right one.
    const QImage first = drawn(tree, 3, 2, all), second = drawn(tree, 1, 2, all);
    keep("busy", first);
    EXPECT_NE(first, second);
    // By the third time everything that is still comes out of the cache.
    for (int i = 0; i < 3; ++i)
        EXPECT_EQ(drawn(tree, 3, 2, all), first);
    std::vector<std::thread> threads;
    for (int i = 0; i < 4; ++i) {
        // Odd threads begin with time 3 and even ones with time 1, so both times are being drawn
        // at once from the same snapshot and whatever the drawing keeps between calls is shared.
        threads.emplace_back([&, i] {
            for (const double time : {i % 2 ? 3.0 : 1.0, i % 2 ? 1.0 : 3.0})
                EXPECT_EQ(drawn(tree, time, 2, all), time == 3 ? first : second);
        });
    }
    for (auto& thread : threads)
        thread.join();
}

TEST(Drawing, TheCacheStaysWithinItsLimitAndForgetsTheLeastUsed) {
    // Equal numbers give equal digests, so a picture can be asked for again by its number.
    const auto digest = [](int number) {
        Digest result;
        result.add(number);
        return result;
    };
    // The area doesn't start at the origin, so that a lookup has to compare places and not just
    // sizes.
    const QRect area(5, 5, 100, 100);
    const std::size_t size = 100 * 100 * 4;
    // Room for ten pictures of 40,000 bytes each.
    RasterCache cache(10 * size);
    for (int i = 0; i < 30; ++i) {
        cache.keep(digest(i), Bitmap(area));
        // Asking for number 0 in each round keeps it the most recently used but one, so it must
        // outlive all the others. The smaller area asked for lies within the kept one, which is
        // enough for a hit.
        EXPECT_TRUE(cache.find(digest(0), QRect(20, 20, 10, 10)));
        EXPECT_LE(cache.byteCount(), 10 * size);
    }
    EXPECT_TRUE(cache.find(digest(29), area));
    // After 30 rounds there is room for number 0 and the nine newest, 21 to 29, so 15 has long
    // gone.
    EXPECT_FALSE(cache.find(digest(15), area));
    // This area begins at 0, outside the kept one that begins at 5, so a partial overlap counts as
    // a miss.
    EXPECT_FALSE(cache.find(digest(29), QRect(0, 0, 50, 50)));
    // 200 x 200 x 4 is 160,000 bytes, two fifths of the limit. It would fit if others made way,
    // but is not taken in.
    cache.keep(digest(30), Bitmap(QRect(0, 0, 200, 200)));
    EXPECT_FALSE(cache.find(digest(30), area)) << "one thing must not push out all others";

    // Age is counted in pictures begun, not in time. Number 0 is used in each of them and stays;
    // the rest go although the limit doesn't call for it.
    for (int picture = 0; picture < 2000; ++picture) {
        cache.beginPicture();
        EXPECT_TRUE(cache.find(digest(0), area));
    }
    EXPECT_EQ(cache.byteCount(), size) << "what nobody has seen for long goes";
}

TEST(Drawing, APartIsThatPartOfTheWhole) {
    const LayerTree tree = snapshot(*busyPage());
    const QImage whole = drawn(tree, 2, 2, {0, 0, 200, 200});
    // The parts are in pixels at scale 2 and turn into halves of a point, which a double holds
    // exactly, so no size is cut short. An odd width, a strip at the edge and a single pixel must
    // all match byte for byte, even where blur or shadow reaches in from outside the part.
    for (const QRect& part : {QRect(60, 100, 131, 90), QRect(0, 0, 40, 400), QRect(333, 301, 1, 1)}) {
        const CGRect region(part.x() / 2.0, part.y() / 2.0, part.width() / 2.0, part.height() / 2.0);
        EXPECT_EQ(drawn(tree, 2, 2, region), whole.copy(part));
    }
}

TEST(Drawing, NothingShowsBeyondItsPart) {
    const auto page = make<CALayer>(), card = make<CALayer>();
    page->setFrame({0, 0, 100, 100});
    // At scale 2 the left edge falls at 80.5, in the middle of a pixel. The shown part must take
    // in that whole pixel as well as the soft shadow.
    card->setFrame({40.25, 30, 30, 20});
    card->setBackgroundColor(UIColor(0.8, 0.2, 0.1));
    card->setShadowOpacity(1);
    card->setShadowRadius(3);
    page->addSublayer(card);
    const LayerTree tree = snapshot(*page);
    // The region reaches 25 points beyond the page on each side, so the part can't simply be cut
    // off at the edge of the picture.
    const CGRect region{-25, -25, 150, 150}, part = shownPart(tree, 0, 2, region);
    EXPECT_LT(part.width() * part.height(), region.width() * region.height() / 4);

    // From points on the page to pixels in the image, whose corner is at -25: a part that starts
    // at x = 35 starts at pixel 2 * (35 + 25) = 120.
    const QRect place(int(2 * (part.minX() + 25)), int(2 * (part.minY() + 25)), int(2 * part.width()),
                      int(2 * part.height()));
    QImage whole = drawn(tree, 0, 2, region);
    EXPECT_EQ(drawn(tree, 0, 2, part), whole.copy(place));
    // Wipes the shown part out of the whole. If any pixel is left over, the part was too small.
    for (int y = place.top(); y <= place.bottom(); ++y)
        std::fill_n(reinterpret_cast<QRgb*>(whole.scanLine(y)) + place.left(), place.width(), 0);
    QImage empty(whole.size(), whole.format());
    empty.fill(0);
    EXPECT_EQ(whole, empty);
}

TEST(Drawing, ADisplayPaintsOnlyWhatChangedAndShowsTheSame) {
    const auto page = busyPage();
    LayerDisplay display;
    // A display that has shown nothing yet reports the whole page, 200 points at scale 2. An
    // unchanged tree right after it must report nothing.
    EXPECT_EQ(display.update(snapshot(*page), 1, 2), QRect(0, 0, 400, 400));
    EXPECT_EQ(display.image(), ::drawn(*page, 2, 1));
    EXPECT_TRUE(display.update(snapshot(*page), 1, 2).isEmpty());

    // A reference to the live list, so back() means the star at first and the green box once that
    // has been added.
    const auto& elements = page->sublayers();
    // Each change starts from what the ones before it left behind, and the order matters: the
    // positions used further down belong to the box added by the fifth.
    const std::function<void()> changes[] = {
        [&] { elements[1]->setPosition({60, 55}); },      // behind the glass
        [&] { elements.back()->setPosition({170, 30}); }, // beside it
        [&] { elements[1]->setZPosition(3); },            // now over everything
        [&] { elements[2]->setHidden(true); },
        [&] { page->addSublayer(box({170, 150, 20, 20}, UIColor(0, 1, 0))); },
        [&] { page->setContents(nullptr); },
    };
    for (const auto& change : changes) {
        change();
        const QRect changed = display.update(snapshot(*page), 1, 2);
        EXPECT_FALSE(changed.isEmpty());
        // The display paints over its old image, the helper draws from nothing. Comparing them
        // finds both areas that were wrongly left alone and old pixels that were not cleared.
        EXPECT_EQ(display.image(), ::drawn(*page, 2, 1));
    }
    // The box covered x from 170 to 190 and now covers 171 to 191. Old and new place together are
    // 21 by 20 points, which makes 42 by 40 pixels from (340, 300).
    elements.back()->setPosition({181, 160});
    EXPECT_EQ(display.update(snapshot(*page), 1, 2), QRect(340, 300, 42, 40));
    // Brings the box over the glass, which covers 20 to 140 across and 60 to 180 down. The step of
    // one point that follows is then made on top of it, and must not cause the blurred area to be
    // painted again.
    elements.back()->setPosition({80, 120});
    display.update(snapshot(*page), 1, 2);
    elements.back()->setPosition({81, 120});
    EXPECT_EQ(display.update(snapshot(*page), 1, 2), QRect(140, 220, 42, 40))
        << "glass sees nothing of what lies on it";
    EXPECT_EQ(display.image(), ::drawn(*page, 2, 1));
}

TEST(Drawing, WhatMovesWithinAGroupIsSeenToMove) {
    const auto page = box({0, 0, 100, 100}, UIColor::white());
    const auto folder = box({0, 0, 100, 100}, UIColor(0, 0, 1));
    folder->setOpacity(0.5);
    page->addSublayer(folder);
    const auto mark = box({}, UIColor(1, 0, 0));
    folder->addSublayer(mark);
    LayerDisplay display;
    // The folder's own values stay the same, so a kept picture of it may be used again only if its
    // content counts too. The last frame differs from the one before in height alone.
    for (const CGRect& frame : {CGRect(10, 10, 20, 20), CGRect(40, 40, 20, 20), CGRect(40, 40, 20, 5)}) {
        mark->setFrame(frame);
        display.update(snapshot(*page), 0, 1);
        // By the third time the group comes out of the cache.
        for (const QImage& image : {display.image(), ::drawn(*page), ::drawn(*page), ::drawn(*page)}) {
            // Red at half strength over white gives a red channel of 255, the folder's blue gives
            // about 128, so 200 tells the two apart. The half added below takes the middle of the
            // pixel. (42, 50) lies in the second frame but not in the third.
            for (const QPoint place : {QPoint(12, 12), QPoint(42, 42), QPoint(42, 50)})
                EXPECT_EQ(qRed(image.pixel(place)) > 200, frame.contains({place.x() + 0.5, place.y() + 0.5}));
        }
    }
}

TEST(Drawing, AClipCutsWhatWasKeptBefore) {
    const auto page = box({0, 0, 100, 100}, UIColor::white());
    const auto soft = box({30, 30, 40, 40}, UIColor(1, 0, 0));
    soft->setFilters({CAFilter::gaussianBlur(4)});
    page->addSublayer(soft);
    // The three unclipped drawings come first so that the blurred picture has been kept when the
    // clip is switched on. The pixel at y = 28 lies two points above the box: the blur tints it,
    // the clip must leave it white.
    for (const bool isClipped : {false, true}) {
        soft->setMasksToBounds(isClipped);
        for (int i = 0; i < 3; ++i)
            EXPECT_EQ(drawn(*page).pixel(50, 28) == qRgb(255, 255, 255), isClipped);
    }
}

TEST(Drawing, PicturesOnWholePixelsAreCopiesAndSmallOnesAverages) {
    const auto page = box({0, 0, 100, 100});
    // 50 points at scale 2 are 100 pixels, as many as the photo has, and the corner falls on the
    // whole pixel (20, 40). No resampling may touch it then.
    const auto element = picture({10, 20, 50, 50}, photo(100, 100));
    page->addSublayer(element);
    EXPECT_EQ(::drawn(*page, 2).copy(20, 40, 100, 100).convertToFormat(QImage::Format_RGB32),
              photo(100, 100)->pixels());

    // Lines of one pixel each come out grey, wherever they fall.
    element->setContents(stripes(800, 800, 1));
    for (const double x : {10.0, 10.3, 10.5}) {
        // 800 pixels go into 50, so each pixel on screen covers 16 lines, half of them dark and
        // half light. A shift by a fraction must not change this mean.
        element->setFrame({x, 20, 50, 50});
        const QImage small = ::drawn(*page);
        // Leaves out the columns at both ends, which the picture covers in part when x is not
        // whole.
        for (int column = 12; column < 58; ++column)
            EXPECT_NEAR(qRed(small.pixel(column, 40)), 128, 2);
    }
}

TEST(Drawing, SmallPicturesStaySharpHoweverTheyLie) {
    // Soft waves of six pixels each, on a ground that is half clear.
    QImage waves(400, 400, QImage::Format_ARGB32_Premultiplied);
    for (int y = 0; y < 400; ++y) {
        for (int x = 0; x < 400; ++x) {
            // The values are written as premultiplied ones, so light must not exceed the alpha of
            // 128. It stays between 14 and 114.
            const int light = int(std::lround(64 + 50 * std::sin(x * pi / 3)));
            waves.setPixel(x, y, qRgba(light, light, 128, 128));
        }
    }
    const auto page = box({0, 0, 240, 240});
    const auto element = picture({20, 20, 200, 200}, make<CGImage>(waves));
    page->addSublayer(element);
    // The 400 pixels shrink to 0.75 or 0.525 of their size, so a wave is 4.5 or about 3.2 pixels
    // long. That is close to the finest pattern pixels can show, where a careless average would
    // flatten it.
    for (const double size : {300.0, 210.0}) {
        for (const double angle : {0.0, 0.1}) {
            // A frame is worked out through the transform, so the turn has to be taken off before
            // the frame is set. Otherwise the second angle would leave the layer with other bounds
            // than intended.
            element->setTransform({});
            element->setFrame({120.3 - size / 2, 120.3 - size / 2, size, size});
            element->setTransform(CATransform3D::rotation(angle, 0, 0, 1));
            const QImage small = ::drawn(*page);
            int darkest = 255, lightest = 0;
            for (int x = 90; x < 150; ++x) {
                const QRgb pixel = small.pixel(x, 120);
                // The ground is equally clear everywhere, so any other alpha would mean that
                // weights do not add up to one.
                ASSERT_EQ(qAlpha(pixel), 128);
                const int light = qRed(reinterpret_cast<const QRgb*>(small.constScanLine(120))[x]);
                darkest = std::min(darkest, light);
                lightest = std::max(lightest, light);
            }
            // The full swing is 100, from 14 to 114. Between 74 and 106 must be left of it: less
            // would be blurred, more would be sharpened beyond the original.
            EXPECT_NEAR(lightest - darkest, 90, 16) << size << ", " << angle;
        }
    }
}

// Whole rows are made of several pixels at a time where a picture is only moved.
TEST(Drawing, RowsHoldTheSamePixelsAsEachOfTheirParts) {
    constexpr int width = 60, height = 9;
    QImage noise(width, height, QImage::Format_ARGB32_Premultiplied);
    // A fixed start makes the noise the same in each run. The product wraps around, which is well
    // defined for unsigned numbers.
    std::uint32_t state = 1;
    for (int i = 0; i < width * height; ++i) {
        state = state * 1664525 + 1013904223;
        // Opaque, fully clear and half-clear pixels take turns, so a group of neighbours that is
        // handled together holds all three kinds.
        const int alpha = i % 3 == 0 ? 255 : i % 3 == 1 ? 0 : int(state >> 24);
        noise.setPixel(i % width, i / width, qPremultiply(qRgba(state >> 8 & 255, state >> 16 & 255, 255, alpha)));
    }
    for (const auto format : {QImage::Format_ARGB32_Premultiplied, QImage::Format_RGB32}) {
        // Changes how the bytes are read, not the bytes. The second round therefore sees the same
        // noise, with its alpha no longer counting.
        noise.reinterpretAsFormat(format);
        for (const double step : {1.0, 0.9, 1.5}) {
            // Halves, odd fractions and starts well off either end, so that the groups of pixels
            // begin at different places in the picture.
            for (const double shift : {0.5, 0.83, -7.3, 21.1}) {
                const ShrunkRows rows(noise, {shift, step, 2, width - 4}, {shift / 9, step, 0, height - 1});
                std::array<Pixel, 80> row{};
                for (int y = 0; y < height; ++y) {
                    // Reads 80 pixels from -5 to 74, past both ends of the 60 wide picture; hence
                    // the 5 added to the index. A pixel read alone can't be part of a group, so it
                    // serves as the measure.
                    rows.read(y, -5, 75, row.data());
                    for (int x = -5; x < 75; ++x) {
                        Pixel alone = 0;
                        rows.read(y, x, x + 1, &alone);
                        ASSERT_EQ(row[std::size_t(x + 5)], alone) << format << ' ' << step << ' ' << shift << ' ' << x;
                    }
                }
            }
        }
    }
}

TEST(Drawing, EdgesOfTurnedPicturesHaveNoRims) {
    const auto page = box({0, 0, 100, 100}, UIColor::white());
    // Nested frames of one size, as elements have: a clip, a coloured ground, a picture.
    const auto clip = box({20, 20, 60, 60}, UIColor::black());
    // The clip, its black ground and the white picture share one turned edge. If each were
    // smoothed by itself, a pixel covered by half would go from white to 0.5 under the black and
    // back to 0.75 only under the white, leaving a grey rim of about 191.
    clip->setMasksToBounds(true);
    clip->setTransform(CATransform3D::rotation(0.3, 0, 0, 1));
    QImage white(60, 60, QImage::Format_RGB32);
    white.fill(Qt::white);
    clip->addSublayer(picture({0, 0, 60, 60}, make<CGImage>(white)));
    page->addSublayer(clip);
    const QImage result = keep("rims", ::drawn(*page));
    int darkest = 255;
    for (int y = 0; y < 100; ++y) {
        for (int x = 0; x < 100; ++x)
            darkest = std::min(darkest, qGray(result.pixel(x, y)));
    }
    // White on white must stay white. One step is allowed for rounding.
    EXPECT_GE(darkest, 254);
}

TEST(Drawing, NeighboursLeaveNoSeamAndMoveSmoothly) {
    const auto page = box({0, 0, 100, 30}, UIColor(0, 1, 0));
    const UIColor colors[] = {UIColor(1, 0, 0), UIColor(0, 0, 1), UIColor(1, 0, 0)};
    for (int i = 0; i < 3; ++i)
        page->addSublayer(box({100.0 * i / 3, 0, 100.0 / 3, 15.5}, colors[i]));
    page->addSublayer(box({0, 15.5, 100, 14.5}, UIColor(1, 0, 0)));
    for (const double scale : {1.0, 0.7222, 1.37, 2.05}) {
        const QImage image = ::drawn(*page, scale);
        for (int y = 0; y < int(30 * scale); ++y) {
            // The boxes leave no gap and have no green in them, so green can only come from the
            // page below. Two neighbours that each cover half a pixel would let a quarter of it
            // through if they were blended one after the other.
            for (int x = 0; x < int(100 * scale); ++x)
                ASSERT_EQ(qGreen(image.pixel(x, y)), 0) << scale;
        }
    }
    // Still edges may be moved to whole pixels to close the seams, but an edge in motion must not
    // jump. The box is 15.5 high, so with its centre at 10.5 the upper edge is at 2.75: row 2 is
    // covered by a quarter and keeps 0.75 * 255 = 191 of the green. At 10.75 the edge is at 3 and
    // row 3 is full.
    CABasicAnimation slide(u"position.y"_s);
    slide.beginTime = AVCoreAnimationBeginTimeAtZero;
    slide.duration = 10;
    slide.fromValue = 10;
    slide.toValue = 20;
    page->sublayers()[0]->add(slide, QString());
    // The upper edge is on its way from one pixel to the next.
    EXPECT_NEAR(qGreen(::drawn(*page, 1, 0.5).pixel(10, 2)), 191, 2);
    EXPECT_NEAR(qGreen(::drawn(*page, 1, 0.75).pixel(10, 3)), 0, 2);
}

TEST(Drawing, HairlinesAreEquallyStrongWhereverTheyLie) {
    constexpr double scale = 0.81, height = 44.3;
    const auto page = box({0, 0, 20, 500});
    for (int i = 0; i < 10; ++i) {
        const auto row = box({0, height * i, 20, height}, UIColor(0, 0, 0));
        // A white line of half a point at the lower end of each black row, right where the next
        // row begins.
        row->addSublayer(box({0, height - 0.5, 20, 0.5}, UIColor(1, 1, 1)));
        page->addSublayer(row);
    }
    const QImage image = ::drawn(*page, scale);
    for (int i = 1; i < 10; ++i) {
        // The end of the row above in pixels. The search takes in two rows of pixels on either
        // side, as the line may have been moved a little.
        const int end = int(height * i * scale);
        int brightest = 0;
        for (int y = end - 2; y < end + 3; ++y)
            brightest = std::max(brightest, qGray(image.pixel(5, y)));
        // The line is 0.5 * 0.81 = 0.405 pixels thick, so its pixel should have a grey of 103. For
        // i = 6 it runs from 214.893 to 215.298: split by plain coverage, the brighter pixel would
        // get 0.298, which is only 76.
        EXPECT_NEAR(brightest, 255 * 0.5 * scale, 2) << i;
    }
}

TEST(Drawing, GlassBlursWhatLiesBehindOpenGroupsWithinItsShapeOnly) {
    const Ref<CGImage> ground = stripes(160, 160, 8);
    const auto page = picture({0, 0, 160, 160}, ground);
    const auto folder = box({0, 0, 160, 160});
    // Fading makes the folder a group, yet the glass inside it still has to see the page behind
    // the folder.
    folder->setOpacity(0.9);
    page->addSublayer(folder);
    const auto element = box({20, 20, 120, 120});
    const auto pane = glass({0, 0, 120, 120}, 12);
    const auto shape = picture({0, 0, 120, 120}, star());
    element->addSublayer(pane);
    element->setMask(shape);
    folder->addSublayer(element);

    const QImage frosted = ::drawn(*page, 2);
    // The blur evens the stripes out to about 128. The folder lets a tenth of the sharp ground
    // through, which moves the result to somewhere between 115 and 141, hence the wide tolerance.
    EXPECT_NEAR(qRed(frosted.pixel(160, 160)), 128, 20);
    EXPECT_NEAR(qRed(frosted.pixel(178, 160)), 128, 20);
    const QImage sharp = ::drawn(*picture({0, 0, 160, 160}, ground), 2);
    // The first two points lie in the box of the element but outside the star, the third outside
    // the element altogether. All must equal the ground drawn without any glass.
    for (const QPoint corner : {QPoint(50, 50), QPoint(270, 270), QPoint(20, 160)})
        EXPECT_EQ(frosted.pixel(corner), sharp.pixel(corner));

    // A touch finds the shape, not its box.
    EXPECT_EQ(alpha(snapshot(*element), 0, {60, 60}), 1);
    EXPECT_EQ(alpha(snapshot(*element), 0, {5, 5}), 0);

    // Glass off: the shape that was its mask is the picture again.
    folder->addSublayer(shape);
    EXPECT_EQ(element->mask(), nullptr);
    pane->setFilters({});
    const QImage photoAgain = ::drawn(*page, 2);
    // (120, 120) at scale 2 is the middle of the star, which now starts at the folder's corner and
    // no longer at the element's.
    EXPECT_GT(qRed(photoAgain.pixel(120, 120)), 220);
    EXPECT_LT(qBlue(photoAgain.pixel(120, 120)), 30);
    sheet("glass", 2, {frosted, photoAgain});
}

TEST(Drawing, GlassOnAPageSeesNothingBeyondItsEdge) {
    const auto window = box({0, 0, 100, 40}, UIColor::black());
    const auto page = box({20, 0, 60, 40});
    // Makes the page a group of its own. It doesn't clip, so its content may hang over the right
    // edge, which is at 80 in the window.
    page->setCompositingFilter(u"sourceOverCompositing"_s);
    page->addSublayer(box({0, 0, 60, 40}, UIColor::white()));
    page->addSublayer(box({60, 0, 20, 40}, UIColor::black()));
    page->addSublayer(glass({40, 0, 40, 40}, 8));
    window->addSublayer(page);
    const QImage seen = ::drawn(*window);
    // The last column of the page is white and stays fully white, although black lies right next
    // to it, well within reach of the blur. Blur may not pull in what is outside the page.
    EXPECT_EQ(qRed(seen.pixel(79, 20)), 255);
    EXPECT_LT(qRed(seen.pixel(80, 20)), 200) << "what hangs over it";
}

TEST(Drawing, GlassColoursWhatIsBehindIt) {
    // One row for each of red, green, blue and alpha. The fifth column is added in parts of 1: red
    // becomes 0.7 * 200 + 0.45 * 255 = 255 when rounded, green 185 and blue 150.
    const CAFilter::ColorMatrix light{
        {{0.7, 0, 0, 0, 0.45}, {0, 0.7, 0, 0, 0.45}, {0, 0, 0.7, 0, 0.45}, {0, 0, 0, 1, 0}}};
    // The ground is (200, 100, 50). Inverting gives 255 minus each; monochrome gives its weighted
    // grey, 0.2126 * 200 + 0.7152 * 100 + 0.0722 * 50 = 118; saturating pushes each channel 1.7
    // times as far from that grey, and red ends at 255. Half-clear glass over the same even colour
    // changes nothing.
    const std::pair<CAFilter, QColor> cases[] = {
        {CAFilter::colorInvert(), QColor(55, 155, 205)},      {CAFilter::colorMonochrome(1), QColor(118, 118, 118)},
        {CAFilter::colorSaturate(1.7), QColor(255, 87, 2)},   {CAFilter::colorMatrix(light), QColor(255, 185, 150)},
        {CAFilter::colorHueRotate(pi), QColor(35, 135, 185)}, {CAFilter::colorOpacity(0.5), QColor(200, 100, 50)},
    };
    for (const auto& [filter, expected] : cases) {
        const auto page = box({0, 0, 20, 20}, UIColor(200 / 255.0, 100 / 255.0, 50 / 255.0));
        const auto pane = glass({0, 0, 20, 20}, 4);
        pane->setFilters({CAFilter::gaussianBlur(4), filter});
        page->addSublayer(pane);
        // Blurring an even colour gives the same colour, so what differs comes from the second
        // filter. The pixel is near the corner on purpose: the blur must not fade out towards the
        // edge either.
        const QColor seen = ::drawn(*page).pixel(1, 1);
        EXPECT_NEAR(seen.red(), expected.red(), 2);
        EXPECT_NEAR(seen.green(), expected.green(), 2);
        EXPECT_NEAR(seen.blue(), expected.blue(), 2);
    }
}

TEST(Drawing, LinesGrowAndOnlyTheChosenCornersAreRound) {
    const auto page = box({0, 0, 100, 100}, UIColor::white());
    const auto ring = make<CAShapeLayer>();
    ring->setFrame({0, 0, 100, 100});
    CGPath circle;
    // Starts at the top and goes round once, so a share of the stroke equals a share of the
    // circle.
    circle.addArc({50, 50}, 40, -pi / 2, 1.5 * pi, true);
    ring->setPath(circle);
    ring->setFillColor(UIColor::clear());
    ring->setStrokeColor(UIColor::black());
    ring->setStroke({.lineWidth = 10});
    ring->setStrokeEnd(0.4);
    page->addSublayer(ring);
    const QImage arc = ::drawn(*page);
    // Looks at the middle of the line at the given share of the circle. 0.25 gives the angle 0,
    // the point (90, 50) on the right. The stroke ends at 0.4, so 0.38 is black and 0.42 is not.
    const auto on = [&](double part) {
        const double angle = 2 * pi * part - pi / 2;
        return qGray(arc.pixel(int(50 + 40 * std::cos(angle)), int(50 + 40 * std::sin(angle)))) == 0;
    };
    EXPECT_TRUE(on(0.02) && on(0.2) && on(0.38));
    EXPECT_FALSE(on(0.42) || on(0.7) || on(0.98));

    const auto plate = box({0, 0, 100, 100}, UIColor::black());
    plate->setCornerRadius(30);
    // The corners left out stay square: their outermost pixels are fully covered, while a radius
    // of 30 leaves nothing in the two that were chosen.
    plate->setMaskedCorners(CornerMask::topRight | CornerMask::bottomLeft);
    const QImage corners = ::drawn(*plate);
    EXPECT_EQ(qAlpha(corners.pixel(1, 1)), 255);
    EXPECT_EQ(qAlpha(corners.pixel(98, 1)), 0);
    EXPECT_EQ(qAlpha(corners.pixel(1, 98)), 0);
    EXPECT_EQ(qAlpha(corners.pixel(98, 98)), 255);
}

// The picture in the hole decides, the path keeps everything around it.
TEST(Drawing, AnInvertedMaskKeepsItsShapeAtAnySizeAndLittleMemory) {
    // Opaque where the star is clear and the other way round. As a mask it keeps the black element
    // around the star and cuts the star itself out, so that the white page shows there.
    QImage inverse = star(300)->pixels().copy();
    for (int y = 0; y < inverse.height(); ++y) {
        for (int x = 0; x < inverse.width(); ++x)
            inverse.setPixel(x, y, qRgba(0, 0, 0, 255 - qAlpha(inverse.pixel(x, y))));
    }
    const auto page = box({0, 0, 160, 160}, UIColor::white());
    const auto element = box({20, 20, 120, 120}, UIColor::black());
    const auto mask = make<CAShapeLayer>();
    mask->setFrame({30, 30, 60, 60});
    // The outer rectangle is 120 + 2 * 10536 = 21,192 points wide. At scale 3 that would be 63,576
    // pixels, so the mask can't be painted at its full size; just the part over the element
    // matters.
    CGPath path = CGPath::rect(CGRect(0, 0, 120, 120).insetBy(-10536, -10536));
    // With the even-odd rule the inner rectangle becomes a hole. It is one point smaller on each
    // side than the layer, so path and picture overlap by that much.
    path.append(CGPath::rect({1, 1, 58, 58}));
    mask->setPath(path);
    mask->setFillRule(FillRule::evenOdd);
    mask->setContents(make<CGImage>(inverse));
    // Turned and moved off whole pixels, so the line where picture and path meet runs across the
    // grid.
    mask->setTransform(CATransform3D::translation(12, -8, 0).rotatedBy(0.4, 0, 0, 1));
    element->setMask(mask);
    page->addSublayer(element);

    const QImage small = ::drawn(*page);
    const double before = resetPeakMemory();
    const QImage large = ::drawn(*page, 3);
    EXPECT_LT(peakMemory() - before, 64) << "megabytes for 480 x 480 pixels";
    sheet("inverted-mask", 2, {small, large});
    const QImage shrunk = large.scaled(small.size(), Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    double white = 0, difference = 0;
    for (int y = 0; y < 160; ++y) {
        for (int x = 0; x < 160; ++x) {
            // Counts in whole pixels: a pixel that goes from black to white adds 1. The large
            // drawing, brought down to the same size, must show the same shape.
            difference += std::abs(qGray(small.pixel(x, y)) - qGray(shrunk.pixel(x, y))) / 255.0;
            if (QRect(20, 20, 120, 120).contains(x, y)) white += qGray(small.pixel(x, y)) / 255.0;
        }
    }
    // No seam shows where the picture meets the path around it.
    const double x = 20 + 30 + 30 + 12, y = 20 + 30 + 30 - 8;
    for (int line = 21; line < 139; ++line) {
        for (int column = 21; column < 139; ++column) {
            // The star stays within 30 points of its centre. Beyond 31 the element has to be solid
            // black, and this ring takes in the corners of the hole, where a seam would show as a
            // lighter line.
            if (std::hypot(column - x, line - y) > 31) EXPECT_EQ(qGray(small.pixel(column, line)), 0);
        }
    }
    // A star covers a bit more than a quarter of its square.
    EXPECT_NEAR(white, 60 * 60 * 0.28, 60);
    EXPECT_LT(difference, 25);
}

TEST(Drawing, ATurnInDepthFollowsThePerspectiveAndTouchesFollowTheTurn) {
    const auto page = box({0, 0, 200, 200}, UIColor::white());
    const auto element = box({50, 50, 100, 100}, UIColor::black());
    CATransform3D depth;
    // Puts the eye 500 points in front of the layer, as 1 / 0.002 = 500.
    depth.m34 = -0.002;
    const double angle = pi / 6;
    element->setTransform(depth.rotatedBy(angle, 0, 1, 0));
    // Depth order is not depth.
    element->setZPosition(5000);
    page->addSublayer(box({0, 0, 200, 200}, UIColor::white()));
    page->addSublayer(element);

    const QImage image = keep("perspective", ::drawn(*page, 4));
    // The projection worked out by hand, for offsets from the middle of the element. At x = 50 the
    // turn by 30 degrees gives w = 1.05, so the right edge is at 100 + 43.3 / 1.05 = 141.2; at x =
    // -50 w is 0.95 and the left edge is at 54.4. The depth order of 5000 does not come into it.
    const auto corner = [&](double x, double y) {
        const double w = 1 + 0.002 * x * std::sin(angle);
        return CGPoint{100 + x * std::cos(angle) / w, 100 + y / w};
    };
    for (const double x : {-50.0, 50.0}) {
        for (const double y : {-50.0, 50.0}) {
            // Two per cent of 50 is one point, about four pixels here, which is enough to stay
            // clear of the smoothed edge on both sides.
            const CGPoint edge = corner(x, y), inside = corner(x * 0.98, y * 0.98),
                          outside = corner(x * 1.02, y * 1.02);
            EXPECT_EQ(qRed(image.pixel(int(inside.x * 4), int(inside.y * 4))), 0) << edge.x;
            EXPECT_EQ(qRed(image.pixel(int(outside.x * 4), int(outside.y * 4))), 255) << edge.x;
        }
    }
    // One point inside the right edge hits, one point outside does not, so touches go through the
    // same perspective as the picture.
    EXPECT_EQ(page->hitTest(corner(49, 49)), element);
    EXPECT_NE(page->hitTest(corner(51, 49)), element);
    // (100, 100) is the lower right corner in the element's own coordinates, which is (50, 50)
    // from its middle.
    const CGPoint back = element->convertPoint({100, 100}, *page);
    EXPECT_NEAR(distance(back, corner(50, 50)), 0, 1e-9);

    // What is in it blends with the page as if it lay flat.
    element->setBackgroundColor(UIColor::clear());
    const auto letters = box({20, 20, 60, 60}, UIColor::white());
    letters->setCompositingFilter(u"multiplyBlendMode"_s);
    element->addSublayer(letters);
    const auto ground = box({0, 0, 200, 200}, UIColor(1, 0, 0, 1));
    // Goes between the white ground and the element. White multiplied with red gives red; if the
    // letters mixed within the turned element only, they would come out white.
    page->insertSublayer(ground, 1);
    EXPECT_EQ(::drawn(*page).pixel(100, 100), qRgb(255, 0, 0));

    // Seen edge-on there is nothing to see, nor to touch.
    ground->removeFromSuperlayer();
    element->setTransform(depth.rotatedBy(pi / 2, 0, 1, 0));
    EXPECT_EQ(::drawn(*page).pixel(100, 100), qRgb(255, 255, 255));
    EXPECT_NE(page->hitTest({100, 100}), element);
}

TEST(Drawing, GradientsRunHoweverTheirStopsLie) {
    struct Case {
        CAGradientLayerType type;
        CGPoint start, end;
        std::vector<double> locations;
        // Where to look, in parts of the bounds, and how much of the way from black to white is done there.
        std::vector<std::pair<CGPoint, double>> expected;
    };
    // Places and stops are in parts of the bounds. Without locations the colours are spread
    // evenly. Stops at 0 and 2 reach a quarter halfway along, 0.5 / 2. From corner to corner the
    // steps run in the unit square: (0.99, 0.01) gives (0.99 + 0.01) / 2 = 0.5, whereas measuring
    // in points on this 300 by 100 page would give 0.89. The last radial case has no width between
    // its points and takes the height for both directions: 0.49 to the side is 0.49 of the way.
    const Case cases[] = {
        {CAGradientLayerType::axial, {0, 0.5}, {1, 0.5}, {}, {{{0.25, 0.1}, 0.25}, {{0.75, 0.9}, 0.75}}},
        {CAGradientLayerType::axial, {0, 0.5}, {1, 0.5}, {0.5, 0.5}, {{{0.49, 0.5}, 0}, {{0.51, 0.5}, 1}}},
        {CAGradientLayerType::axial,
         {0, 0.5},
         {1, 0.5},
         {0.4, 0.8},
         {{{0.2, 0.5}, 0}, {{0.6, 0.5}, 0.5}, {{0.9, 0.5}, 1}}},
        {CAGradientLayerType::axial, {0, 0.5}, {1, 0.5}, {0, 2}, {{{0.5, 0.5}, 0.25}, {{0.98, 0.5}, 0.49}}},
        // From corner to corner the other two corners lie halfway, whatever the shape of the layer.
        {CAGradientLayerType::axial, {0, 0}, {1, 1}, {}, {{{0.99, 0.01}, 0.5}, {{0.01, 0.99}, 0.5}}},
        {CAGradientLayerType::radial,
         {0.5, 0.5},
         {1, 1},
         {},
         {{{0.5, 0.5}, 0}, {{0.75, 0.5}, 0.5}, {{0.5, 0.75}, 0.5}}},
        {CAGradientLayerType::radial, {0.5, 0}, {0.5, 1}, {}, {{{0.5, 0.5}, 0.5}, {{0.99, 0.01}, 0.49}}},
        // Clockwise from the top.
        {CAGradientLayerType::conic,
         {0.5, 0.5},
         {0.5, 0},
         {},
         {{{0.9, 0.5}, 0.25}, {{0.5, 0.9}, 0.5}, {{0.1, 0.5}, 0.75}}},
    };
    std::vector<QImage> pictures;
    for (const Case& each : cases) {
        const auto page = box({0, 0, 300, 100});
        // Without a size of its own it fills the page.
        const auto gradient = make<CAGradientLayer>();
        // The bounds are three times as wide as high, so a type that measured in points where it
        // should use parts of the bounds would miss its expected values.
        gradient->setType(each.type);
        gradient->setStartPoint(each.start);
        gradient->setEndPoint(each.end);
        gradient->setLocations(each.locations);
        gradient->setColors({UIColor::black(), UIColor::white()});
        page->addSublayer(gradient);
        pictures.push_back(::drawn(*page));
        for (const auto& [place, part] : each.expected) {
            const QRgb pixel = pictures.back().pixel(int(place.x * 300), int(place.y * 100));
            EXPECT_NEAR(qRed(pixel), part * 255, 4) << pictures.size() << ": " << place.x << ", " << place.y;
        }
    }
    sheet("gradients", 4, pictures);
}

TEST(Drawing, ContentsAndPatternsLieInTheirLayer) {
    const auto page = box({0, 0, 100, 100}, UIColor::white());
    const auto layer = picture({20, 20, 60, 30}, photo(100, 100));
    // The photo has 100 pixels, so at two per point its own size is 50 by 50. The layer has its
    // middle at (50, 35).
    layer->setContentsScale(2);
    page->addSublayer(layer);
    // Center keeps the 50 points and reaches above and below the layer. Aspect fits the square to
    // the height of 30, aspect fill to the width of 60, which puts it from 5 to 65 down. Nothing
    // is clipped, so all of it is found.
    const std::pair<ContentsGravity, CGRect> frames[] = {{ContentsGravity::resize, {20, 20, 60, 30}},
                                                         {ContentsGravity::center, {25, 10, 50, 50}},
                                                         {ContentsGravity::resizeAspect, {35, 20, 30, 30}},
                                                         {ContentsGravity::resizeAspectFill, {20, 5, 60, 60}}};
    for (const auto& [gravity, frame] : frames) {
        layer->setContentsGravity(gravity);
        const QImage image = ::drawn(*page);
        // Grows around each pixel that is not the white of the page, beginning with the null
        // rectangle, which adds nothing to a union. An empty one at the origin could pull the
        // result there.
        CGRect found = CGRect::null();
        for (int y = 0; y < 100; ++y) {
            for (int x = 0; x < 100; ++x) {
                if (image.pixel(x, y) != qRgb(255, 255, 255)) found = found.union_(CGRect(x, y, 1, 1));
            }
        }
        EXPECT_EQ(found, frame);
    }
    layer->setContents(nullptr);
    QImage tile(10, 10, QImage::Format_RGB32);
    tile.fill(Qt::red);
    tile.setPixel(0, 0, qRgb(0, 0, 255));
    layer->setBackgroundColor(UIColor::pattern(make<UIImage>(make<CGImage>(tile))));
    const QImage tiled = ::drawn(*page);
    // The tile repeats every ten points from the corner of the layer, so its one blue pixel
    // returns at these places with red beside it. The layer ends at 80, where the page shows
    // again.
    for (const QPoint corner : {QPoint(20, 20), QPoint(30, 20), QPoint(70, 40)}) {
        EXPECT_EQ(tiled.pixel(corner), qRgb(0, 0, 255));
        EXPECT_EQ(tiled.pixel(corner + QPoint(1, 1)), qRgb(255, 0, 0));
    }
    EXPECT_EQ(tiled.pixel(80, 20), qRgb(255, 255, 255));
}

TEST(Drawing, ShadowsGrowAndTurnWithTheirLayer) {
    std::vector<QImage> pictures;
    for (const double turn : {0.0, pi / 2}) {
        for (const double scale : {1.0, 3.0}) {
            const auto page = box({0, 0, 120, 120}, UIColor::white());
            const auto element = picture({40, 40, 40, 40}, star());
            element->setShadowOpacity(1);
            element->setShadowOffset({20, 0});
            element->setShadowRadius(3);
            element->setTransform(CATransform3D::rotation(turn, 0, 0, 1));
            page->addSublayer(element);
            pictures.push_back(::drawn(*page, scale));
            // The star's box ends at 80, so 84 can only be dark through the shadow, which is 20
            // further to the right. A quarter turn takes the offset along and brings the shadow
            // below. Both places are in points, so the result must hold at scale 3 as well.
            const CGPoint shadow = turn == 0 ? CGPoint{84, 60} : CGPoint{60, 84};
            const CGPoint opposite = turn == 0 ? CGPoint{36, 60} : CGPoint{60, 36};
            const auto gray = [&](CGPoint at) {
                return qGray(pictures.back().pixel(int(at.x * scale), int(at.y * scale)));
            };
            EXPECT_LT(gray(shadow), 60);
            EXPECT_GT(gray(opposite), 250);
        }
    }
    sheet("shadows", 2, pictures);
}

TEST(Drawing, ATreeGoesIntoAContextAsOnePicture) {
    const auto page = busyPage();
    QImage target(420, 430, QImage::Format_ARGB32_Premultiplied);
    target.fill(qRgb(255, 128, 0));
    {
        // The block ends the context before the target is read.
        CGContext context(target, 2);
        // 5 and 10 points at scale 2 shift the picture by (10, 20) pixels, the amount added to
        // each place below.
        context.translateBy(5, 10);
        context.clip(CGRect(0, 0, 200, 150));
        // Blend mode and alpha must apply once to the finished picture. Applied to each layer by
        // itself, they would let the layers show through one another.
        context.setBlendMode(CGBlendMode::multiply);
        context.setAlpha(0.5);
        render(snapshot(*page), context);
    }
    const QImage alone = ::drawn(*page, 2);
    for (const QPoint place : {QPoint(5, 5), QPoint(120, 80), QPoint(200, 290), QPoint(395, 100)}) {
        const QColor layer = alone.pixel(place), result = target.pixel(place + QPoint(10, 20));
        // Half of the old value and half of the product with it. The target's red is 255, so the
        // product is the layer's own red; its green is 128 and its blue 0, which stays 0 whatever
        // is drawn.
        EXPECT_NEAR(result.red(), (255 + layer.red()) / 2, 1);
        EXPECT_NEAR(result.green(), (128 + 128 * layer.green() / 255) / 2, 1);
        EXPECT_EQ(result.blue(), 0);
    }
    // Row 325 is (325 - 20) / 2 = 152.5 points down in the tree, just below the clip at 150.
    EXPECT_EQ(target.pixel(200, 325), qRgb(255, 128, 0));
}

TEST(Drawing, ValuesFromDamagedFilesDoNoHarm) {
    const double nan = std::nan(""), endless = std::numeric_limits<double>::infinity();
    // One damage at a time: not-a-number, infinity, and values that are huge, tiny, negative or
    // zero. There is no right picture for these, so the test asks just that drawing and touching
    // return and the rest of the page survives.
    const std::function<void(CALayer&)> damages[] = {
        [&](CALayer& layer) { layer.setBounds({0, 0, nan, 10}); },
        [&](CALayer& layer) { layer.setBounds({0, 0, 1e300, 1e300}); },
        [&](CALayer& layer) { layer.setPosition({endless, nan}); },
        [&](CALayer& layer) { layer.setTransform(CATransform3D::scale(1e-200, 1, 1)); },
        [&](CALayer& layer) { layer.setTransform(CATransform3D::scale(nan, 1, 1)); },
        [&](CALayer& layer) { layer.setTransform(CATransform3D::scale(1e9, 1e9, 1)); },
        [&](CALayer& layer) { layer.setOpacity(nan); },
        [&](CALayer& layer) { layer.setOpacity(1e9); },
        [&](CALayer& layer) { layer.setShadowRadius(1e12); },
        [&](CALayer& layer) { layer.setShadowRadius(nan); },
        [&](CALayer& layer) { layer.setShadowRadius(-5); },
        [&](CALayer& layer) { layer.setShadowOffset({1e30, 0}); },
        [&](CALayer& layer) { layer.setShadowPath(CGPath()); },
        [&](CALayer& layer) { layer.setCornerRadius(nan); },
        [&](CALayer& layer) { layer.setCornerRadius(-7); },
        [&](CALayer& layer) { layer.setBorderWidth(1e9); },
        [&](CALayer& layer) { layer.setContentsRect({0.5, 0.5, 7, -3}); },
        [&](CALayer& layer) { layer.setContentsScale(0); },
        [&](CALayer& layer) { layer.setBackgroundColor(UIColor(nan, 7, -3, 2)); },
        [&](CALayer& layer) { layer.setFilters({CAFilter::gaussianBlur(endless)}); },
        [&](CALayer& layer) { layer.setFilters({CAFilter::colorOpacity(nan)}); },
        [&](CALayer& layer) { layer.setSpeed(nan); },
        [&](CALayer& layer) {
            // All the timing values are not-a-number at once, and the fill mode makes the
            // animation count outside its span too.
            CAKeyframeAnimation film(u"contents"_s);
            film.values = {star(30), star(40)};
            film.beginTime = film.duration = film.repeatCount = nan;
            film.fillMode = CAMediaTimingFillMode::both;
            layer.add(film, QString());
            CAKeyframeAnimation move(u"position"_s);
            // A plain number among the points, and four key times for three values, out of order
            // and out of range.
            move.values = {CGPoint{1, 2}, 7, CGPoint{nan, endless}};
            move.keyTimes = {nan, -1, endless, 4};
            layer.add(move, u"move"_s);
        },
    };
    for (const auto& damage : damages) {
        const auto page = picture({0, 0, 60, 60}, stripes(60, 60, 5));
        const auto element = picture({10, 10, 30, 30}, star(30));
        // Turns on placing, clipping, border and shadow, so that a damaged radius, width or offset
        // is really used and not skipped for lack of an effect.
        element->setContentsGravity(ContentsGravity::center);
        element->setMasksToBounds(true);
        element->setCornerRadius(4);
        element->setBorderWidth(1);
        element->setShadowOpacity(0.5);
        page->addSublayer(element);
        damage(*element);
        const QImage image = ::drawn(*page);
        EXPECT_EQ(image.size(), QSize(60, 60));
        // The corner lies away from the element, on the opaque page, which must still be drawn.
        EXPECT_EQ(qAlpha(image.pixel(59, 59)), 255);
        (void)page->hitTest({20, 20});
    }
}

TEST(Drawing, ASlotTakesTheContentsThatAreHandedIn) {
    const auto page = box({0, 0, 10, 10});
    const auto film = picture({0, 0, 10, 10}, photo(10, 10));
    film->setSlot(u"film"_s);
    page->addSublayer(film);
    page->addSublayer(box({5, 0, 5, 10}, UIColor(0, 0, 1)));
    // One snapshot serves both frames: the contents handed in replace those of the slot for that
    // single call.
    const LayerTree tree = snapshot(*page);
    QImage frame(10, 10, QImage::Format_RGB32), image(10, 10, QImage::Format_ARGB32_Premultiplied);
    for (const QRgb color : {qRgb(255, 0, 0), qRgb(0, 255, 0)}) {
        frame.fill(color);
        draw(tree, 0, image, 1, page->bounds(), {{u"film"_s, make<CGImage>(frame.copy())}});
        EXPECT_EQ(image.pixel(2, 5), color);
        // The blue box lies over the slot and must stay there whatever is handed in.
        EXPECT_EQ(image.pixel(7, 5), qRgb(0, 0, 255));
    }
    // Without anything handed in, the slot shows its own contents, so the calls before left no
    // trace in the layer.
    EXPECT_EQ(::drawn(*page).pixel(2, 5), photo(10, 10)->pixels().pixel(2, 5));
}

TEST(Drawing, WhatLiesInFrontOfAFilmIsPaintedOnItAlone) {
    const QImage frame = stripes(80, 60, 7)->pixels().convertToFormat(QImage::Format_RGB32);
    const auto film = make<CALayer>();
    film->setFrame({0, 0, 80, 60});
    film->setSlot(u"film"_s);
    const auto turned = picture({5, 7, 21, 19}, photo());
    turned->setTransform(CATransform3D::rotation(0.3, 0, 0, 1));
    turned->setShadowOpacity(0.5);
    // Multiplying needs the colours of the film below, so this layer can't be painted on an empty
    // ground and laid over it later.
    const auto mixed = box({13, 11, 20, 9}, UIColor(0.9, 0.2, 0.1, 0.5));
    mixed->setCompositingFilter(u"multiplyBlendMode"_s);
    const auto lone = box({61, 41, 7, 11}, UIColor(0, 0, 1));
    // isOnFilm is the answer expected from drawInFront, parts the number of pieces it should
    // write. The turned picture and the box that mixes overlap and make one piece, the lone box
    // makes the second. Glass needs the film behind it blurred, and the third case has no film at
    // all, so both are refused without a single write.
    const struct {
        const char* what;
        std::vector<Ref<CALayer>> layers;
        bool isOnFilm;
        int parts;
    } cases[] = {
        {"nothing", {film}, true, 0},
        {"some elements", {film, turned, mixed, lone}, true, 2},
        {"a ground that shows", {box({0, 0, 80, 60}), picture({1, 0, 79, 60}, photo()), lone}, false, 0},
        {"glass", {film, glass({20, 20, 20, 20}, 3)}, false, 0},
    };
    for (const auto& [what, layers, isOnFilm, parts] : cases) {
        const auto page = make<CALayer>();
        page->setFrame({0, 0, 80, 60});
        for (const Ref<CALayer>& layer : layers)
            page->addSublayer(layer);
        const LayerTree tree = snapshot(*page);
        QImage whole(80, 60, QImage::Format_ARGB32_Premultiplied), target = frame.copy();
        // The measure: the whole page drawn in the usual way, with the film handed in.
        draw(tree, 0, whole, 1, page->bounds(), {{u"film"_s, make<CGImage>(frame)}});

        int count = 0;
        // The place of a part's first pixel in a row of the target. Areas are in pixels of the
        // page, so no offset is needed beyond the left edge.
        const auto row = [](QImage& image, const Bitmap& part, int y) {
            return reinterpret_cast<Pixel*>(image.scanLine(y)) + part.area.left();
        };
        // Fills the part with what the target holds, so that the layers mix with the film itself.
        const auto read = [&](Bitmap& part) {
            for (int y = part.area.top(); y <= part.area.bottom(); ++y)
                std::copy_n(row(target, part, y), part.area.width(), part.at(part.area.left(), y));
        };
        const auto write = [&](const Bitmap& part) {
            ++count;
            // Corners and sizes must be even. The lone box runs from 61 to 68 and from 41 to 52,
            // so its piece has to begin at 60 and 40 at the latest.
            EXPECT_TRUE(part.area.left() % 2 == 0 && part.area.top() % 2 == 0) << what;
            EXPECT_TRUE(part.area.width() % 2 == 0 && part.area.height() % 2 == 0) << what;
            for (int y = part.area.top(); y <= part.area.bottom(); ++y)
                std::copy_n(part.at(part.area.left(), y), part.area.width(), row(target, part, y));
        };
        // Has the size of the film, but its pixels are never set. The film's colours come in
        // through read.
        const auto stand = make<CGImage>(QImage(80, 60, QImage::Format_RGB32));
        EXPECT_EQ(drawInFront(tree, 0, 1, page->bounds(), u"film"_s, stand, read, write), isOnFilm) << what;
        EXPECT_EQ(count, parts) << what;
        // The target began as a bare copy of the frame, so this also shows that nothing outside
        // the written pieces needed a change.
        if (isOnFilm) EXPECT_EQ(target, whole.convertToFormat(QImage::Format_RGB32)) << what;
        // The film and the lone box serve in several cases, so they are taken out before the next
        // page is built.
        for (const Ref<CALayer>& layer : layers)
            layer->removeFromSuperlayer();
    }
}

} // namespace
