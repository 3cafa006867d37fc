/*
 * Adds, selects and removes the elements of a page, changes its background, backdrop and
 * subtitles, and fits the times of elements to the film. An element lies both in a group below
 * rootGroup and in the flat list previewModels, and the two are changed together. Where undo is
 * registered here, that happens before the tree or the background changes. treeDidChange then
 * renews the snapshots and tells that the page is modified. fitTime goes by pageDuration, so
 * setBackground exchanges the clips before it calls it.
 */
#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/document/OverlayTimes.h"
#include "Vantile/document/PageSnapshot.h"
#include "Vantile/items/CollageInfo.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/ImageItem.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/SubtitleStyleInfo.h"
#include "Vantile/items/VideoItem.h"
#include "Vantile/subtitles/model/Subtitles.h"

#include <algorithm>

namespace {

// The item is tried as a photo and as a video; a missing background or another kind of item counts
// as no collage.
bool hasCollage(const Ref<EditorPreviewModel>& background) {
    const auto has = [](const auto& item) { return item && item->collageInfo; };
    return background && (has(as<ImageItem>(background->item.get())) || has(as<VideoItem>(background->item.get())));
}

} // namespace

void EditorModel::addModel(const Ref<EditorPreviewModel>& model, const Ref<EditorGroupModel>& group) {
    // Files and times are settled while the element is not yet on the page, so it appears there
    // complete.
    takeFiles(*model);
    fitTime(model);
    registerPageUndo();
    focusedModelID = model->id;
    (group ? group : rootGroup.get())->addModel(model, 0, true);
    previewModels.modify([&](auto& models) { models.push_back(model); });
    treeDidChange();
}

void EditorModel::select(const QString& id) {
    // Cleared first, so that selecting the element that is already in focus still passes through a
    // change.
    focusedModelID = std::nullopt;
    focusedModelID = id;
}

void EditorModel::removeModel(const Ref<EditorPreviewModel>& model) {
    // What lies behind the others can be selected, too.
    if (model == backgroundModel.get()) return setBackground(nullptr);
    if (model == backdropModel.get()) return setBackdropModel(nullptr);
    registerPageUndo();
    // The element may be in no group; it is taken from the flat list all the same.
    if (const auto group = groupWith(model->id)) group->removeChild(model->id);
    previewModels.modify(
        [&](auto& models) { std::erase_if(models, [&](const auto& each) { return *each == *model; }); });
    treeDidChange();
}

void EditorModel::treeDidChange() {
    // Folders first: the root's snapshot has those of them.
    for (const auto& group : rootGroup->allGroups())
        group->renewSnapshots();
    rootGroup->renewSnapshots();
    previewModelsDidChange();
    rootGroup->treeModified = true;
    isModified.send(true);
}

// Replaces all clips by the one video given, or by none for a photo or null, and brings the times
// of the other elements in line with the new duration.
void EditorModel::setBackground(const Ref<EditorPreviewModel>& model) {
    // Who made a collage has chosen its shape.
    if (canvasType == CanvasType::original && hasCollage(backgroundModel) && !hasCollage(model))
        restoreCanvas(nearestCanvas(aspectRatio()), customCanvasSize);
    // Asked before the film and the times change, because afterwards it could not be told who had
    // filled the old film.
    const std::vector<Ref<EditorPreviewModel>> lasting = alwaysSeen(*this);
    // The other elements change as well.
    registerPageUndo();
    registerBackgroundUndo(backgroundModel ? backgroundModel->makeSnapshot()->currentVersion() : nullptr);
    // As on a new page: what begins with the film is seen from the start. Its player asks for the time at once.
    currentTime = CMTime(1, 1000);
    showBackground(model);
    const auto video = model ? as<VideoItem>(model->item.get()) : nullptr;
    // Must come before the calls of fitTime and pageDuration below, which would else go by the old
    // film.
    videoClips.clear();
    if (video) videoClips.push_back(video);
    clipsChanged.send();
    fitBackground(aspectRatio());
    refreshBackgroundMedia();

    if (backdropModel) fitTime(backdropModel);
    for (const auto& each : previewModels.get())
        fitTime(each);
    const auto subtitles = subtitlesModel();
    if (video) {
        const CMTime duration = pageDuration();
        model->additionalInfo->endTime = duration;
        // fitTime only moves what ends too late. When a film of 10 seconds gives way to one of 20,
        // an element seen throughout would stop at 10 without this.
        for (const auto& each : lasting) {
            each->additionalInfo->startTime = CMTime::zero;
            each->additionalInfo->endTime = duration;
        }
        if (subtitles) subtitles->additionalInfo->endTime = duration;
        endWordsWithFilm(*this);
    } else {
        // Without a film there is no time for subtitles to follow, nor for animations to run in.
        if (subtitles) removeModel(subtitles);
        for (const auto& each : previewModels.get()) {
            ItemAdditionalInfo& settings = *each->additionalInfo.get();
            settings.animationIn = AnimationEffect::none;
            settings.animationOut = AnimationEffect::none;
            settings.animationLoop = AnimationEffect::none;
        }
    }
    focusedModelID = std::nullopt;
    previewModelsDidChange();
    isModified.send(true);
}

// Sets both references, which must name the same model. Undo, times and media are left to the
// caller.
void EditorModel::showBackground(const Ref<EditorPreviewModel>& model) {
    rootGroup->backgroundModel = model;
    backgroundModel = model;
}

void EditorModel::showBackdrop(const Ref<EditorPreviewModel>& model) {
    rootGroup->backdropModel = model;
    backdropModel = model;
}

void EditorModel::setBackdropModel(const Ref<EditorPreviewModel>& model) {
    registerBackdropUndo(backdropModel ? backdropModel->makeSnapshot()->currentVersion() : nullptr);
    if (model) {
        model->additionalInfo->startTime = CMTime::zero;
        model->additionalInfo->endTime = pageDuration();
        // Tells fitTime that these times count, so that it adjusts them instead of choosing new
        // ones.
        model->additionalInfo->timeInitialized = true;
    }
    showBackdrop(model);
    fitBackdrop(aspectRatio());
    previewModelsDidChange();
    isModified.send(true);
}

// New subtitles take over the element that is there, with its place and look; null removes it.
// Only without such an element is one made and placed.
void EditorModel::setSubtitles(const Ref<Subtitles>& subtitles) {
    if (const auto model = subtitlesModel()) {
        if (subtitles) {
            model->additionalInfo->subtitles = subtitles;
        } else {
            removeModel(model);
        }
        return;
    }
    if (!subtitles) return;

    const CGSize canvas = editorFrame->size;
    // The frame may have no size yet, and then the page's own ratio is used.
    const double ratio = canvas.width > 0 && canvas.height > 0 ? canvas.width / canvas.height : aspectRatio();
    const double height = ratio / 3.33;
    // On a wide page, too, they keep to the lower third, as far as two rows of the largest letters have room there.
    constexpr double highestMiddle = 0.82, lowestFoot = 0.95;
    const double lowestMiddle = lowestFoot - Subtitles::heightOfRows / 2 * height;
    // The box is as wide as the page and its height is a fraction of the page's. At a ratio of
    // 0.5625 the height is about 0.169, and its middle lies at 0.831, so that it ends at 0.915.
    // The outer limit keeps the box from starting above 1 - height * 1.5.
    const double middle = std::max(1 - height, std::min(highestMiddle, lowestMiddle));
    const auto settings = make<ItemAdditionalInfo>();
    settings->subtitles = subtitles;
    subtitles->style->dress(*settings);
    addModel(make<EditorPreviewModel>(subtitles->style->font.get(), settings, CATransform3D(),
                                      CGRect(0, middle - height / 2, 1, height)));
}

void EditorModel::fitTime(const Ref<EditorPreviewModel>& model) {
    ItemAdditionalInfo& settings = *model->additionalInfo.get();
    const auto setTimes = [&](CMTime start, CMTime end) {
        // Unchanged times are not assigned again, so nobody hears of a change that is none.
        if (settings.startTime != start) settings.startTime = start;
        if (settings.endTime != end) settings.endTime = end;
    };
    const CMTime duration = pageDuration();
    if (duration <= CMTime::zero) {
        // First, because whoever hears of the times asks whether they count.
        settings.timeInitialized = false;
        setTimes(CMTime::zero, CMTime::zero);
    } else if (settings.timeInitialized) {
        // The length is kept if it fits: an element from 7 to 9 seconds moves to 6 to 8 in a film
        // of 8. One longer than the film starts at zero and is cut.
        if (settings.endTime > duration)
            setTimes(std::max(CMTime::zero, duration - (settings.endTime.get() - settings.startTime.get())), duration);
    } else {
        const bool isAlwaysSeen = settings.subtitles || (backdropModel && *model == *backdropModel.get());
        if (isAlwaysSeen) {
            setTimes(CMTime::zero, duration);
        } else {
            // Whoever has just watched the film to its end wants to see the new element, too.
            const CMTime length{3000, 1000}, least{1000, 1000}, now = currentTime, left = duration - now;
            const auto clip = clipSeenLast();
            // At 9.5 of 10 seconds the element gets 7 to 10. The second condition keeps a very
            // short film, watched from its start, out of this case.
            if (left < least && left < now) {
                setTimes(std::max(CMTime::zero, duration - length), duration);
            } else if (clip) {
                // What reaches the next clip would grow with each clip that is put in between.
                const CMTime end = CMTime::fromSeconds(clip->end, 1000), moment{1, 1000};
                // In a clip from 4 to 9 seconds this gives 6 to 8.999; in one from 4 to 6 it gives
                // 4 to 5.999, as the element must not begin before the clip.
                setTimes(std::max(CMTime::fromSeconds(clip->start, 1000), end - length), end - moment);
            } else {
                setTimes(now, std::min(duration, now + length));
            }
        }
        // From now on the times are only moved or cut. A page that loses its duration clears this
        // again, so the next film gets freshly chosen times.
        settings.timeInitialized = true;
    }
}
