#include "Vantile/subtitles/pictures/SubtitleAnimations.h"

#include "PellamFoundation/Timing.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/document/SubtitlesData.h"
#include "Vantile/items/SubtitleStyleInfo.h"
#include "Vantile/subtitles/model/Subtitles.h"
#include "Vantile/subtitles/pictures/SubtitlesLayout.h"
#include "platform/foundation/Text.h"

#include <algorithm>
#include <span>

namespace {

using Effect = SubtitlesAnimationEffect;
using Animations = std::vector<Ref<CAAnimation>>;

// In seconds. A cut takes less than any picture of a film.
constexpr double cut = 0.001;
constexpr double fade = 0.2;

// Whether somebody who speaks until then and again from there only takes a breath. After a longer silence captions
// begin anew: what was said before would stay over clips in which nobody speaks.
constexpr double longPause = 2;
bool goesOn(double end, double start) {
    return start - end < longPause;
}

// Whether another clip says it. What was said before has no place over that one.
bool beginsClip(const SubtitlesRow& row, const SubtitlesRow& before) {
    const SubtitleSegment &word = *row.segments.front(), &last = *before.segments.back();
    const bool isKnown = !word.clipID.isEmpty() && !last.clipID.isEmpty();
    return isKnown && word.clipID != last.clipID && word.breakMode == SubtitleSegmentBreakMode::breakPage;
}

const std::vector<CAMediaTimingFunction> cubic{CAMediaTimingFunction::linear(), easeOutCubic,
                                               CAMediaTimingFunction::linear(), easeInCubic,
                                               CAMediaTimingFunction::linear()};
const std::vector<CAMediaTimingFunction> quad{CAMediaTimingFunction::linear(), easeOutQuad,
                                              CAMediaTimingFunction::linear(), easeInQuad,
                                              CAMediaTimingFunction::linear()};

struct PageTimes {
    double start = 0;
    double end = 0;
};

// When a row begins, and when the next one and the one after that do, or else a silence does.
struct RowTimes {
    double start;
    double next;
    double afterNext;
};

class Recipe {
public:
    Recipe(EditorPreviewModel& element, const Subtitles& subtitles);

    SubtitleAnimations animations() const;

private:
    using Values = std::vector<AnimationValue>;
    using Timing = std::vector<CAMediaTimingFunction>;

    // Before the first time the first value holds, after the last time the last one. With a transition, each time is
    // the middle of a change to the next value, of which there is one more. A cut is over by then, though a playhead
    // that stands there only does so to the millisecond.
    Ref<CAKeyframeAnimation> keyframes(const char* keyPath, const std::vector<double>& times, const Values& values,
                                       double transition, const Timing& timing = {}) const;
    Ref<CAAnimationGroup> group(Animations animations) const;
    // What is only a flash still has to come before it goes.
    Ref<CAAnimation> opacity(double start, double end, double transition) const {
        return keyframes("opacity", {start, std::max(end, start + transition)}, {0, 1, 0}, transition, cubic);
    }
    void addScale(Animations& animations, const std::vector<double>& times, const Values& values,
                  double transition) const;

    void addPages(SubtitleAnimations& result) const;
    Animations page(std::size_t index, const CGRect& frame) const;
    Animations lyricsPage(std::size_t index, const CGRect& frame) const;
    void addRows(SubtitleAnimations& result) const;
    Animations row(const SubtitlesPage& page, std::size_t index, const RowTimes& times) const;
    void addSegments(SubtitleAnimations& result) const;
    SubtitleLayerAnimation segment(const SubtitlesRow& row, const SubtitleSegment& segment, double gone) const;
    using PlacedWord = std::pair<Ref<SubtitleSegment>, CGRect>;
    void addCreeping(SubtitleAnimations& result) const;
    void addCreeping(SubtitleAnimations& result, std::span<const PlacedWord> words) const;

    static PageTimes times(const SubtitlesPage& page);
    double middleOfLine(const SubtitlesPage& page, std::size_t line) const;

    const SubtitlesData& data;
    const std::vector<Ref<SubtitlesPage>>& pages;
    const SubtitleStyleInfo& style;
    const Effect effect;
    const bool hasLyrics;
    const double rowHeight;
    // In parts of the width, where a page and its words have their position.
    const double anchor;
    // Of all animations: as long as the film, or longer.
    double duration;
    std::vector<Ref<SubtitlesRow>> rows;
    std::vector<RowTimes> rowTimes;
};

Recipe::Recipe(EditorPreviewModel& element, const Subtitles& subtitles)
    : data(*element.subtitlesData())
    , pages(data.subtitlePages)
    , style(*subtitles.style.get())
    , effect(style.animationEffect)
    , hasLyrics(effect == Effect::lyrics || effect == Effect::lyrics_extended)
    , rowHeight(element.rowHeight)
    , anchor(subtitlesAnchor(element, subtitles).x)
    , duration(std::max(300.0, subtitles.videoDuration)) {
    for (const auto& page : pages)
        rows.insert(rows.end(), page->subtitleRows.begin(), page->subtitleRows.end());
    // The row that takes the place of this one, or the silence after it.
    const auto next = [&](std::size_t i) {
        const double end = rows[i]->endTimestamp;
        const bool isFollowed = i + 1 < rows.size() && goesOn(end, rows[i + 1]->startTimestamp);
        return isFollowed ? std::pair(i + 1, rows[i + 1]->startTimestamp) : std::pair(i, end + fade);
    };
    for (std::size_t i = 0; i < rows.size(); ++i) {
        const auto [following, start] = next(i);
        // Large letters need the room of both.
        const bool isAlone = following > i && (rows[following]->supersize || beginsClip(*rows[following], *rows[i]));
        rowTimes.push_back({rows[i]->startTimestamp, start, isAlone ? start + fade : next(following).second});
        duration = std::max(duration, rows[i]->endTimestamp + longPause + fade);
    }
}

Ref<CAKeyframeAnimation> Recipe::keyframes(const char* keyPath, const std::vector<double>& times, const Values& values,
                                           double transition, const Timing& timing) const {
    auto animation = make<CAKeyframeAnimation>(QString::fromLatin1(keyPath));
    const auto add = [&](double time, const AnimationValue& value) {
        animation->keyTimes.push_back(std::max(time / duration, 0.0));
        animation->values.push_back(value);
    };
    add(0, values.front());
    const double after = transition > cut ? transition / 2 : -cut / 2;
    for (std::size_t i = 0; i < times.size(); ++i) {
        add(times[i] + after - transition, values[i]);
        if (transition > 0) add(times[i] + after, values[i + 1]);
    }
    add(duration, values.back());
    // What begins with the film belongs to its first picture.
    if (transition == cut && times.front() < cut) std::fill_n(animation->values.begin(), 2, values[1]);
    animation->timingFunctions = timing;
    animation->beginTime = AVCoreAnimationBeginTimeAtZero;
    animation->duration = duration;
    animation->fillMode = CAMediaTimingFillMode::forwards;
    animation->isRemovedOnCompletion = false;
    return animation;
}

Ref<CAAnimationGroup> Recipe::group(Animations animations) const {
    auto group = make<CAAnimationGroup>();
    group->animations = std::move(animations);
    group->beginTime = AVCoreAnimationBeginTimeAtZero;
    group->duration = duration;
    group->fillMode = CAMediaTimingFillMode::forwards;
    group->isRemovedOnCompletion = false;
    return group;
}

void Recipe::addScale(Animations& animations, const std::vector<double>& times, const Values& values,
                      double transition) const {
    for (const char* keyPath : {"transform.scale.x", "transform.scale.y"})
        animations.push_back(keyframes(keyPath, times, values, transition, cubic));
}

SubtitleAnimations Recipe::animations() const {
    SubtitleAnimations result;
    addPages(result);
    if (effect == Effect::words || effect == Effect::line || effect == Effect::twoLinesUpDown) addRows(result);
    addSegments(result);
    if (effect == Effect::creepingLine) addCreeping(result);
    return result;
}

// Pages

PageTimes Recipe::times(const SubtitlesPage& page) {
    if (page.subtitleRows.empty()) return {};
    return {page.subtitleRows.front()->startTimestamp, page.subtitleRows.back()->endTimestamp};
}

void Recipe::addPages(SubtitleAnimations& result) const {
    for (std::size_t i = 0; i < pages.size(); ++i) {
        const auto frame = data.subtitlePageFrames.find(pages[i]->id);
        if (frame == data.subtitlePageFrames.end()) continue;
        result.pages[pages[i]->id] = group(hasLyrics ? lyricsPage(i, frame->second) : page(i, frame->second));
    }
}

Animations Recipe::page(std::size_t index, const CGRect& frame) const {
    const auto [start, end] = times(*pages[index]);
    const double x = frame.minX() + anchor * frame.width(), width = subtitlesBox.width;
    const double below = 3 * rowHeight + subtitlesBox.height / 2;
    switch (effect) {
    case Effect::oneLine:
    case Effect::twoLines:
    case Effect::twoLinesUpDown:
        return {opacity(start, end, fade)};
    case Effect::twoLinesLeft:
        return {opacity(start, end, fade),
                keyframes("position.x", {start, end}, {x - width, x, x + width}, fade, cubic)};
    case Effect::twoLinesRight:
        return {opacity(start, end, fade),
                keyframes("position.x", {start, end}, {x + width, x, x - width}, fade, cubic)};
    case Effect::twoLinesDown:
        return {opacity(start, end, fade),
                keyframes("position.y", {start, end}, {below, frame.midY(), below}, fade, quad)};
    // One page for the whole film. Its rows and words come and go by themselves, the last ones after its end.
    case Effect::words:
    case Effect::line:
    case Effect::creepingLine:
        return {};
    default:
        return {opacity(start, end, cut)};
    }
}

// Rises into its place and on. Small, the one before and the one after can be seen, too.
Animations Recipe::lyricsPage(std::size_t index, const CGRect& frame) const {
    const auto [start, end] = times(*pages[index]);
    double seen = start, gone = end;
    if (effect == Effect::lyrics_extended) {
        const PageTimes before = index > 0 ? times(*pages[index - 1]) : PageTimes();
        const PageTimes next = index + 1 < pages.size() ? times(*pages[index + 1]) : PageTimes();
        seen = index > 0 && goesOn(before.end, start) ? before.start : start - 1;
        gone = index + 1 < pages.size() && goesOn(end, next.start) ? next.end : end + 1;
    }
    const double middle = subtitlesBox.height / 2, way = 2 * rowHeight;
    Animations animations{opacity(seen, gone, fade), keyframes("position.y", {start, end},
                                                               {middle + way, frame.midY(), middle - way}, fade, quad)};
    addScale(animations, {start - fade / 2, start + fade / 2, end - fade / 2, end + fade / 2}, {0.5, 1, 1, 0.5}, 0);
    return animations;
}

// Rows

// From the top of the page.
double Recipe::middleOfLine(const SubtitlesPage& page, std::size_t line) const {
    const auto& row = page.subtitleRows[std::min(line, page.subtitleRows.size() - 1)];
    const auto frame = data.subtitleRowFrames.find(row->id);
    return frame == data.subtitleRowFrames.end() ? 0 : frame->second.midY();
}

void Recipe::addRows(SubtitleAnimations& result) const {
    auto times = rowTimes.begin();
    for (const auto& page : pages) {
        for (std::size_t i = 0; i < page->subtitleRows.size(); ++i)
            result.rows[page->subtitleRows[i]->id].baseAnimation = group(row(*page, i, *times++));
    }
}

Animations Recipe::row(const SubtitlesPage& page, std::size_t index, const RowTimes& times) const {
    if (effect == Effect::twoLinesUpDown) {
        const auto [start, end] = Recipe::times(page);
        const double y = middleOfLine(page, index), outside = y + (index % 2 ? 3 : -3) * rowHeight;
        return {keyframes("position.y", {start, end}, {outside, y, outside}, fade, quad)};
    }
    // Begins on the second line and moves to the first one with the next row. Large letters have both for themselves:
    // on a wide page they would stand on its foot.
    const double first = middleOfLine(page, 0), second = middleOfLine(page, 1);
    const double begins = page.subtitleRows[index]->supersize ? (first + second) / 2 : second;
    // Where the words come and go by themselves, the row is there a little longer than they are.
    return {effect == Effect::line ? opacity(times.start, times.afterNext - fade, fade)
                                   : opacity(times.start - fade, times.afterNext + fade, cut),
            keyframes("position.y", {times.next, times.afterNext}, {begins, first, first}, fade, quad)};
}

// Words

void Recipe::addSegments(SubtitleAnimations& result) const {
    for (std::size_t i = 0; i < rows.size(); ++i) {
        for (const auto& each : rows[i]->segments)
            result.segments[each->id] = segment(*rows[i], *each, rowTimes[i].afterNext);
    }
}

SubtitleLayerAnimation Recipe::segment(const SubtitlesRow& row, const SubtitleSegment& segment, double gone) const {
    // While its row is there.
    const bool isAlone = row.segments.size() == 1;
    const double first = row.startTimestamp, last = std::max(first, row.endTimestamp);
    const double start = isAlone ? first : std::clamp(segment.timestamp, first, last);
    const double end = isAlone ? last : std::clamp(segment.endTimestamp, start, last);
    SubtitleLayerAnimation result;
    if (style.highlightBackgroundActiveWord) {
        const UIColor color = style.activeWordBackgroundColor->color;
        result.backgroundAnimation = group(
            {keyframes("backgroundColor", {start, end}, {UIColor::clear(), color, UIColor::clear()}, cut, cubic)});
    }

    const auto frame = data.subtitleFrames.find(segment.id);
    const CGSize size = frame == data.subtitleFrames.end() ? CGSize() : frame->second.size;
    Animations base;
    if (segment.supersize && effect != Effect::creepingLine) {
        const double room = subtitlesBox.width - 2 * subtitlesMargin;
        addScale(base, {start, end}, {1, size.width > 0 ? std::clamp(room / size.width, 1.0, 1.5) : 1, 1}, fade);
    }
    if (hasLyrics) {
        const std::vector<double> times{start, end + 0.75};
        // From wherever its place in the row is.
        const auto lift = keyframes("position.y", times, {0, -3}, 0, quad);
        lift->isAdditive = true;
        base.push_back(lift);
        if (!segment.supersize) addScale(base, times, {1, 1.02}, 0);

        const auto triangle = [](CGPoint one, CGPoint other, CGPoint third) {
            CGPath path;
            path.move(one);
            path.addLine(other);
            path.addLine(third);
            path.closeSubpath();
            return path;
        };
        CGPath left = triangle({0, size.height / 2}, {0, 0}, {0, size.height});
        CGPath right = triangle({size.width / 2, size.height / 2}, {size.width, 0}, {size.width, size.height});
        if (segment.substring->isRightToLeft()) std::swap(left, right);
        result.shadowAnimation =
            group({keyframes("shadowOpacity", {start, (start + end) / 2, end + 0.2}, {0, 1, 0.1}, 0),
                   keyframes("shadowPath", {start, end}, {left, right, CGPath()}, 0)});
    }
    if (!base.empty()) result.baseAnimation = group(std::move(base));
    if (effect == Effect::words) result.contentAnimation = group({opacity(start, gone - fade, fade)});

    const UIColor color = (segment.emphasize ? style.emphasisColor : style.baseColor)->color;
    const UIColor active = style.highlightActiveWord ? style.activeWordColor->color : color;
    const std::vector<UIColor> colors{active, color};
    // The first colour lies left of the word, or all over it.
    const std::vector<double> before{-0.05, 0}, over{1, 1.05};
    result.overlayAnimation = group({keyframes("colors", {start, end}, {colors, colors}, 0, cubic),
                                     hasLyrics ? keyframes("locations", {start, end}, {before, over}, 0)
                                               : keyframes("locations", {start, end}, {before, over, before}, cut)});
    return result;
}

void Recipe::addCreeping(SubtitleAnimations& result) const {
    std::vector<PlacedWord> placed;
    for (const auto& row : rows) {
        for (const auto& segment : row->segments) {
            const auto frame = data.subtitleFrames.find(segment->id);
            if (frame != data.subtitleFrames.end()) placed.emplace_back(segment, frame->second);
        }
    }
    for (auto first = placed.begin(); first != placed.end();) {
        auto last = std::adjacent_find(first, placed.end(), [](const PlacedWord& word, const PlacedWord& next) {
            return !goesOn(word.first->endTimestamp, next.first->timestamp);
        });
        if (last != placed.end()) ++last;
        addCreeping(result, {first, last});
        first = last;
    }
}

// They run through the box as fast as they are spoken, so that the first one leads.
void Recipe::addCreeping(SubtitleAnimations& result, std::span<const PlacedWord> words) const {
    const auto& [last, end] = words.back();
    const double first = words.front().first->timestamp, left = words.front().second.minX() - subtitlesMargin;
    // When the last word begins. A caption that somebody has written holds several.
    const double together = 1 + double(last->substring->count(u' '));
    const double spoken = last->endTimestamp - (last->endTimestamp - last->timestamp) / together - first;
    const double width = subtitlesBox.width, way = end.maxX() - left + end.width() / together + subtitlesMargin;
    // A short answer would rush past.
    constexpr double readable = 2;
    const double speed = way / std::max(spoken, readable * std::min(way / width, 1.0));
    // Before somebody speaks again.
    const double gone = last->endTimestamp + longPause;
    QStringList texts;
    for (const auto& [segment, frame] : words)
        texts.append(segment->substring);
    const bool isRightToLeft = ::isRightToLeft(texts);
    for (const auto& [segment, frame] : words) {
        const double start = first + (frame.minX() - left) / speed;
        const double whole = width + std::max(width, frame.width()), crossing = whole / speed;
        const Values places =
            isRightToLeft ? Values{-frame.width(), whole - frame.width()} : Values{width, width - whole};
        Animations animations{keyframes("position.x", {start, start + crossing}, places, 0),
                              opacity(start, std::min(start + crossing, gone), fade)};
        Ref<CAAnimation>& base = result.segments[segment->id].baseAnimation;
        if (const auto before = as<CAAnimationGroup>(base))
            animations.insert(animations.end(), before->animations.begin(), before->animations.end());
        base = group(std::move(animations));
    }
}

} // namespace

SubtitleAnimations subtitleAnimations(EditorPreviewModel& element, const Subtitles& subtitles) {
    return Recipe(element, subtitles).animations();
}
