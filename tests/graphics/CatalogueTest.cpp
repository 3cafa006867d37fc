#include "platform/foundation/JSON.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"

#include <QDirIterator>
#include <QFile>
#include <QRegularExpression>

namespace {

double ink(const Ref<UIImage>& image) {
    const QImage& pixels = image->cgImage()->pixels();
    double sum = 0;
    for (int y = 0; y < pixels.height(); ++y) {
        for (int x = 0; x < pixels.width(); ++x)
            sum += qAlpha(pixels.pixel(x, y));
    }
    return sum;
}

TEST(Symbols, ComeInEveryWeightAndSize) {
    double last = 0;
    for (int weight = 1; weight <= 9; ++weight) {
        const auto star = UIImage::system("star", {.pointSize = 40, .weight = UIImageSymbolWeight(weight)});
        ASSERT_TRUE(star);
        EXPECT_GT(ink(star), last);
        last = ink(star);
    }
    const auto arrow = UIImage::system("arrow.right", {.pointSize = 100});
    EXPECT_GT(arrow->size().width, arrow->size().height);
    EXPECT_TRUE(arrow->isTemplate());
    EXPECT_FALSE(arrow->withTintColor(UIColor::white(), UIImageRenderingMode::alwaysOriginal)->isTemplate());
    EXPECT_EQ(arrow->cgImage({1536, 1000}, 1)->width(), 1536);
    for (const char* unknown : {"", "sta", "starr", "1", "zzz"})
        EXPECT_FALSE(UIImage::system(unknown)) << unknown;
}

// A misspelt name would show as a hole on some screen.
TEST(Catalogue, HasEveryPictureAndColourThatCodeNames) {
    const QRegularExpression use(
        QStringLiteral(R"re(\b(UIImage::system|UIImage::named|UIColor::named)\(\s*(?:QStringLiteral\()?"([^"]+)")re"));
    QFile catalogue(QStringLiteral(VANTILE_SOURCE_DIR "/resources/colors.json"));
    ASSERT_TRUE(catalogue.open(QIODevice::ReadOnly));
    const Value colors = readJSON(catalogue.readAll());
    const auto isColor = [&](const QString& name) {
        const QByteArray key = name.toUtf8();
        return !colors["assets"][key.constData()].isNull() || !colors["system"][key.constData()].isNull();
    };
    for (const char* room : {"platform", "OrvaneKit", "PellamComponents", "PhotoEditorKit", "Vantile", "composition",
                             "RemoveBG", "DustEffect"}) {
        QDirIterator files(QStringLiteral(VANTILE_SOURCE_DIR "/") + QLatin1String(room), {"*.cpp", "*.h"}, QDir::Files,
                           QDirIterator::Subdirectories);
        while (files.hasNext()) {
            QFile file(files.next());
            ASSERT_TRUE(file.open(QIODevice::ReadOnly));
            for (auto uses = use.globalMatch(QString::fromUtf8(file.readAll())); uses.hasNext();) {
                const auto match = uses.next();
                const QString name = match.captured(2);
                const bool isKnown = match.captured(1) == QLatin1String("UIImage::system") ? bool(UIImage::system(name))
                                     : match.captured(1) == QLatin1String("UIImage::named") ? bool(UIImage::named(name))
                                                                                            : isColor(name);
                EXPECT_TRUE(isKnown) << qUtf8Printable(name) << " in " << qUtf8Printable(file.fileName());
            }
        }
    }
    EXPECT_EQ(UIColor::named("premium_subtitles"), UIColor(1, 0xDE / 255.0, 0x54 / 255.0));
}

} // namespace
