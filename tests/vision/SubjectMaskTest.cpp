#include "platform/vision/SubjectMask.h"

#include "platform/graphics/CGImage.h"

#include <QPainter>

#include <gtest/gtest.h>

namespace {

QImage painted(const std::function<void(QPainter&)>& paint) {
    QImage image(900, 600, QImage::Format_RGB32);
    image.fill(QColor(70, 110, 90));
    QPainter painter(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    paint(painter);
    return image;
}

} // namespace

TEST(SubjectMask, FindsADiscAndItsOwnColours) {
    const QImage photo = painted([](QPainter& painter) {
        painter.setPen(Qt::NoPen);
        painter.setBrush(QColor(200, 40, 30));
        painter.drawEllipse(QPoint(430, 310), 170, 170);
    });
    const auto image = make<CGImage>(photo);
    const auto mask = subjectMask(image);
    ASSERT_TRUE(mask);
    EXPECT_TRUE(mask->isGray());
    EXPECT_EQ(mask->width(), 900);
    EXPECT_EQ(mask->height(), 600);
    int common = 0, joint = 0;
    for (int y = 0; y < 600; ++y) {
        for (int x = 0; x < 900; ++x) {
            const bool isDisc = std::hypot(x - 430, y - 310)<170, isFound = mask->pixels().constScanLine(y)[x]> 127;
            common += isDisc && isFound;
            joint += isDisc || isFound;
        }
    }
    EXPECT_GT(double(common) / joint, .95);

    const QImage alone = cutOut(image, mask)->pixels().convertToFormat(QImage::Format_ARGB32);
    int greenest = 0;
    for (int y = 0; y < 600; ++y)
        for (int x = 0; x < 900; ++x)
            if (const QRgb color = alone.pixel(x, y); qAlpha(color) > 60) greenest = std::max(greenest, qGreen(color));
    EXPECT_LT(greenest, 60) << "the ground is still in the rim";
}

TEST(SubjectMask, AKiteIsFoundHoweverWideTheSkyIs) {
    const QRect kite(600, 130, 60, 60);
    const auto mask = subjectMask(make<CGImage>(painted([&](QPainter& painter) {
        QLinearGradient sky(0, 0, 0, 600);
        sky.setColorAt(0, QColor(40, 90, 160));
        sky.setColorAt(1, QColor(120, 160, 205));
        painter.fillRect(0, 0, 900, 600, sky);
        painter.setPen(Qt::NoPen);
        painter.setBrush(QColor(220, 60, 30));
        painter.drawPolygon(QPolygon({{630, 130}, {660, 155}, {630, 190}}));
        painter.setBrush(QColor(240, 200, 40));
        painter.drawPolygon(QPolygon({{630, 130}, {600, 155}, {630, 190}}));
    })));
    ASSERT_TRUE(mask);
    EXPECT_GT(mask->pixels().pixelColor(620, 155).red(), 200);
    EXPECT_GT(mask->pixels().pixelColor(642, 155).red(), 200);
    int elsewhere = 0;
    for (int y = 0; y < 600; ++y)
        for (int x = 0; x < 900; ++x)
            elsewhere += !kite.adjusted(-8, -8, 8, 8).contains(x, y) && mask->pixels().constScanLine(y)[x] > 0;
    EXPECT_EQ(elsewhere, 0);
}

TEST(SubjectMask, NothingStandsOutOfAPlainGround) {
    EXPECT_FALSE(subjectMask(make<CGImage>(painted([](QPainter&) {}))));
    EXPECT_FALSE(subjectMask(make<CGImage>(QImage(1, 1, QImage::Format_RGB32))));
}
