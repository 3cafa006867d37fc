#include "PhotoEditorKit/tappedSubject.h"

#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"

#include <QPainter>

#include <gtest/gtest.h>

TEST(TappedSubject, isAlsoWhatIsOverlookedFromAfar) {
    QImage photo(900, 600, QImage::Format_RGB32);
    photo.fill(QColor(70, 110, 90));
    {
        QPainter painter(&photo);
        painter.setRenderHint(QPainter::Antialiasing);
        painter.setPen(Qt::NoPen);
        painter.setBrush(QColor(200, 40, 30));
        painter.drawEllipse(QPoint(300, 300), 170, 170);
        painter.setBrush(QColor(100, 140, 120));
        painter.drawEllipse(QPoint(760, 400), 45, 45);
    }
    const auto picture = make<CGImage>(photo);
    const auto tapped = [&](QPoint point) {
        return tappedSubject(picture, {double(point.x()) / photo.width(), double(point.y()) / photo.height()});
    };
    const QPoint large(300, 300), pale(760, 400), ground(600, 40);
    for (const auto& [here, there] : {std::pair{large, pale}, {pale, large}}) {
        const auto found = tapped(here);
        ASSERT_TRUE(found) << here.x();
        const QImage mask = found->cgImage()->pixels();
        EXPECT_EQ(mask.size(), photo.size());
        EXPECT_GT(qAlpha(mask.pixel(here)), 200);
        EXPECT_EQ(qAlpha(mask.pixel(there)), 0);
    }
    EXPECT_FALSE(tapped(ground));

    // What is adjusted ends at its rim, or the ground there would change, too.
    const QPoint beside(473, 300);
    const auto alphaBeside = [&](double growth) {
        return qAlpha(tappedSubject(picture, {1 / 3., 0.5}, growth)->cgImage()->pixels().pixel(beside));
    };
    EXPECT_LT(alphaBeside(0), 40);
    EXPECT_GT(alphaBeside(0.005), 215);
}
