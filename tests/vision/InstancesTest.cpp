/*
 * Counts the things in a mask, with drawn ellipses and with stored cut-outs. Ellipses that overlap
 * form one white area, so the count depends on how the observation divides it. Parts of like size
 * count as two, while a small part stays with the large one it touches.
 */
#include "platform/graphics/CGImage.h"
#include "platform/vision/VNInstanceMaskObservation.h"
#include "tests/support/SourceTree.h"

#include <QPainter>

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

std::size_t thingsIn(const QImage& mask) {
    const auto gray = make<CGImage>(mask.convertToFormat(QImage::Format_Grayscale8));
    return make<VNInstanceMaskObservation>(gray)->allInstances().size();
}

struct Round {
    int x, y, width, height;
};

QImage drawn(const std::vector<Round>& shapes) {
    QImage mask(600, 400, QImage::Format_Grayscale8);
    mask.fill(0);
    QPainter painter(&mask);
    painter.setBrush(Qt::white);
    painter.setPen(Qt::NoPen);
    for (const auto& [x, y, width, height] : shapes)
        painter.drawEllipse(x, y, width, height);
    return mask;
}

} // namespace

TEST(Instances, WhatTouchesIsSeveralThingsIfEachIsLarge) {
    const Round left{60, 100, 210, 240}, right{250, 120, 220, 220};
    EXPECT_EQ(thingsIn(drawn({left})), 1U);
    EXPECT_EQ(thingsIn(drawn({left, right})), 2U) << "two dogs side by side";
    // The head has about a quarter of the body's area and the tail below about a fifth of the
    // fish's, while the two dogs are nearly equal. The last shape is only an eighth of its
    // neighbour, but nothing joins them.
    EXPECT_EQ(thingsIn(drawn({left, {110, 30, 110, 110}})), 1U) << "a head and its body";
    EXPECT_EQ(thingsIn(drawn({{60, 140, 320, 160}, {360, 160, 90, 120}})), 1U) << "a fish and its tail";
    EXPECT_EQ(thingsIn(drawn({left, {480, 40, 80, 80}})), 2U) << "apart from each other";
}

TEST(Instances, AnimalsAndPeopleStayWhole) {
    for (const char* name : {"people/astronaut", "people/camera", "people/Astronaut", "animals/Dog", "animals/Fish",
                             "animals/chelsea", "animals/goldfish", "things/coffee", "vehicles/Car"}) {
        const QImage mask(inSourceTree(u"tools/cutouts/masks/%1.png"_s.arg(QLatin1StringView(name))));
        ASSERT_FALSE(mask.isNull());
        EXPECT_EQ(thingsIn(mask), 1U) << name;
    }
}
