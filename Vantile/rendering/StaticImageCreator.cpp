/*
 * Sets a text in letter pictures and draws them into one image. prepareText first reduces the text
 * to what the font has, letterLayout then holds the place of each letter, and letterImage cuts a
 * letter from the sheet, puts it on its backing and tints it. Finished letters stay in cachedFont
 * and sheets in a cache shared by all creators. Bounds and line rectangles are read from
 * letterLayout, so a layout of the same text has to come right before.
 */
#include "Vantile/rendering/StaticImageCreator.h"

#include "PellamFoundation/AttributedTexts.h"
#include "PellamFoundation/Images.h"
#include "Vantile/catalogue/model/ImageFontModel.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/PathInfo.h"
#include "animated-image/ZqImageEncoder.h"
#include "gradients/Tinting.h"
#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/MemoryCache.h"
#include "platform/foundation/Text.h"
#include "platform/graphics/CGContext.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"

#include <QDateTime>
#include <QFileInfo>

#include <set>

using namespace Qt::StringLiterals;

namespace {

constexpr int columns = 10;

// A sheet is large and slow to read, and each picture of a text needs one.
Ref<UIImage> read(const std::optional<QUrl>& file) {
    // Is never deleted, so a read in the background can still use it while the program ends. The
    // cost is four bytes a pixel, against a limit of 160 MiB.
    static auto& latest = *new MemoryCache<Ref<UIImage>>(8, 160 << 20);
    if (!file || !FileManager::fileExists(*file)) return nullptr;
    const QFileInfo info(file->toLocalFile());
    // With the time of the last change in the key, a sheet that was written anew is read again
    // instead of found here.
    const QString key = info.filePath() + info.lastModified().toString(Qt::ISODateWithMs);
    if (const auto known = latest.object(key)) return *known;
    const auto image = UIImage::fromFile(info.filePath());
    if (image) latest.setObject(key, image, qint64(4) * image->cgImage()->width() * image->cgImage()->height());
    return image;
}

// Looks at the first unit alone, so "\r\n" counts too. The letter must not be empty.
bool isLineBreak(const QString& letter) {
    static const QString breaks = u"\n\v\f\r\u0085\u2028\u2029"_s;
    return breaks.contains(letter[0]);
}

// Lines end where they end, or all together at that edge or, for full lines, at both.
void align(std::vector<CGRect>& lines, NSTextAlignment alignment, const QStringList& strings) {
    CGRect all = CGRect::null();
    for (const CGRect& line : lines)
        all = all.union_(line);
    // Without one string for each rectangle nobody can tell which lines are short, and justified
    // text then gets full width on every line.
    const bool knowsLines = strings.size() == qsizetype(lines.size());
    for (std::size_t i = 0; i < lines.size(); ++i) {
        CGRect& line = lines[i];
        double left = line.minX(), right = line.maxX();
        if (alignment == NSTextAlignment::left || alignment == NSTextAlignment::justified) left = all.minX();
        if (alignment == NSTextAlignment::right) right = all.maxX();
        if (alignment == NSTextAlignment::justified) {
            const bool isFull = i + 1 < lines.size() && characterCount(strings.value(qsizetype(i)).trimmed()) >= 2;
            if (isFull || !knowsLines) right = all.maxX();
        }
        line = CGRect::fromEdges(left, line.minY(), right, line.maxY());
    }
}

} // namespace

StaticImageCreator::StaticImageCreator(const Ref<Font>& font, const Ref<PathInfo>& pathInfo,
                                       const TextBackgroundInfo& textBackgroundInfo)
    : TextImageCreator(font, pathInfo, textBackgroundInfo)
    , imageFont(as<ImageFontModel>(model)) {
    letterLayout.widths = imageFont->widths;
    letterLayout.indent = imageFont->indent;
}

// The order is that of the cells in the sheets, so a letter put in between would shift all that
// follow. Places count UTF-16 units, which is why each letter here has to be a single one.
const QString& StaticImageCreator::mappingAlphabet() {
    static const QString alphabet =
        u"QWERTYUIOPASDFGHJKL,ZXCVBNM.-!1234567890qwertyuiopasdfghjkl?zxcvbnm@#*ЙЦУКЕНГШЩЗХЪФЫВАПРОЛДЖЭЁЯЧСМИТЬБЮ"
        "йцукенгшщзхъфывапролджэёячсмитьбю«»;:\"&()[]{}|/\\<>+=£_'$€^~%© "
        "₽•¥ҐґІіЇїЄєÄäÖöẞÜüÑñÉéÁáÊêÓóÔôÀàÇçÈèÛûÎîŒœ"
        "ÍíÚú¿¡ÃãÕõÒòÙùºªÌìÅåÆæðĀāÂâĂăĄąĆćĊċČčĎďÐđĒēĖėĘęĚěËëĠġĢģĞğĦħĪīĮįİıĶķĹĺĻļĽľŁłŃńŅņŇňŊŋŌōŐőØøÞþŔŕŖŗŘřŚśŞşŠšȘș"
        "ŤťŦŧȚțŢţŮůŰűŲųŪūẀẁẂẃẄẅŴŵÝýŶŷŸÿỲỳŹźŻżŽžӘәҒғҚқҢңӨөҰұҮүҺһ§№¢—°“”„…"_s;
    return alphabet;
}

NSAttributedString StaticImageCreator::prepareText(const NSAttributedString& text) const {
    NSAttributedString prepared = TextImageCreator::prepareText(text);
    const QString& own = imageFont->letters;
    // Having neither of these two small letters is taken as having no small letters at all. With
    // the letters "ABC", "abd" becomes "ABD" and then "AB ".
    if (!own.contains(u'q') && !own.contains(u'й')) prepared = uppercased(prepared);
    const QStringList used = characters(prepared.string());
    // The set makes each letter be replaced once, however often it occurs. Line breaks stay, as
    // the layout needs them.
    for (const QString& letter : std::set<QString>(used.begin(), used.end())) {
        if (!isLineBreak(letter) && !own.contains(letter)) prepared = replacingOccurrences(prepared, letter, u" "_s);
    }
    return prepared;
}

double StaticImageCreator::textWidth(const NSAttributedString& text) {
    double width = 0;
    for (const QString& letter : characters(prepareText(text).string())) {
        const double own = letterWidth(letter == u"\n" ? u" "_s : letter);
        // Negative spacing may take away half of a letter at most, so the width never shrinks to
        // nothing: a letter of 40 with a spacing of -30 still counts 20. The sum is in units of
        // the cell and is brought to the size of the text at the end.
        width += std::max(-own / 2, font->letterSpacing.get()) + own;
    }
    return width * letterSize / cellSize();
}

CGRect StaticImageCreator::textBounds(const NSAttributedString& text) {
    layoutPathText(text);
    return letterLayout.textBounds();
}

std::vector<CGRect> StaticImageCreator::lineRects(const NSAttributedString& text) {
    layoutPathText(text);
    std::vector<CGRect> lines = letterLayout.lineRects();
    // Along a path the rectangles stay as they are, since there are no straight edges to share.
    if (!letterLayout.path()) align(lines, font->alignment, lineStrings(*letterLayout.textLayoutManager));
    return lines;
}

void StaticImageCreator::readSheetSoon() const {
    // Takes the URL along and not the creator, which may be gone before the read is done. The
    // result is left in the shared cache, where loadSheet finds it.
    DispatchQueue::global().async([letters = imageFont->lettersImageURL()] { read(letters); });
}

void StaticImageCreator::loadSheet() {
    // Set before reading, so a sheet that is missing is not looked for again with each letter. The
    // images then stay null, which composedLetter allows for.
    if (std::exchange(isLoaded, true)) return;
    if (const auto sheet = read(imageFont->lettersImageURL())) fontImage = sheet->cgImage();
    letterBackImage = read(imageFont->letterBackURL());
}

Ref<CGImage> StaticImageCreator::letterImage(const QString& letter) {
    if (const auto cached = cachedFont.constFind(letter); cached != cachedFont.constEnd()) return *cached;
    // Divided by ten, the place gives the row, and the rest is the column: "5" is at 34, so its
    // cell begins four sides from the left and three from the top. Letters of several units or
    // outside the alphabet get the empty picture, without the sheet being read.
    const qsizetype place = letter.size() == 1 ? mappingAlphabet().indexOf(letter) : -1;
    if (place < 0) return emptyLetter();
    loadSheet();
    const double side = cellSize();
    const CGRect cell{double(place % columns) * side, double(place / columns) * side, side, side};
    const auto image = composedLetter(letter, fontImage ? fontImage->cropping(cell) : nullptr);
    if (!image) return emptyLetter();
    return cachedFont[letter] = image->cgImage();
}

Ref<UIImage> StaticImageCreator::composedLetter(const QString& letter, const Ref<CGImage>& cell) const {
    const double side = cellSize();
    const auto image = UIGraphicsImageRenderer({side, side}, 1).image([&](CGContext& context) {
        if (letterBackImage) {
            const double width = letterWidth(letter), spacing = font->letterSpacing;
            // The outer 14 points on the left and right keep their shape and only the middle is
            // stretched. In a cell of 200, a letter 100 wide with a spacing of 10 lies at 50…150
            // and its backing at 40…170.
            letterBackImage->resizableImage({0, 14, 0, 14})
                ->draw(context, {(side - width) / 2 - spacing, 0, width + 3 * spacing, side});
        }
        context.draw(cell ? cell : emptyLetter(), {0, 0, side, side});
    });
    // Comes last, so that the backing takes the tint together with the letter.
    return tinted(image, font->tintColor);
}

Ref<UIImage> StaticImageCreator::makeImage(const NSAttributedString& text, bool padToMinimumSize) {
    const CGPath plate = textBackgroundInfo.color.isClear() ? CGPath() : textPlate(lineRects(text));
    // The boxes and the bounds below must come from the same layout. lineRects lays out as well,
    // so the plate is made before.
    const std::vector<PathBoxLocation> boxes = layoutPathText(text);
    if (letterLayout.textBounds().isEmpty()) return nullptr;
    const double inset = textInset();
    const CGRect bounds = letterLayout.textBounds().insetBy(-inset, -inset);

    const auto draw = [&](CGContext& context, const PathBoxLocation& box) {
        if (box.frame.isEmpty()) return;
        context.saveGState();
        // The origin goes to the middle of the box, so that the letter turns around its own
        // centre.
        context.translateBy(box.frame.midX(), box.frame.midY());
        context.rotate(box.angle);
        context.draw(letterImage(box.letter), {{-box.frame.width() / 2, -box.frame.height() / 2}, box.frame.size});
        context.restoreGState();
    };
    const auto image = UIGraphicsImageRenderer(bounds.size, density(bounds.size)).image([&](CGContext& context) {
        // Plate and boxes share the coordinates of the layout, so one shift brings both into the
        // image.
        context.translateBy(-bounds.minX(), -bounds.minY());
        context.fill(plate, textBackgroundInfo.color.color);
        // Where letters overlap, the later one lies on top, unless the font wants it the other way round.
        for (std::size_t i = 0; i < boxes.size(); ++i)
            draw(context, boxes[imageFont->reverse ? boxes.size() - 1 - i : i]);
    });
    return image && padToMinimumSize ? padImageToMinimumSize(image) : image;
}

QByteArray StaticImageCreator::file(const QString& text, const QString& fileExtension, bool padToMinimumSize) {
    if (fileExtension != u"webp") return TextImageCreator::file(text, fileExtension, padToMinimumSize);
    // A plain string goes to the base, which adds the attributes and comes back to the makeImage
    // above. A text with nothing to draw gives an empty file.
    const auto image = makeImage(text, padToMinimumSize);
    return image ? ZqImageEncoder::encodeImage(image, ZqImageType::webp, 0.8) : QByteArray();
}
