#include "tests/document/ClipPage.h"

#include "Vantile/document/ClipTrim.h"
#include "Vantile/items/Drawing.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/subtitles/model/Subtitles.h"
#include "Vantile/video/model/CurveSpeedPreset.h"
#include "platform/foundation/RawValue.h"
#include "platform/foundation/UUID.h"

using namespace Qt::StringLiterals;

namespace {

constexpr double filmLength = 12;

const Clips& films() {
    static const Clips clips;
    static const QUrl film = clips.film("film.mov", int(filmLength * 30));
    static const QUrl tall = clips.film("tall.mov", int(filmLength * 30), 30, {180, 320});
    return clips;
}

} // namespace

Ref<VideoItem> newClip(double seconds, bool isTall) {
    const auto clip = make<VideoItem>(isTall ? "tall.mov" : "film.mov");
    clip->id = u"videoItem-"_s + uuidString();
    clip->projectURL = films().url(".");
    if (seconds < filmLength) clip->trimDurationSeconds = seconds;
    return clip;
}

void setFirstClip(EditorModel& page, const Ref<VideoItem>& clip) {
    page.projectURL = clip->projectURL.value();
    page.setBackground(make<EditorPreviewModel>(clip, make<ItemAdditionalInfo>(), CATransform3D(), CGRect(0, 0, 1, 1)));
}

ClipPage::ClipPage(std::initializer_list<double> seconds) {
    for (const double length : seconds) {
        if (page->videoClips.empty()) {
            setFirstClip(*page, newClip(length));
        } else {
            page->appendClip(newClip(length));
        }
    }
    page->undoManager = make<UndoManager>();
}

Ref<EditorPreviewModel> ClipPage::addOverlay(double start, double end) const {
    const auto info = make<ItemAdditionalInfo>();
    info->timeInitialized = true;
    info->startTime = at(start);
    info->endTime = at(end);
    const auto model = make<EditorPreviewModel>(make<Drawing>(), info, CATransform3D(), CGRect(0.2, 0.2, 0.3, 0.3));
    page->addModel(model);
    page->undoManager->closeGroup();
    return model;
}

Ref<SubtitleSegment> ClipPage::addSubtitle(double start, double end) const {
    const auto segment = make<SubtitleSegment>(u"words"_s, start, end - start, SubtitleSegmentBreakMode::auto_);
    segment->endTimestamp = end;
    if (const auto model = page->subtitlesModel()) {
        model->additionalInfo->subtitles->segments.push_back(segment);
    } else {
        page->editorFrame = CGRect(0, 0, 360, 640);
        page->setSubtitles(make<Subtitles>(std::vector{segment}, duration()));
    }
    page->undoManager->closeGroup();
    return segment;
}

std::vector<Times> ClipPage::overlays() const {
    std::vector<Times> times;
    for (const Ref<EditorPreviewModel>& model : page->previewModels.get()) {
        if (!model->additionalInfo->subtitles) times.push_back(timesOf(*model));
    }
    return times;
}

std::vector<Times> ClipPage::segments() const {
    std::vector<Times> times;
    const auto model = page->subtitlesModel();
    if (!model) return times;
    for (const Ref<SubtitleSegment>& segment : model->additionalInfo->subtitles->segments)
        times.emplace_back(segment->timestamp, segment->endTimestamp);
    return times;
}

Times timesOf(const EditorPreviewModel& model) {
    return {model.additionalInfo->startTime->seconds(), model.additionalInfo->endTime->seconds()};
}

void forgetUndo(EditorModel& page) {
    page.undoManager->closeGroup();
    page.undoManager->removeAllActions();
}

QString editClips(EditorModel& page, std::mt19937& random) {
    const auto below = [&](int limit) { return int(random() % unsigned(limit)); };
    const auto between = [&](double low, double high) { return low + (high - low) * below(10'000) / 10'000; };
    const int count = int(page.videoClips.size());
    if (count == 0) {
        setFirstClip(page, newClip(5, below(2) == 0));
        return u"first clip"_s;
    }
    const int clip = below(count);
    switch (below(14)) {
    case 0:
        page.appendClip(newClip(between(1, 5), below(2) == 0));
        return u"append clip"_s;
    case 1:
        page.splitClip(at(between(0, page.pageDuration().seconds())));
        return u"split clip"_s;
    case 2:
        page.removeClip(clip);
        return u"remove clip"_s;
    case 3:
        page.moveClip(clip, below(count));
        return u"move clip"_s;
    case 4:
        page.duplicateClip(clip);
        return u"duplicate clip"_s;
    case 5:
        page.replaceClip(clip, newClip(between(1, 5), below(2) == 0));
        return u"replace clip"_s;
    case 6:
        page.trimClip(clip, between(0, 3), between(1, 6));
        return u"trim clip"_s;
    case 7:
        page.setClipSpeed(clip, between(0.5, 3), below(2) == 0);
        return u"speed of clip"_s;
    case 8: {
        const CurvePreset preset = casesOf<CurvePreset>()[std::size_t(below(8))];
        page.setClipSpeedCurve(clip, curvePoints(preset), rawValue(preset));
        return u"speed curve of clip"_s;
    }
    case 9:
        // As fingers do it.
        page.registerClipsUndo();
        page.setClipPlacement(clip, {between(-1, 1), between(-1, 1), between(0.5, 2), between(0.5, 2)}, {});
        return u"place clip"_s;
    case 10:
        page.renewClip(clip, newClip(between(1, 5), below(2) == 0));
        return u"make clip anew"_s;
    case 11:
        page.insertClips({newClip(between(1, 5)), newClip(between(1, 5), true)}, below(count + 1));
        return u"insert clips"_s;
    case 12: {
        ClipTrim hand(Ref(&page), clip, below(2) == 0);
        for (int move = 0; move < 3; ++move)
            hand.moveTo(between(-3, 3));
        return u"trim by hand"_s;
    }
    default:
        // As the picker does it.
        if (const auto before = page.transition(clip)) {
            page.transitionBaseline = page.makeOverlayTimesSnapshot();
            for (int choice = 0; choice < 3; ++choice)
                page.setTransition(ClipTransitionType(below(30)), between(0.1, 2), clip);
            page.commitTransition(clip, before->type, before->duration);
        }
        return u"transition after clip"_s;
    }
}
