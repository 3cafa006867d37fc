/*
 * Does what the creators for different kinds of font have in common: breaking lines, measuring
 * parts of a text, shaping the plate, limiting the pixels and saving files. Derived classes supply
 * the measures, the prepared text and the drawing. One text layout manager serves all of this and
 * is refilled by `linesOf`, so a result must be used before the next text is laid out.
 * `letterLayout` holds the same manager and reads the lines from it.
 */
#include "Vantile/rendering/ImageCreator.h"

#include "PellamFoundation/RoundedRectUnion.h"
#include "Vantile/catalogue/model/ImageFontModel.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/PathInfo.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/PlainFileName.h"
#include "platform/graphics/ImageData.h"
#include "platform/graphics/UIImage.h"

using namespace Qt::StringLiterals;

namespace {

// In cells. The longest line still fits into a picture.
constexpr double automaticWidth = 50;
constexpr double pageWidth = 6.25;

// Lines that are nearly as wide as their neighbours get as wide: a step that is smaller than the corners is a notch.
void evenOut(std::vector<CGRect>& lines, double smallestStep) {
    const auto even = [smallestStep](CGRect& one, CGRect& other) {
        double left = one.minX(), right = one.maxX(), otherLeft = other.minX(), otherRight = other.maxX();
        // Both lines take the outer edge, so they only ever grow and no text loses its plate.
        if (std::abs(left - otherLeft) < smallestStep) left = otherLeft = std::min(left, otherLeft);
        if (std::abs(right - otherRight) < smallestStep) right = otherRight = std::max(right, otherRight);
        one = CGRect::fromEdges(left, one.minY(), right, one.maxY());
        other = CGRect::fromEdges(otherLeft, other.minY(), otherRight, other.maxY());
    };
    // One pass goes down and one up, so a wide edge reaches lines on both sides. With right edges
    // of 100, 106 and 112 and a step of 10, the first pass gives 106, 112, 112, and the second 112
    // for all.
    for (std::size_t i = 1; i < lines.size(); ++i)
        even(lines[i - 1], lines[i]);
    for (std::size_t i = lines.size(); i > 1; --i)
        even(lines[i - 2], lines[i - 1]);
}

} // namespace

ImageCreator::ImageCreator(const Ref<Font>& font, const Ref<PathInfo>& pathInfo,
                           const TextBackgroundInfo& textBackgroundInfo)
    : font(font)
    , model(font->font)
    , pathInfo(pathInfo)
    , textBackgroundInfo(textBackgroundInfo)
    , textLayoutManager(make<NSLayoutManager>(make<NSTextStorage>(), make<NSTextContainer>(CGSize()))) {
    letterLayout.textLayoutManager = textLayoutManager;
}

ImageCreator::~ImageCreator() = default;

const Ref<NSLayoutManager>& ImageCreator::linesOf(const NSAttributedString& text) {
    // With a measure of 200, automatic lines break at 10000. Otherwise, with an inset of 20, they
    // break at 1250 − 40 = 1210.
    const double width =
        isAutomatic ? automaticWidth * mappingLetterSize : pageWidth * mappingLetterSize - 2 * textInset();
    textLayoutManager->textContainer()->size = {width, TextLayoutOptions::unlimited};
    textLayoutManager->textStorage()->text = text;
    return textLayoutManager;
}

CGRect ImageCreator::partRect(const NSAttributedString& text, NSRange part) {
    // This comes before `linesOf`, since an implementation may lay out text in the shared manager
    // itself.
    const CGRect used = usedTextRect(text);
    if (pathInfo->isActive()) return {{}, used.size};
    CGRect all = CGRect::null();
    for (const CGRect& line : linesOf(text)->layout().rects(part))
        all = all.union_(line);
    // The result is relative to the corner of the used rectangle. A part without any lines gives
    // an empty rectangle, not the null one.
    return all.isNull() ? CGRect() : all.offsetBy(-used.minX(), -used.minY());
}

double ImageCreator::density(CGSize size) {
    constexpr double longestSide = 16384, mostPixels = 24'000'000;
    // The strictest limit wins. 20000 by 1000 is bound by its side, 16384 / 20000 = 0.8192; 8000
    // by 12000 by its pixels, √(24 / 96) = 0.5.
    return std::min(
        {1.0, longestSide / std::max(size.width, size.height), std::sqrt(mostPixels / (size.width * size.height))});
}

CGPath ImageCreator::textPlate(const std::vector<CGRect>& lines) const {
    const double inset = textBackgroundInfo.inset * textInset();
    std::vector<CGRect> plates;
    for (const CGRect& line : lines)
        plates.push_back(line.insetBy(inset, inset));
    const double radius = textBackgroundInfo.radius * lineHeight();
    // The corner radius is also the smallest step, so this must come before the plates are joined.
    evenOut(plates, radius);
    return roundedRectUnionPath(plates, radius);
}

std::optional<QUrl> ImageCreator::saveImage(const QString& text, const QString& name, const QString& fileExtension,
                                            bool padToMinimumSize) {
    const auto plainName = plainFileName(name + u'.' + fileExtension);
    // Without a usable file name nothing is drawn at all.
    const QByteArray bytes = plainName ? file(text, fileExtension, padToMinimumSize) : QByteArray();
    if (bytes.isEmpty()) return std::nullopt;
    try {
        const QUrl url = appendingPathComponent(FileManager::documentDirectory(), *plainName);
        FileManager::write(bytes, url);
        return url;
    } catch (const Error&) {
        return std::nullopt;
    }
}

QByteArray ImageCreator::file(const QString& text, const QString& /*fileExtension*/, bool padToMinimumSize) {
    const auto image = makeImage(text, padToMinimumSize);
    return image ? pngData(image) : QByteArray();
}

Ref<CGImage> ImageCreator::letterImage(const QString& /*letter*/) {
    return emptyLetter();
}

int ImageCreator::letterWidth(const QString& letter) const {
    const auto pictures = as<ImageFontModel>(model);
    if (!pictures || letter == u"\n") return 0;
    // A letter without an entry is taken to be as wide as the whole cell.
    if (pictures->widths) {
        if (const auto found = pictures->widths->find(letter); found != pictures->widths->end())
            return int(found->second);
    }
    return cellSize();
}

std::vector<PathBoxLocation> ImageCreator::layoutPathText(const NSAttributedString& text) {
    const NSAttributedString prepared = prepareText(text);
    // The returned lines aren't needed; the call fills the manager that `letterLayout` reads.
    linesOf(prepared);
    letterLayout.mappingLetterSize = cellSize();
    letterLayout.letterSize = letterSize;
    letterLayout.letterSpacing = font->letterSpacing;
    letterLayout.lineSpacing = font->lineSpacing;
    letterLayout.alignment = font->alignment;
    letterLayout.setText(prepared);
    // The shape is fitted to the text as it would be on a single line, one letter high.
    letterLayout.setPath(pathInfo->pathIn({0, 0, textWidth(prepared), letterSize}));
    std::vector<PathBoxLocation> boxes = letterLayout.boxLocations();
    for (PathBoxLocation& box : boxes) {
        // From the measures of the font to points: a width of 120 in a cell of 200 becomes 30 at a
        // letter size of 50. Boxes without a width keep none.
        if (box.trueWidth > 0) box.trueWidth = letterWidth(box.letter) * letterSize / cellSize();
    }
    return boxes;
}

const Ref<CGImage>& emptyLetter() {
    static const Ref<CGImage> image = UIImage::named(u"empty"_s)->cgImage();
    return image;
}
