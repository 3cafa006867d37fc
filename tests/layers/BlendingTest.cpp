/*
 * Checks the colours that the blend modes give in three settings: through a plain folder onto the
 * page, within a faded folder, and within a folder that is put together first and then laid over
 * the page. The table holds a formula or a fixed result for each mode. mixed turns an entry into
 * the expected pixel, and expectNear compares it with the one that was drawn. The contact sheet
 * runs the same table over a photo with a turned star, and checks that nothing changes outside the
 * shape.
 */
#include "tests/layers/Pictures.h"

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

namespace {

using Mix = double (*)(double source, double backdrop);

double burn(double s, double b) {
    return b >= 1 ? 1 : s <= 0 ? 0 : 1 - std::min(1.0, (1 - b) / s);
}
// The mirror image of burn: a black backdrop stays black even under a white source, and a source
// of 1 is caught before 1 - s becomes a zero divisor.
double dodge(double s, double b) {
    return b <= 0 ? 0 : s >= 1 ? 1 : std::min(1.0, b / (1 - s));
}
double hardLight(double s, double b) {
    return s <= 0.5 ? 2 * s * b : 1 - 2 * (1 - s) * (1 - b);
}
// Both pieces of lifted meet at b = 0.25, where each gives 0.5, and both branches give plain b at
// s = 0.5, so there is no jump in either direction.
double softLight(double s, double b) {
    const double lifted = b <= 0.25 ? ((16 * b - 12) * b + 4) * b : std::sqrt(b);
    return s <= 0.5 ? b - (1 - 2 * s) * b * (1 - b) : b + (2 * s - 1) * (lifted - b);
}

struct Mode {
    const char* name;
    // Takes and returns one channel in parts of 1. The result may leave that range, because mixed
    // clamps it. Where this is null, mixed falls back on the fixed colour below.
    Mix mix = nullptr;
    // For the modes that look at all three channels: red 200, green 120, blue 40 over 60, 90, 180.
    QRgb expected = 0;
};

// The names go to the layers as they are, and the tests also pick out modes by name or by the
// prefix "source". The formulas assume an opaque backdrop; where there is none, the tests treat
// such modes apart.
const Mode modes[] = {
    {"none", [](double s, double) { return s; }},
    {"additionCompositing", [](double s, double b) { return s + b; }},
    {"colorBlendMode", nullptr, qRgb(153, 76, 0)},
    {"colorBurnBlendMode", burn},
    {"colorDodgeBlendMode", dodge},
    {"darkenBlendMode", [](double s, double b) { return std::min(s, b); }},
    {"differenceBlendMode", [](double s, double b) { return std::abs(s - b); }},
    {"divideBlendMode", [](double s, double b) { return b / s; }},
    {"exclusionBlendMode", [](double s, double b) { return s + b - 2 * s * b; }},
    {"hardLightBlendMode", hardLight},
    {"hueBlendMode", nullptr, qRgb(139, 79, 19)},
    {"lightenBlendMode", [](double s, double b) { return std::max(s, b); }},
    {"linearBurnBlendMode", [](double s, double b) { return s + b - 1; }},
    {"linearDodgeBlendMode", [](double s, double b) { return s + b; }},
    {"linearLightBlendMode", [](double s, double b) { return b + 2 * s - 1; }},
    {"luminosityBlendMode", nullptr, qRgb(104, 134, 224)},
    {"minimumCompositing", [](double s, double b) { return std::min(s, b); }},
    {"maximumCompositing", [](double s, double b) { return std::max(s, b); }},
    {"multiplyBlendMode", [](double s, double b) { return s * b; }},
    {"multiplyCompositing", [](double s, double b) { return s * b; }},
    {"overlayBlendMode", [](double s, double b) { return hardLight(b, s); }},
    {"pinLightBlendMode", [](double s, double b) { return std::max(std::min(b, 2 * s), 2 * s - 1); }},
    {"saturationBlendMode", nullptr, qRgb(50, 90, 210)},
    {"screenBlendMode", [](double s, double b) { return s + b - s * b; }},
    {"softLightBlendMode", softLight},
    {"sourceAtopCompositing", [](double s, double) { return s; }},
    {"sourceInCompositing", [](double s, double) { return s; }},
    {"sourceOutCompositing", [](double, double) { return 0.0; }},
    {"sourceOverCompositing", [](double s, double) { return s; }},
    {"subtractBlendMode", [](double s, double b) { return b - s; }},
    {"vividLightBlendMode", [](double s, double b) { return s <= 0.5 ? burn(2 * s, b) : dodge(2 * s - 1, b); }},
};

// Without a formula the answer holds for above over below alone, so callers with other colours
// must skip those modes. With one, each channel is clamped and rounded: linear burn of 200 over 60
// gives 200 + 60 - 255 = 5, and of 120 over 90 it gives -45, which becomes 0.
QRgb mixed(const Mode& mode, QRgb source, QRgb backdrop) {
    if (!mode.mix) return mode.expected;
    const auto channel = [&](int s, int b) {
        return int(std::lround(std::clamp(mode.mix(s / 255.0, b / 255.0), 0.0, 1.0) * 255));
    };
    return qRgb(channel(qRed(source), qRed(backdrop)), channel(qGreen(source), qGreen(backdrop)),
                channel(qBlue(source), qBlue(backdrop)));
}

UIColor color(QRgb rgb) {
    return {qRed(rgb) / 255.0, qGreen(rgb) / 255.0, qBlue(rgb) / 255.0};
}

// Alpha is not compared. A difference of 2 in a channel leaves room for rounding in the drawing.
void expectNear(QRgb pixel, QRgb expected, const char* what) {
    EXPECT_NEAR(qRed(pixel), qRed(expected), 2) << what;
    EXPECT_NEAR(qGreen(pixel), qGreen(expected), 2) << what;
    EXPECT_NEAR(qBlue(pixel), qBlue(expected), 2) << what;
}

constexpr QRgb above = qRgb(200, 120, 40), below = qRgb(60, 90, 180), folderColor = qRgb(230, 100, 25);

// On the left the folder holds nothing, on the right a coloured box below the element.
Ref<CALayer> page(const char* mode, double folderOpacity) {
    const auto page = box({0, 0, 40, 40}, color(below));
    const auto folder = box({0, 0, 40, 40});
    folder->setOpacity(folderOpacity);
    page->addSublayer(folder);
    folder->addSublayer(box({20, 0, 20, 40}, color(folderColor)));
    const auto element = box({5, 5, 30, 30}, color(above));
    element->setCompositingFilter(QLatin1String(mode));
    folder->addSublayer(element);
    return page;
}

TEST(Blending, AnElementMixesWithThePageThroughAPlainFolderAndWithinAFadedOneOnly) {
    for (const Mode& mode : modes) {
        const QImage plain = drawn(*page(mode.name, 1));
        expectNear(plain.pixel(10, 20), mixed(mode, above, below), mode.name);
        expectNear(plain.pixel(2, 20), below, mode.name);

        const QImage faded = drawn(*page(mode.name, 0.5));
        // The page showing through a folder of opacity 0.5: above over below gives (130, 105,
        // 110).
        const auto half = [](QRgb a, QRgb b) {
            return qRgb((qRed(a) + qRed(b)) / 2, (qGreen(a) + qGreen(b)) / 2, (qBlue(a) + qBlue(b)) / 2);
        };
        // Where the folder is empty there is nothing to mix with.
        const bool needsSomethingBelow =
            qstrcmp(mode.name, "sourceInCompositing") == 0 || qstrcmp(mode.name, "sourceAtopCompositing") == 0;
        expectNear(faded.pixel(10, 20), needsSomethingBelow ? below : half(above, below), mode.name);
        if (!mode.mix) continue;
        // Source-out removes the element where the folder has colour below it, and that colour
        // goes too, so the bare page shows. The formula's 0 would stand for black here, which is
        // why this mode is told apart.
        const bool isCutOut = qstrcmp(mode.name, "sourceOutCompositing") == 0;
        expectNear(faded.pixel(30, 20), isCutOut ? below : half(mixed(mode, above, folderColor), below), mode.name);
    }
}

TEST(Blending, ALayerThatLiesOverTheOthersAsOneMixesWithinItselfOnly) {
    const auto page = box({0, 0, 40, 40}, color(below)), folder = box({0, 0, 40, 40});
    // This filter makes the folder a group of its own although it is fully opaque: its content no
    // longer sees the page.
    folder->setCompositingFilter(u"sourceOverCompositing"_s);
    page->addSublayer(folder);
    folder->addSublayer(box({20, 0, 20, 40}, color(folderColor)));
    const auto element = box({5, 5, 30, 30}, color(above));
    folder->addSublayer(element);
    const auto clear = box({0, 30, 40, 10}, color(above));
    folder->addSublayer(clear);
    for (const Mode& mode : modes) {
        // Modes without a formula have no expected colour over folderColor, and the source modes
        // depend on whether there is anything below, which differs between the two halves.
        if (!mode.mix || QLatin1String(mode.name).startsWith(QLatin1String("source"))) continue;
        element->setCompositingFilter(QLatin1String(mode.name));
        const QImage seen = drawn(*page);
        // Nothing lies below the element here inside the folder, so its own colour comes through
        // unmixed in each of these modes.
        expectNear(seen.pixel(10, 20), above, mode.name);
        expectNear(seen.pixel(30, 20), mixed(mode, above, folderColor), mode.name);
        expectNear(seen.pixel(2, 20), below, mode.name);
        expectNear(seen.pixel(10, 35), above, mode.name);
        // A part looks like that part.
        QImage part(20, 20, QImage::Format_ARGB32_Premultiplied);
        draw(snapshot(*page), 0, part, 1, {15, 10, 20, 20});
        EXPECT_EQ(part, seen.copy(15, 10, 20, 20)) << mode.name;
    }
}

TEST(Blending, ContactSheet) {
    std::vector<QImage> pictures;
    for (const double opacity : {1.0, 0.5}) {
        for (const Mode& mode : modes) {
            const auto page = ::picture({0, 0, 120, 120}, photo(120, 120));
            const auto folder = box({10, 10, 100, 100});
            folder->setOpacity(opacity);
            page->addSublayer(folder);
            const auto element = ::picture({10, 10, 80, 80}, star());
            element->setTransform(CATransform3D::rotation(0.3, 0, 0, 1));
            element->setCompositingFilter(QLatin1String(mode.name));
            folder->addSublayer(element);
            // The square around the star starts at (20, 20) on the page, but once turned by 0.3
            // about (60, 60) it no longer covers that pixel, so the photo must show there
            // unchanged.
            pictures.push_back(drawn(*page));
            // Mixing keeps to the shape.
            EXPECT_EQ(pictures.back().pixel(20, 20), photo(120, 120)->pixels().pixel(20, 20)) << mode.name;
        }
    }
    sheet("blending", 10, pictures);
}

} // namespace
