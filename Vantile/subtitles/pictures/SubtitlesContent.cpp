#include "Vantile/subtitles/pictures/SubtitlesContent.h"

#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/document/SubtitlesData.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/SubtitleStyleInfo.h"
#include "Vantile/subtitles/model/Subtitles.h"
#include "Vantile/subtitles/pictures/SubtitleAnimations.h"
#include "Vantile/subtitles/pictures/SubtitlesLayout.h"

namespace {

// Both come by id; layers without an entry keep what they have.
template <class Layer, class Entry, class Apply>
void applyEach(const std::map<QString, Ref<Layer>>& layers, const std::map<QString, Entry>& entries, Apply apply) {
    for (const auto& [id, layer] : layers) {
        if (const auto entry = entries.find(id); entry != entries.end()) apply(*layer, entry->second);
    }
}

} // namespace

SubtitlesContent::SubtitlesContent() {
    setFrame({{}, subtitlesBox});
}

void SubtitlesContent::rebuild(EditorPreviewModel& element) {
    const Ref<Subtitles> subtitles = element.additionalInfo->subtitles;
    if (!subtitles) return;
    updateWords(element, *subtitles);
    breakSubtitles(element, *subtitles);
    updatePages(*element.subtitlesData(), subtitlesAnchor(element, *subtitles));
    relayout(element);
}

void SubtitlesContent::updateWords(EditorPreviewModel& element, const Subtitles& subtitles) {
    for (const QString& id : prepareSubtitleImages(element, subtitles))
        subtitleLayers.erase(id);
    const auto& images = element.subtitlesData()->subtitleImages;
    const CGPoint anchor = subtitlesAnchor(element, subtitles);
    ById<SubtitleLayer> layers;
    for (const auto& segment : subtitles.segments) {
        const Ref<UIImage>& image = images.at({segment->substring, false});
        // White space has none.
        if (!image) continue;
        const auto known = subtitleLayers.find(segment->id);
        const auto layer = known != subtitleLayers.end() ? known->second : make<SubtitleLayer>(image);
        layer->setAnchorPoint(anchor);
        layer->setTint(subtitles.style->baseColor.get());
        layer->setGlassiness(subtitles.style->glassinessInfo);
        layers[segment->id] = layer;
    }
    subtitleLayers = std::move(layers);
}

void SubtitlesContent::updatePages(const SubtitlesData& data, CGPoint anchor) {
    for (const auto& [id, page] : subtitlePageLayers)
        page->removeFromSuperlayer();
    subtitlePageLayers.clear();
    subtitleRowLayers.clear();
    for (const auto& page : data.subtitlePages) {
        const auto pageLayer = subtitlePageLayers[page->id] = make<CALayer>();
        pageLayer->setAnchorPoint(anchor);
        for (const auto& row : page->subtitleRows) {
            const auto rowLayer = subtitleRowLayers[row->id] = make<SubtitleRowLayer>();
            for (const auto& segment : row->segments) {
                const auto word = subtitleLayers.find(segment->id);
                if (word != subtitleLayers.end()) rowLayer->addSublayer(word->second);
            }
            pageLayer->addSublayer(rowLayer);
        }
        addSublayer(pageLayer);
    }
}

void SubtitlesContent::relayout(EditorPreviewModel& element) {
    const Ref<Subtitles> subtitles = element.additionalInfo->subtitles;
    if (!subtitles) return;
    layoutSubtitles(element, subtitles->style->animationEffect);
    const SubtitlesData& data = *element.subtitlesData();
    const auto place = [](CALayer& layer, const CGRect& frame) { layer.setFrame(frame); };
    applyEach(subtitlePageLayers, data.subtitlePageFrames, place);
    applyEach(subtitleRowLayers, data.subtitleRowFrames, place);
    applyEach(subtitleLayers, data.subtitleFrames, place);

    const SubtitleAnimations animations = subtitleAnimations(element, *subtitles);
    const auto run = [](auto& layer, const auto& animation) { layer.apply(animation); };
    applyEach(subtitlePageLayers, animations.pages, replaceAnimation);
    applyEach(subtitleRowLayers, animations.rows, run);
    applyEach(subtitleLayers, animations.segments, run);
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
