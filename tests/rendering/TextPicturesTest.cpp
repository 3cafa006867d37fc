#include "Vantile/catalogue/model/TextFontModel.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/PathInfo.h"
#include "Vantile/rendering/TextImageCreator.h"
#include "tests/rendering/Lettering.h"
#include "tests/support/Sheet.h"

#include <QImage>

namespace {

using PathType = PathInfo::PathType;

QImage half(const QImage& picture) {
    return picture.scaled(picture.size() / 4, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
}

} // namespace

TEST_F(Lettering, runsAlongAllShapes) {
    std::vector<Named> pictures;
    for (const PathType shape : allCases(PathType())) {
        if (shape == PathType::none) continue;
        const auto settings = text(QStringLiteral("WHAT A WONDERFUL DAY FOR A LONG WALK • "));
        settings->pathInfo = make<PathInfo>(shape, shape == PathType::circle ? 0.8 : 0);
        const auto peach = font("Montserrat-ExtraBold", Gradient(GradientType::juicyPeach, {}));
        const QImage picture = this->picture(peach, settings, 0.2);
        EXPECT_GT(picture.width(), 100) << int(shape);
        pictures.push_back({settings->pathInfo->tipText(), picture});
    }
    sheet("text-shapes", 5, pictures);
}

TEST_F(Lettering, isMadeOfPictures) {
    std::vector<Named> pictures;
    for (const char* id : {"Marshmallow", "GoldLeaf", "NightSign", "Chalk"}) {
        for (const char* words : {"Hello, Anna!", "Summer\nin the city", "Привет"}) {
            const QImage picture = half(this->picture(font(id), text(QString::fromUtf8(words))));
            EXPECT_GT(picture.width(), 50) << id;
            pictures.push_back({QString::fromUtf8(id), picture});
        }
    }
    for (const char* id : {"Marshmallow", "GoldLeaf", "NightSign"}) {
        const auto settings = text(QStringLiteral("Happy birthday to you! "));
        settings->pathInfo = make<PathInfo>(PathType::circle, 0.6);
        pictures.push_back({QStringLiteral("circle"), half(picture(font(id), settings))});
    }
    sheet("image-fonts", 3, pictures);
}

TEST_F(Lettering, standsOnAPlate) {
    std::vector<Named> pictures;
    for (const char* id : {"Manrope-ExtraBold", "Lobster", "Chalk"}) {
        const auto settings = text(QStringLiteral("Two lines\non one plate"));
        settings->textBackgroundInfo = TextBackgroundInfo{Gradient(UIColor(0.2, 0.3, 0.8)), -0.5, 0.2};
        pictures.push_back({QString::fromUtf8(id), half(picture(font(id), settings))});
    }
    sheet("text-plates", 3, pictures);
}
