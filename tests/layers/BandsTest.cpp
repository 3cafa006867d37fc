/*
 * Compares pictures painted in different ways, which must be equal to the last pixel. A crowded
 * layer tree becomes a scene through snapshot and prepare, and is painted whole, through
 * paintInto, and by many threads at once. The last test checks the spans an outline reports as
 * solid against its exact coverage.
 */
#include "platform/graphics/UIImage.h"
#include "platform/layers/CALayer.h"
#include "platform/layers/Outline.h"
#include "platform/layers/VectorDrawing.h"
#include "platform/layers/paint.h"

#include <gtest/gtest.h>

#include <cmath>
#include <random>
#include <thread>

namespace {

constexpr QRect screen(0, 0, 900, 700);

// Few symbols, many times: whoever paints one at the same time as others finds them in the middle of it.
Ref<CALayer> crowd() {
    const auto root = make<CALayer>();
    root->setFrame({0, 0, 900, 700});
    const char* const names[] = {"video", "photo", "trash", "square.and.arrow.up"};
    for (int i = 0; i < 600; ++i) {
        const auto symbol = UIImage::system(QString::fromLatin1(names[i % 4]), {.pointSize = 24});
        // 30 columns of 30 and 20 rows of 35 fill the 900 x 700 exactly; each layer leaves 2
        // points free to its right and below.
        const CGRect place(30 * (i % 30), 35 * (i / 30), 28, 33);
        const auto layer = make<CALayer>();
        layer->setFrame(place);
        layer->setCornerRadius(i % 9);
        layer->setMasksToBounds(true);
        layer->setBackgroundColor(UIColor(i % 7 / 7.0, 0.5, i % 5 / 5.0));
        layer->setDrawing(std::make_shared<VectorDrawing>(symbol->vectorImage(), CGRect({}, place.size)));
        root->addSublayer(layer);
    }
    return root;
}

Scene sceneOf(CALayer& root) {
    return prepare(snapshot(root), 0, {}, screen, {});
}

} // namespace

TEST(Bands, MakeTheSamePictureAsOneThread) {
    const auto root = crowd();
    const QImage whole = painted(sceneOf(*root), screen).image;
    // Threads do not get in each other's way on every run, so the comparison is repeated, each
    // time with a newly made scene.
    for (int round = 0; round < 20; ++round) {
        const Scene scene = sceneOf(*root);
        QImage banded(screen.size(), QImage::Format_ARGB32_Premultiplied);
        // A new QImage holds arbitrary memory, and the gaps between the layers leave it visible.
        // The format matters too, as images of different formats do not compare equal.
        banded.fill(0);
        paintInto(banded, scene, screen);
        ASSERT_EQ(banded, whole) << round;
    }
}

// More threads than cores, each with all of the picture.
TEST(Bands, SharedDrawingsArePaintedByManyThreadsAtOnce) {
    const auto root = crowd();
    const Scene scene = sceneOf(*root);
    const QImage whole = painted(scene, screen).image;
    std::vector<QImage> pictures(16);
    std::vector<std::thread> threads;
    // The capture refers to the element of the vector, not to the loop variable, so it stays valid
    // after the round. The vector has its full size beforehand and must not grow while threads
    // write to it.
    for (QImage& picture : pictures)
        threads.emplace_back([&] { picture = painted(scene, screen).image; });
    // All threads must be joined before the pictures are read and before the vector of threads
    // goes away.
    for (std::thread& thread : threads)
        thread.join();
    for (const QImage& picture : pictures)
        EXPECT_EQ(picture, whole);
}

// Only the others are worked out one by one.
TEST(Bands, WhatAnOutlineCallsSolidIsCovered) {
    // A fixed seed, so that a failing outline comes up again on the next run.
    std::mt19937 random(1);
    const auto number = [&](double low, double high) { return std::uniform_real_distribution(low, high)(random); };
    int solid = 0, touched = 0;
    for (int i = 0; i < 300; ++i) {
        const CGRect rect(number(0, 9), number(0, 9), number(4, 60), number(4, 60));
        QTransform place = QTransform::fromScale(number(0.5, 3), number(0.5, 3));
        if (i % 3 == 0) place.rotate(number(0, 360));
        const Outline outline(rect, place, number(0, 20), 1 + i % 15);
        for (int y = outline.area().top(); y <= outline.area().bottom(); ++y) {
            // The end of a span is exclusive while right() is the last column inside, hence the +
            // 1.
            const Outline::Span span = outline.span(y, outline.area().left(), outline.area().right() + 1);
            touched += span.end - span.begin;
            solid += span.solidEnd - span.solidBegin;
            for (int x = span.solidBegin; x < span.solidEnd; ++x)
                ASSERT_EQ(std::lround(outline.coverage(x, y) * 255), 255) << i << ": " << x << ", " << y;
        }
    }
    // Without this, spans that call nothing solid would pass, since the loop above would have
    // nothing to check.
    EXPECT_GT(solid, touched * 0.8);
}
