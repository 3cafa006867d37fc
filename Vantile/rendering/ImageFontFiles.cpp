// How the files of fonts whose letters are pictures are made anew.

#include "PellamFoundation/Images.h"
#include "Vantile/catalogue/model/ImageFontModel.h"
#include "Vantile/rendering/AnimatedImageCreator.h"
#include "animated-image/ZqImage.h"
#include "animated-image/ZqImageEncoder.h"
#include "platform/foundation/Coder.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Logging.h"
#include "platform/foundation/PlainFileName.h"
#include "platform/foundation/Text.h"
#include "platform/graphics/CGContext.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/ImageData.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"

using namespace Qt::StringLiterals;

namespace {

// Cells in a row of the sheet; the number of rows follows from it in rebuildFontFiles.
constexpr int columns = 10;
constexpr double quality = 0.8;
constexpr int mostFrames = 90;
// Seconds added to a letter's last image for each image it has fewer than the longest letter.
constexpr double frameDuration = 0.04;
// Fonts whose letters move have no others.
constexpr qsizetype movingLetters = 229;

} // namespace

// Throws before a folder is made if the id gives no plain name. Both kinds of font write their
// files here.
QUrl StaticImageCreator::authoringFolder() const {
    const auto name = plainFileName(imageFont->id);
    if (!name) throw Error(u"ImageFontFiles"_s, 1, u"The id of the font names no folder."_s);
    const QUrl folder = appendingPathComponent(FileManager::documentDirectory(), *name);
    FileManager::createDirectory(folder);
    return folder;
}

// The blank is not measured, so its width is carried over from the widths the font had, or is 80
// where it had none. It has to be read before the rebuilt widths replace the old ones.
qint64 StaticImageCreator::spaceWidth() const {
    const auto& widths = imageFont->widths;
    return widths && widths->contains(u" "_s) ? widths->at(u" "_s) : 80;
}

void StaticImageCreator::rebuildFontFiles() {
    const double side = cellSize();
    const QStringList alphabet = characters(mappingAlphabet());
    // The division is done in double so that a row begun counts as a whole one: 23 letters in 10
    // columns need 3 rows, where whole numbers would give 2.
    const CGSize size{side * columns, side * std::ceil(double(alphabet.size()) / columns)};
    std::map<QString, qint64> widths{{u" "_s, spaceWidth()}};
    QString letters;
    const auto sheet = UIGraphicsImageRenderer(size, 1).image([&](CGContext& context) {
        for (int place = 0; place < alphabet.size(); ++place) {
            const auto image = letterImage(alphabet[place]);
            const CGRect visible = trimmingTransparentBorders(make<UIImage>(image), true).crop;
            // A letter with nothing to see gets no width and is not listed, but its cell stays
            // empty, since the cells are counted by the place in the alphabet.
            if (visible.width() <= 1) continue;
            letters += alphabet[place];
            widths[alphabet[place]] = qint64(visible.width());
            // Centres the visible part across the cell and leaves the height as drawn. With a side
            // of 200 and a visible part from 20 to 120 the shift is 50 - 20 = 30, so that it
            // stands from 50 to 150.
            const double shift = (side - visible.width()) / 2 - visible.minX();
            context.draw(image, {shift + side * (place % columns), side * (place / columns), side, side});
        }
    });
    // The model is changed before it is encoded below, so the property list holds the new widths
    // and letters.
    imageFont->widths = widths;
    imageFont->letters = letters + u' ';

    const QUrl folder = authoringFolder();
    const auto write = [&](const char* extension, const QByteArray& bytes) {
        FileManager::write(bytes, appendingPathComponent(folder, imageFont->id + QLatin1String(extension)));
    };
    write(".png", pngData(sheet));
    write(".webp", ZqImageEncoder::encodeImage(sheet, ZqImageType::webp, quality));
    write(".plist", encodePropertyList(imageFont));
    print(folder.toLocalFile());
}

void AnimatedImageCreator::rebuildFontFiles() {
    std::map<QString, Ref<ZqImage>> films;
    int frameLimit = 0;
    // The alphabet must have at least this many places, for first() does not check it.
    const QStringList alphabet = characters(mappingAlphabet().first(movingLetters));
    for (const QString& letter : alphabet) {
        const auto film = animatedLetterImage(letter);
        if (!film) continue;
        films[letter] = film;
        // The largest count so far, but never above mostFrames: films of 40, 25 and 120 images
        // give 40, 40 and 90. The whole pass comes before the encoding because the wait at the end
        // of each letter depends on this number.
        frameLimit = std::clamp(film->animatedImageFrameCount(), frameLimit, mostFrames);
    }

    const QUrl folder = authoringFolder();
    const double pause = animatedImageFont->animationDelay.value_or(0);
    std::map<QString, qint64> widths{{u" "_s, spaceWidth()}};
    QString letters;
    for (const QString& letter : alphabet) {
        const auto film = films.find(letter);
        if (film == films.end()) continue;
        ZqImageEncoder encoder(ZqImageType::webp);
        CGRect visible = CGRect::null();
        const int count = std::min(film->second->animatedImageFrameCount(), frameLimit);
        for (int i = 0; i < count; ++i) {
            const auto frame = film->second->animatedImageFrameAtIndex(i);
            if (!frame) continue;
            const auto clean = edgeCleaned(frame);
            const bool isLast = i == count - 1 && pause > 0;
            // With a pause, the last image also waits for the longest letter. For 50 images of 60
            // and a pause of 1 it stays 0.04 * 10 + 1 = 1.4 seconds; if the others last 0.04 each,
            // both letters take 3.36 seconds and start again together. Without a pause the images
            // keep their own durations.
            encoder.addImage(clean, isLast ? frameDuration * (frameLimit - count) + pause
                                           : film->second->animatedImageDurationAtIndex(i));
            const CGRect crop = trimmingTransparentBorders(clean, true).crop;
            // The width must hold the letter in all its movement: images seen from 10 to 60 and
            // from 30 to 90 make 80. Images with nothing to see are left out of the union.
            if (crop.width() > 0) visible = visible.union_(crop);
        }
        if (!visible.isNull() && visible.width() > 1) {
            letters += letter;
            widths[letter] = qint64(visible.width());
        }
        // Written even for a letter that was not listed above because nothing of it is seen.
        FileManager::write(encoder.encode(),
                           appendingPathComponent(folder, AnimatedImageFontModel::letterFileName(letter)));
    }
    animatedImageFont->widths = widths;
    animatedImageFont->frameCount = frameLimit;
    animatedImageFont->letters = letters + u' ';
    FileManager::write(encodePropertyList(animatedImageFont),
                       appendingPathComponent(folder, animatedImageFont->id + u".plist"_s));
    print(folder.toLocalFile());
}
