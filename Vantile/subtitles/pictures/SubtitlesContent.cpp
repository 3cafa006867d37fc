/*
 * Turns the rows and pages worked out by the layout into a tree of layers. A rebuild prepares
 * pictures and word layers, breaks the words into pages, then calls relayout, which computes
 * frames and animations and hangs the words into new rows and pages. The word layers live on in a
 * map between calls. At each level, long lists are grouped under layers that are hidden outside
 * their time.
 */
#include "Vantile/subtitles/pictures/SubtitlesContent.h"

#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/document/SubtitlesData.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/SubtitleStyleInfo.h"
#include "Vantile/subtitles/model/Subtitles.h"
#include "Vantile/subtitles/pictures/SubtitleAnimations.h"
#include "Vantile/subtitles/pictures/SubtitlesLayout.h"

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

namespace {

// An unknown id gives a default entry: an empty frame, or animations that are null and so leave a
// layer still.
template <class Entry>
Entry entry(const std::map<QString, Entry>& entries, const QString& id) {
    const auto found = entries.find(id);
    return found != entries.end() ? found->second : Entry();
}

// When a layer comes and goes, as its animation says.
struct Presence {
    double from;
    double to;
    double duration;
};

// Reads the group that replaceAnimation stored under this key and takes the first opacity
// animation in it. The second key time is taken as the start and the last but one as the end: key
// times 0, 0.2, 0.5, 1 over 10 seconds give 2 to 5. So there must be at least two key times.
// Without such an animation there is no answer, and the layer stays outside the chapters.
std::optional<Presence> presence(const CALayer& layer) {
    const auto group = as<const CAAnimationGroup>(layer.animation(u"animation"_s));
    if (!group) return std::nullopt;
    for (const auto& each : group->animations) {
        const auto fading = as<CAKeyframeAnimation>(each);
        if (!fading || fading->keyPath() != u"opacity") continue;
        const double duration = fading->duration;
        return Presence{fading->keyTimes[1] * duration, fading->keyTimes.rbegin()[1] * duration, duration};
    }
    return std::nullopt;
}

void showDuring(CALayer& layer, const Presence& presence) {
    CAKeyframeAnimation gate(u"opacity"_s);
    gate.values = {0, 1, 0, 0};
    gate.keyTimes = {0, presence.from / presence.duration, presence.to / presence.duration, 1};
    // Discrete steps jump between 0 and 1, so that the chapter adds no fading of its own to that
    // of its layers.
    gate.calculationMode = CAAnimationCalculationMode::discrete;
    // Core Animation takes a begin time of plain zero as the current time, so this constant stands
    // for the real beginning.
    gate.beginTime = AVCoreAnimationBeginTimeAtZero;
    gate.duration = presence.duration;
    gate.fillMode = CAMediaTimingFillMode::forwards;
    gate.isRemovedOnCompletion = false;
    layer.add(gate, u"animation"_s);
}

// What comes one after the other is kept in chapters. Of those that are not on, nothing has to be worked out: so a
// frame of a long film costs no more than one of a short film.
void addInChapters(CALayer& parent, const std::vector<Ref<CALayer>>& layers) {
    constexpr std::size_t few = 8;
    // The square root balances the number of chapters against their length: 100 layers make 10
    // chapters of 10. Where it is used there are more than 8 layers, so it is at least 3 and the
    // remainder below is defined.
    const auto length = std::size_t(std::sqrt(double(layers.size())));
    Ref<CALayer> chapter;
    std::optional<Presence> whole;
    for (std::size_t i = 0; i < layers.size(); ++i) {
        const auto own = presence(*layers[i]);
        if (layers.size() <= few || !own) {
            parent.addSublayer(layers[i]);
            continue;
        }
        if (i % length == 0 || !chapter) {
            chapter = make<CALayer>();
            parent.addSublayer(chapter);
            whole = own;
        }
        chapter->addSublayer(layers[i]);
        // The chapter must cover each of its layers: 2 to 5 and 4 to 9 give 2 to 9. The gate is
        // set again after each layer, and the new one replaces the old under the same key.
        whole = Presence{std::min(whole->from, own->from), std::max(whole->to, own->to), own->duration};
        showDuring(*chapter, *whole);
    }
}

} // namespace

SubtitlesContent::SubtitlesContent() {
    setFrame({{}, subtitlesBox});
}

// The order matters: the first step creates the generator and the pictures, the second the pages,
// and relayout measures with both. Without subtitles the layers stay as they are.
void SubtitlesContent::rebuild(EditorPreviewModel& element) {
    const Ref<Subtitles> subtitles = element.additionalInfo->subtitles;
    if (!subtitles) return;
    updateWords(element, *subtitles);
    breakSubtitles(element, *subtitles);
    relayout(element);
}

void SubtitlesContent::updateWords(EditorPreviewModel& element, const Subtitles& subtitles) {
    // The picture of a layer is constant, so a changed word loses its layer here and gets a new
    // one below.
    for (const QString& id : prepareSubtitleImages(element, subtitles))
        subtitleLayers.erase(id);
    const auto& images = element.subtitlesData()->subtitleImages;
    const CGPoint anchor = subtitlesAnchor(element, subtitles);
    decltype(subtitleLayers) layers;
    for (const auto& segment : subtitles.segments) {
        const Ref<UIImage>& image = images.at({segment->substring, false});
        // White space has none.
        if (!image) continue;
        const auto known = subtitleLayers.find(segment->id);
        const auto layer = known != subtitleLayers.end()
                               ? known->second
                               : make<SubtitleLayer>(image, segment->substring->isRightToLeft());
        // The anchor comes before the frame that relayout sets, since a later change of the anchor
        // would shift the layer.
        layer->setAnchorPoint(anchor);
        layer->setTint(subtitles.style->baseColor.get());
        layer->setGlassiness(subtitles.style->glassinessInfo);
        layers[segment->id] = layer;
    }
    // Layers of segments that are gone were not carried over, and end here.
    subtitleLayers = std::move(layers);
}

void SubtitlesContent::relayout(EditorPreviewModel& element) {
    const Ref<Subtitles> subtitles = element.additionalInfo->subtitles;
    if (!subtitles) return;
    layoutSubtitles(element, subtitles->style->animationEffect);
    const SubtitlesData& data = *element.subtitlesData();
    // The frames must be there already, as the animations are made from words that are laid out.
    const SubtitleAnimations animations = subtitleAnimations(element, *subtitles);
    const CGPoint anchor = subtitlesAnchor(element, *subtitles);

    std::vector<Ref<CALayer>> pages;
    for (const auto& page : data.subtitlePages) {
        std::vector<Ref<CALayer>> rows;
        for (const auto& row : page->subtitleRows) {
            std::vector<Ref<CALayer>> words;
            for (const auto& segment : row->segments) {
                const auto word = subtitleLayers.find(segment->id);
                if (word == subtitleLayers.end()) continue;
                word->second->setFrame(entry(data.subtitleFrames, segment->id));
                word->second->apply(entry(animations.segments, segment->id));
                words.push_back(word->second);
            }
            const auto layer = make<SubtitleRowLayer>();
            layer->setFrame(entry(data.subtitleRowFrames, row->id));
            layer->apply(entry(animations.rows, row->id));
            // Comes after the words got their animations, because the chapters read their times
            // from them.
            addInChapters(*layer, words);
            rows.push_back(layer);
        }
        const auto layer = make<CALayer>();
        layer->setAnchorPoint(anchor);
        layer->setFrame(entry(data.subtitlePageFrames, page->id));
        replaceAnimation(*layer, entry(animations.pages, page->id));
        addInChapters(*layer, rows);
        pages.push_back(layer);
    }
    // Goes through a copy, since each removal changes the list of sublayers itself.
    for (const Ref<CALayer>& chapter : std::vector(sublayers()))
        chapter->removeFromSuperlayer();
    addInChapters(*this, pages);
    // Around it the time begins with the element.
    setTimeOffset(element.additionalInfo->startTime->seconds());
}

void SubtitlesContent::setTint(const Gradient& tint) {
    for (const auto& [id, layer] : subtitleLayers)
        layer->setTint(tint);
}

void SubtitlesContent::setGlassiness(const Ref<GlassinessInfo>& info) {
    for (const auto& [id, layer] : subtitleLayers)
        layer->setGlassiness(info);
}
