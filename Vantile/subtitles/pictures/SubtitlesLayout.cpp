/*
 * Works out what subtitles look like before any layer exists: a picture for each text, rows and
 * pages for the effect, and frames for words, rows and pages. The results and the caches of
 * measures live in the SubtitlesData of the element, by ids. The calls build on each other:
 * prepareSubtitleImages creates the generator and pictures, breakSubtitles the pages, and
 * layoutSubtitles reads all of these. Measures are taken at the letter size of the generator and
 * scaled into the box only when frames are written.
 */
#include "Vantile/subtitles/pictures/SubtitlesLayout.h"

#include "PellamFoundation/AttributedTexts.h"
#include "Vantile/catalogue/model/ImageFontModel.h"
#include "Vantile/catalogue/model/TextFontModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/document/SubtitlesData.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/SubtitleStyleInfo.h"
#include "Vantile/rendering/StaticImageCreator.h"
#include "Vantile/rendering/StyledText.h"
#include "Vantile/rendering/makeImageCreator.h"
#include "Vantile/subtitles/model/Subtitles.h"
#include "platform/foundation/Text.h"
#include "platform/graphics/UIImage.h"

#include <algorithm>
#include <cmath>
#include <set>

using namespace Qt::StringLiterals;

namespace {

using Effect = SubtitlesAnimationEffect;

constexpr double usableWidth = subtitlesBox.width - 2 * subtitlesMargin;
constexpr double usableHeight = subtitlesBox.height - 2 * subtitlesMargin;
// Of letters with outlines, however short the lines are.
constexpr double largestScale = 0.2;
// Also the number of rows that fits the height of the box: pages with more rows are scaled as if
// they had two.
constexpr std::size_t visibleRows = 2;

// How many rows a page may hold. The effects in the middle put no limit on it, so their pages can
// be higher than the box.
int maximumRows(Effect effect) {
    switch (effect) {
    case Effect::word:
    case Effect::oneLine:
    case Effect::creepingLine:
        return 1;
    case Effect::words:
    case Effect::line:
        return unlimitedRows;
    default:
        return visibleRows;
    }
}

NSAttributedString attributedText(const EditorPreviewModel& element, const QString& text) {
    TextAttributes look;
    if (const auto font = as<Font>(element.item.get())) {
        // The letter size is that of the generator, so the generator must be set up before any
        // text is measured or drawn.
        look = font->textAttributes(element.generator->letterSize);
        look.foregroundColor = UIColor::white();
    }
    // The case is changed here, in the one place both measuring and drawing go through, so that
    // widths fit what is drawn.
    return cased(NSAttributedString(text, look), element.additionalInfo->textCase);
}

// As they stand on the page: in some languages from right to left, and words of another one among them the other way.
std::vector<Ref<SubtitleSegment>> fromLeftToRight(std::vector<Ref<SubtitleSegment>> words, bool isRightToLeft) {
    // With A, B and C from right to left and x, y foreign, the spoken order A B x y C first
    // becomes C y x B A. Then the foreign run is turned back, which gives C x y B A.
    if (isRightToLeft) std::ranges::reverse(words);
    const auto isForeign = [=](const auto& word) { return word->substring->isRightToLeft() != isRightToLeft; };
    for (auto last = words.begin(); last != words.end();) {
        // Finds the next run of foreign words. When none is left, both ends are the end of the
        // list, nothing is turned and the loop stops.
        const auto first = std::find_if(last, words.end(), isForeign);
        last = std::find_if_not(first, words.end(), isForeign);
        std::reverse(first, last);
    }
    return words;
}

NSTextAlignment alignment(const EditorPreviewModel& element) {
    const auto font = as<Font>(element.item.get());
    return font ? font->alignment.get() : NSTextAlignment::center;
}

// One pass of layout over the pages of an element. The constructor collects the rows of the pages
// in order and measures them, so that an entry of the sizes belongs to the row at the same index.
// Then either pages or creepingLine writes the frames. The const methods still fill the caches and
// frames, since they reach the data through a reference.
class Layout {
public:
    explicit Layout(EditorPreviewModel& element)
        : element(element)
        , data(*element.subtitlesData()) {
        for (const auto& page : data.subtitlePages)
            rows.insert(rows.end(), page->subtitleRows.begin(), page->subtitleRows.end());
        for (const auto& row : rows)
            sizes.push_back(size(*row));
    }

    void pages();
    void creepingLine();

private:
    // The measures of the font: of a line, and by how much the next one lies closer. Not scaled.
    struct Line {
        double height;
        double overlap;
        double scaleLimit;
    };
    Line line(double pictureHeight) const;

    CGSize imageSize(const SubtitleSegment& segment) const;
    double width(const std::vector<Ref<SubtitleSegment>>& segments) const;
    double width(const Ref<SubtitleSegment>& segment) const;
    double whitespace(const Ref<SubtitleSegment>& left, const Ref<SubtitleSegment>& right) const;
    CGSize size(const SubtitlesRow& row) const;
    // Returns where the next one begins.
    double place(const std::vector<Ref<SubtitleSegment>>& segments, double x, double scale) const;
    void fillBox() const;

    EditorPreviewModel& element;
    SubtitlesData& data;
    std::vector<Ref<SubtitlesRow>> rows;
    std::vector<CGSize> sizes;
};

CGSize Layout::imageSize(const SubtitleSegment& segment) const {
    const auto found = data.subtitleImages.find({segment.substring, false});
    // A text without a picture has no size, and so takes no part in heights or places.
    return found != data.subtitleImages.end() && found->second ? found->second->size() : CGSize();
}

double Layout::width(const std::vector<Ref<SubtitleSegment>>& segments) const {
    std::vector<NSAttributedString> words;
    for (const auto& segment : segments)
        words.push_back(attributedText(element, segment->substring));
    // Measured as one text with spaces between the words, so the result contains the gaps too.
    return element.generator->textBounds(joined(words, attributedText(element, u" "_s))).width();
}

double Layout::width(const Ref<SubtitleSegment>& segment) const {
    // Kept by id, not by text: prepareSubtitleImages must erase the entry when the text of a
    // segment changes.
    const auto [cached, isNew] = data.subtitleWidthCache.try_emplace(segment->id, 0);
    if (isNew) cached->second = width(std::vector{segment});
    return cached->second;
}

double Layout::whitespace(const Ref<SubtitleSegment>& left, const Ref<SubtitleSegment>& right) const {
    // A marker behind a word needs some room, whatever the language.
    const bool hasMarker = element.additionalInfo->subtitles->style->highlightBackgroundActiveWord;
    // The gap is left out only if neither word belongs to a language with spaces; one that does is
    // enough to keep it.
    if (!hasMarker && !hasSpacesBetweenWords(left->substring) && !hasSpacesBetweenWords(right->substring)) return 0;
    const auto [cached, isNew] = data.subtitleWhitespaceCache.try_emplace(left->id + u'|' + right->id, 0);
    // What the pair takes beyond its two words: 130 together, less 60 and 55, leaves a gap of 15.
    if (isNew) cached->second = width(std::vector{left, right}) - width(left) - width(right);
    return cached->second;
}

// Widths come from the text measures and gaps, the height from the highest picture. Words of 60
// and 55 with a gap of 15 make a row 130 wide. An empty row has no size.
CGSize Layout::size(const SubtitlesRow& row) const {
    CGSize size;
    for (std::size_t i = 0; i < row.segments.size(); ++i) {
        if (i > 0) size.width += whitespace(row.segments[i - 1], row.segments[i]);
        size.width += width(row.segments[i]);
        size.height = std::max(size.height, imageSize(*row.segments[i]).height);
    }
    return size;
}

Layout::Line Layout::line(double pictureHeight) const {
    const ImageCreator& generator = *element.generator;
    if (as<ImageFontModel>(generator.model)) {
        // The spacing of the model belongs to its mapping letter size, so it is converted to the
        // size in use. Such a font has no limit to its scale.
        const double closer = generator.model->lineSpacing * generator.letterSize / generator.mappingLetterSize;
        return {pictureHeight, closer, HUGE_VAL};
    }
    const auto font = as<TextFontModel>(generator.model);
    const double height = generator.lineHeight();
    // Half of what the multiple takes from the line becomes overlap: a height of 100 and a
    // multiple of 0.8 give 10. A multiple above 1 gives a negative overlap, which moves rows
    // apart.
    return {height, height * (1 - (font ? font->lineHeightMultiple : 1)) / 2, largestScale};
}

double Layout::place(const std::vector<Ref<SubtitleSegment>>& segments, double x, double scale) const {
    for (std::size_t i = 0; i < segments.size(); ++i) {
        const CGSize size = imageSize(*segments[i]) * scale;
        // A word that cannot be seen gets no frame and does not move x.
        if (!(size.width > 0 && size.height > 0)) continue;
        // Gaps are measured unscaled like the pictures, so they need the same scale.
        if (i > 0) x += scale * whitespace(segments[i - 1], segments[i]);
        data.subtitleFrames[segments[i]->id] = {{x, 0}, size};
        x += size.width;
    }
    return x;
}

// Gives all pages one scale, so that letters keep their size from page to page. It then centres
// each page in the height of the box, puts the rows into the page and the words into the rows.
// Frames of rows are relative to their page, and those of words to their row.
void Layout::pages() {
    double widest = 0, highest = 0;
    for (const CGSize& size : sizes) {
        widest = std::max(widest, size.width);
        highest = std::max(highest, size.height);
    }
    // Both are divisors below, so a layout without any extent has to leave here. Past this point
    // there is at least one row, and so mostRows is not zero either.
    if (!(widest > 0 && highest > 0)) return fillBox();

    std::size_t mostRows = 0;
    for (const auto& page : data.subtitlePages)
        mostRows = std::max(mostRows, std::min(page->subtitleRows.size(), visibleRows));
    const Line line = this->line(highest);
    const double scale =
        std::min({usableHeight / line.height / double(mostRows), usableWidth / widest, line.scaleLimit});
    const double rowHeight = element.rowHeight = scale * line.height;
    const NSTextAlignment alignment = ::alignment(element);
    // Used for a page in the box, with the margin, and for a row in its page, with none. In a room
    // of 300, a row 100 wide starts at 100 when centred and at 200 when it stands to the right.
    const auto aligned = [&](double room, double width, double margin) {
        switch (alignment) {
        case NSTextAlignment::left:
            return margin;
        case NSTextAlignment::center:
            return (room - width) / 2;
        case NSTextAlignment::right:
            return room - width - margin;
        default:
            return subtitlesMargin;
        }
    };

    // The direction is decided from the words of all rows together, so that a single row in
    // another language does not turn its own order round.
    QStringList words;
    for (const auto& row : rows) {
        for (const auto& word : row->segments)
            words.append(word->substring);
    }
    const bool isRightToLeft = ::isRightToLeft(words);

    // Runs along with the rows, in the order in which the constructor collected them. The loop for
    // the width of the page only looks ahead; the iterator itself moves on by one for each row
    // placed.
    auto size = sizes.begin();
    for (const auto& page : data.subtitlePages) {
        double pageWidth = 0;
        for (std::size_t i = 0; i < page->subtitleRows.size(); ++i)
            pageWidth = std::max(pageWidth, scale * size[std::ptrdiff_t(i)].width);
        // At most two rows count. Five rows of 80 make a page 160 high, and the others lie below
        // its lower edge.
        const double pageHeight = rowHeight * double(std::min(page->subtitleRows.size(), visibleRows));
        data.subtitlePageFrames[page->id] = {aligned(subtitlesBox.width, pageWidth, subtitlesMargin),
                                             (subtitlesBox.height - pageHeight) / 2, pageWidth, pageHeight};
        double y = 0;
        for (const auto& row : page->subtitleRows) {
            const double width = scale * (size++)->width;
            data.subtitleRowFrames[row->id] = {aligned(pageWidth, width, 0), y, width, rowHeight};
            place(fromLeftToRight(row->segments, isRightToLeft), 0, scale);
            // The next row begins higher by the scaled overlap: with lines of 100, a scale of 0.2
            // and an overlap of 10, rows begin at 0, 18 and 36.
            y += rowHeight - scale * line.overlap;
        }
    }
}

// One line that may be much longer than the box: it moves.
void Layout::creepingLine() {
    // Rows without pictures are left out, so the value stays infinite only when no row has a
    // height.
    double lowest = HUGE_VAL;
    for (const CGSize& size : sizes) {
        if (size.height > 0) lowest = std::min(lowest, size.height);
    }
    // Comes before anything else, since the first page and the first row are used below without a
    // test.
    if (rows.empty()) return;
    if (!std::isfinite(lowest)) return fillBox();

    const Line line = this->line(lowest);
    // The line takes up half of the usable height. Its width plays no part in the scale.
    const double scale = usableHeight / line.height / 2;
    const bool hasPictures = as<ImageFontModel>(element.generator->model) != nullptr;
    const double rowHeight = element.rowHeight = scale * (line.height - (hasPictures ? line.overlap : 0));
    const CGSize size{subtitlesBox.width, rowHeight};
    // Just the first page and the first row get frames, both as wide as the box. So the pages have
    // to be broken for this effect before they are laid out with it.
    data.subtitlePageFrames[data.subtitlePages.front()->id] = {{0, (subtitlesBox.height - rowHeight) / 2}, size};
    data.subtitleRowFrames[rows.front()->id] = {{}, size};
    std::vector<Ref<SubtitleSegment>> all;
    for (const auto& row : rows)
        all.insert(all.end(), row->segments.begin(), row->segments.end());
    // The words of all rows stand in one line, in the order of the rows, and may run far beyond
    // the right edge.
    place(all, subtitlesMargin, scale);
}

// Nothing can be seen, but everything has a place.
void Layout::fillBox() const {
    // Stands in where there is no size to scale by, so that later lookups by id still find a
    // frame.
    const CGRect box({}, subtitlesBox);
    for (const auto& page : data.subtitlePages)
        data.subtitlePageFrames[page->id] = box;
    for (const auto& row : rows) {
        data.subtitleRowFrames[row->id] = box;
        for (const auto& segment : row->segments)
            data.subtitleFrames[segment->id] = box;
    }
}

// Without a colour: that comes from the style.
void setUpSubtitleGenerator(EditorPreviewModel& element) {
    const auto item = as<Font>(element.item.get());
    // A copy, because the tint is taken away next and the item of the element has to keep its own.
    const auto font = item ? item->copy() : make<Font>();
    font->tintColor = std::nullopt;
    element.generator = makeImageCreator(font);
    if (as<ImageFontModel>(element.generator->model)) element.generator->letterSize = 100;
    element.generator->customTextInset = 0;
}

// Letters that move stand still.
Ref<UIImage> picture(const EditorPreviewModel& element, const QString& text) {
    const NSAttributedString word = attributedText(element, text);
    const auto letters = as<StaticImageCreator>(element.generator);
    // The qualified call goes past any override, so a creator derived from StaticImageCreator
    // draws its still picture here.
    return letters ? letters->StaticImageCreator::makeImage(word, false) : element.generator->makeImage(word, false);
}

} // namespace

// Needed when something changes that the caches do not know by text or id, such as the font. With
// the remembered texts gone, the next prepareSubtitleImages sets up a new generator and reports
// the segments as changed, so their layers are made anew. Until then there is no generator to lay
// out with.
void clearSubtitleCaches(EditorPreviewModel& element) {
    element.generator = nullptr;
    SubtitlesData& data = *element.subtitlesData();
    data.subtitleImages.clear();
    data.subtitleID.clear();
    data.subtitleWidthCache.clear();
    data.subtitleWhitespaceCache.clear();
}

// Brings the pictures up to date and returns the ids of segments whose text or picture is new.
// Segments with the same text share one picture, as the key is the text and not the id.
std::vector<QString> prepareSubtitleImages(EditorPreviewModel& element, const Subtitles& subtitles) {
    if (!element.generator) setUpSubtitleGenerator(element);
    SubtitlesData& data = *element.subtitlesData();
    std::set<SubtitlesTextCache> used;
    std::vector<QString> changed;
    for (const auto& segment : subtitles.segments) {
        const SubtitlesTextCache key{segment->substring, false};
        used.insert(key);
        const auto [image, isNew] = data.subtitleImages.try_emplace(key);
        if (isNew) image->second = picture(element, key.text);
        QString& text = data.subtitleID[segment->id];
        // Both tests are needed: a picture can be there already through another segment with the
        // same text, while this segment had a different one.
        if (!isNew && text == key.text) continue;
        text = key.text;
        changed.push_back(segment->id);
        data.subtitleWidthCache.erase(segment->id);
        // Its keys join the ids of two neighbours, so the whole cache goes instead of a search for
        // the pairs with this word.
        data.subtitleWhitespaceCache.clear();
    }
    // Comes after the loop, so that a text that only moved to another segment keeps its picture.
    std::erase_if(data.subtitleImages, [&](const auto& entry) { return !used.contains(entry.first); });
    return changed;
}

// Chooses the source of the rows by effect, then groups them into pages under the limit of
// maximumRows. The frames do not follow by themselves: layoutSubtitles has to run afterwards.
void breakSubtitles(EditorPreviewModel& element, const Subtitles& subtitles) {
    SubtitlesData& data = *element.subtitlesData();
    const Effect effect = subtitles.style->animationEffect;
    data.subtitleRows = takingTurns(effect == Effect::word           ? subtitles.rowsPerSegment()
                                    : effect == Effect::creepingLine ? subtitles.singleRow()
                                                                     : subtitles.rows());
    data.subtitlePages = makeSubtitlesPages(data.subtitleRows, maximumRows(effect));
}

void layoutSubtitles(EditorPreviewModel& element, SubtitlesAnimationEffect effect) {
    SubtitlesData& data = *element.subtitlesData();
    // Cleared first, so that ids that are gone leave no old places behind.
    data.subtitleFrames.clear();
    data.subtitleRowFrames.clear();
    data.subtitlePageFrames.clear();
    Layout layout(element);
    if (effect == Effect::creepingLine) {
        layout.creepingLine();
    } else {
        layout.pages();
    }
}

// The point about which words and pages are scaled or turned, taken from the alignment of the
// text. It is asked for again at each layout, so a new alignment reaches the pages then.
CGPoint subtitlesAnchor(const EditorPreviewModel& element, const Subtitles& subtitles) {
    return subtitles.rowAnchorPoint(int(alignment(element)));
}
