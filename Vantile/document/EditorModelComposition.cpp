/*
 * Joins the page's clips into one timed composition and describes how they sound and look where
 * they overlap. makeComposition lays the clips one after another on alternating tracks and notes
 * each clip's start and sound track in a PageComposition. makeAudioMix and makeClipInstructions
 * read these lists by clip index, so the lists must come from the present videoClips.
 * makeClipInstructions cuts the film into stretches with one clip or two, and makeVideoComposition
 * gives them a render size and a frame rate. captureCurrentFrame runs through these steps, without
 * the sound mix, to get one still picture.
 */
#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/document/ElementImages.h"
#include "Vantile/document/PageComposition.h"
#include "Vantile/items/VideoItem.h"
#include "Vantile/video/model/ClipTiming.h"
#include "composition/ClipTransitionCompositor.h"
#include "composition/ClipTransitionInstruction.h"
#include "platform/foundation/DispatchQueue.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "platform/layers/TransformParts.h"
#include "platform/media/AVAsset.h"
#include "platform/media/AVAssetImageGenerator.h"
#include "platform/media/AVAudioMix.h"
#include "platform/media/AVMutableComposition.h"

#include <algorithm>
#include <cmath>

// The clips lie on two tracks in turn, so that each can overlap with the next.

namespace {

CMTimeRange rangeBetween(CMTime start, CMTime end) {
    return {start, end - start};
}

// Null stands both for a clip without an asset and for an asset without such a track, so callers
// have one case to check.
Ref<AVAssetTrack> firstTrack(VideoItem& clip, AVMediaType type) {
    if (!clip.asset()) return nullptr;
    const std::vector<Ref<AVAssetTrack>> tracks = clip.asset()->tracks(type);
    return tracks.empty() ? nullptr : tracks.front();
}

// As it is seen, upright.
CGSize uprightSize(const AVAssetTrack& track) {
    // A quarter turn swaps the sides and can make one of them negative: 1920 by 1080 may become
    // -1080 by 1920, hence the absolute values below.
    const CGSize size = applying(track.naturalSize(), track.preferredTransform());
    return {std::fabs(size.width), std::fabs(size.height)};
}

// Puts pieces of one track at the end of another, and changes their pace.
class Insertion {
public:
    // Source and target are held by reference, so both must outlive the insertion. The time is
    // where the first piece goes; later pieces follow by themselves.
    Insertion(const AVAssetTrack& source, AVMutableCompositionTrack& target, CMTime at, bool keepsPitch)
        : source(source)
        , target(target)
        , end(at)
        , keepsPitch(keepsPitch) {}

    // The clip plays on without what its file does not hold.
    void add(const CMTimeRange& range, std::optional<CMTime> duration) {
        try {
            target.insertTimeRange(range, source, end);
        } catch (const Error&) {
            return;
        }
        // What went in is measured on the target, because the source may have held less than was
        // asked for.
        const CMTimeRange inserted = rangeBetween(end, target.timeRange().end());
        if (duration) {
            // A sound that ends before its pictures keeps their pace. Less than two milliseconds are a rounding error.
            const bool isWhole = inserted.duration + CMTime(2, 1000) >= range.duration;
            // If only 9 of 10 seconds went in and the whole was to last 5 seconds, this part lasts
            // 4.5.
            const double part = inserted.duration.seconds() / range.duration.seconds();
            target.scaleTimeRange(inserted, isWhole ? *duration : *duration * part, !keepsPitch);
        }
        // Scaling has moved the end of the track, and the next piece must begin at the new one.
        end = std::max(end, target.timeRange().end());
    }

private:
    const AVAssetTrack& source;
    AVMutableCompositionTrack& target;
    CMTime end;
    const bool keepsPitch;
};

// A track has one pace for each piece, so a curve becomes steps: at most sixteen, none too short to be worth it. Each
// ends when the page says so, or the next clip would be seen before its time.
void insertAlongCurve(Insertion& insertion, const std::vector<SpeedCurvePoint>& curve, double start, double length,
                      CMTime shown) {
    constexpr double shortestRest = 1.0 / 30;
    // A piece takes at least a sixteenth of the clip, both in the file and as shown. If 8 seconds
    // are shown in 4, that is 0.5 seconds of source and 0.25 seconds of output; for short clips
    // the fixed minimums count instead and give fewer pieces.
    const double shortestOutput = std::max(length * speedCurveDuration(curve, 0, 1) / 16, 0.1);
    const double shortestSource = std::max(length / 16, 0.08);
    // As fine as sound, where each piece would else have a slightly different pitch.
    const auto time = [](double seconds) { return CMTime::fromSeconds(seconds, 48000); };
    CMTime played = CMTime::zero;
    for (double from = 0; from < 1;) {
        double to = from, end = 0;
        do {
            // The piece grows in small steps until it is long enough by both measures. If less
            // than a thirtieth of a second would be left after it, it runs on to 1 and takes in
            // the rest.
            to = std::min(to + 0.004, 1.0);
            end = length * speedCurveDuration(curve, 0, to);
        } while (to < 1 && (length * (to - from) < shortestSource || end - played.seconds() < shortestOutput ||
                            shown.seconds() - end < shortestRest));
        // The last piece ends exactly at the shown duration, so that rounding along the curve
        // cannot make the clip longer or shorter.
        const CMTime until = to < 1 ? time(end) : shown;
        // Each piece begins where the one before it has ended, or there would be a click.
        insertion.add(rangeBetween(time(start + length * from), time(start + length * to)), until - played);
        played = until;
        from = to;
    }
}

void insertClip(VideoItem& clip, const AVAssetTrack& source, AVMutableCompositionTrack& target, CMTime at) {
    const CMTime start = trimStart(clip), duration = clip.trimmedDuration();
    Insertion insertion(source, target, at, clip.keepPitch);
    // A curve with fewer than two points is passed over, and the clip's single speed counts.
    if (clip.speedCurve && clip.speedCurve->size() >= 2) {
        insertAlongCurve(insertion, *clip.speedCurve, start.seconds(), duration.seconds(), shownDuration(clip));
    } else {
        // At normal speed no duration is given, so the piece is put in without being scaled.
        insertion.add({start, duration}, clip.speed == 1 ? std::nullopt : std::optional(shownDuration(clip)));
    }
}

// From the stored picture to the page: upright, and filling its place there, which may be turned and enlarged.
CGAffineTransform clipLayerTransform(const AVAssetTrack& track, const CATransform3D& placement, const CGRect& rect) {
    const CGAffineTransform& upright = track.preferredTransform();
    const CGSize size = uprightSize(track);
    // Written as a negation so that sizes which are not numbers end here too, before the divisions
    // below.
    if (!(size.width > 0 && size.height > 0 && rect.size.width > 0 && rect.size.height > 0)) return upright;
    // The larger scale fills the place and lets the rest stick out. A 1920 by 1080 picture in a
    // 1080 by 1080 place gets scale 1 and is shifted 420 to the left, so that its middle stays in
    // the middle.
    const double scale = std::max(rect.width() / size.width, rect.height() / size.height);
    const CGAffineTransform filling{
        scale, 0, 0, scale, rect.midX() - size.width * scale / 2, rect.midY() - size.height * scale / 2};
    const CGAffineTransform placed = upright.concatenating(filling);
    if (placement.isIdentity()) return placed;
    const TransformParts parts(placement);
    // Turning and enlarging happen about the middle of the place, so they must come after the
    // picture has been put there. One scale serves both directions and keeps the picture's
    // proportions.
    return placed.concatenating(CGAffineTransform::translation(rect.midX(), rect.midY())
                                    .rotatedBy(parts.rotation[2])
                                    .scaledBy(parts.scale[0], parts.scale[0])
                                    .translatedBy(-rect.midX(), -rect.midY()));
}

// Rounds to the nearest even number, and upwards from halfway: 1079 becomes 1080 and 1081 becomes
// 1082.
double even(double length) {
    return std::round(length / 2) * 2;
}

// From when to when there is something on the track between two times.
std::optional<EditorModel::SecondsRange> filledPart(const AVAssetTrack& track, CMTime from, CMTime to) {
    // Only the start of a segment decides whether it counts. The result runs from the first such
    // segment to the end of the last, with gaps between them included, and stays empty if there is
    // none.
    std::optional<EditorModel::SecondsRange> part;
    for (const AVCompositionTrackSegment& segment : track.segments()) {
        const CMTimeRange& target = segment.timeMapping.target;
        if (segment.isEmpty() || target.start < from || target.start >= to) continue;
        part = {part ? part->start : target.start.seconds(), target.end().seconds()};
    }
    return part;
}

} // namespace

PageComposition EditorModel::makeComposition() const {
    const auto composition = make<AVMutableComposition>();
    std::vector<Ref<AVMutableCompositionTrack>> video, audio;
    // A single clip overlaps with nothing and needs one pair of tracks. Without clips there is a
    // pair as well, whose sound track is removed again below.
    for (int i = 0; i < (videoClips.size() > 1 ? 2 : 1); ++i) {
        video.push_back(composition->addMutableTrack(AVMediaType::video));
        audio.push_back(composition->addMutableTrack(AVMediaType::audio));
    }

    PageComposition result{composition, {}, {}};
    CMTime start = CMTime::zero;
    for (std::size_t i = 0; i < videoClips.size(); ++i) {
        VideoItem& clip = *videoClips[i];
        AVMutableCompositionTrack &pictures = *video[i % video.size()], &sound = *audio[i % audio.size()];
        // Both lists get one entry for each clip, even for one without pictures or sound, so that
        // an index means the same clip everywhere.
        result.clipStartTimes.push_back(start);
        result.audioTrackIDs.push_back(sound.trackID());
        if (const auto track = firstTrack(clip, AVMediaType::video)) insertClip(clip, *track, pictures, start);
        if (const auto track = firstTrack(clip, AVMediaType::audio)) insertClip(clip, *track, sound, start);

        CMTime end = pictures.timeRange().end();
        // If the pictures do not reach past the clip's start, nothing was inserted for it. It
        // still takes up its shown duration, so that later clips keep their times.
        if (end <= start) end = start + shownDuration(clip);
        const double overlap = transitionOverlap(int(i));
        // With a clip from 0 to 5 seconds and an overlap of 1 second, the next one starts at 4. No
        // clip starts before the one in front of it, however long the overlap is.
        start = overlap > 0 ? std::max(start, end - milliseconds(overlap)) : end;
    }

    if (!videoClips.empty()) {
        if (const auto track = firstTrack(*videoClips.front(), AVMediaType::video))
            video.front()->setPreferredTransform(track->preferredTransform());
    }
    for (const Ref<AVMutableCompositionTrack>& track : audio) {
        // The number of a removed track may still be in audioTrackIDs. makeAudioMix goes by the
        // tracks that are left, so such an entry matches none of them.
        if (track->segments().empty()) composition->removeTrack(track);
    }
    return result;
}

// Fades each clip's sound in and out over its transitions. The result is null if there is nothing
// to fade.
Ref<AVMutableAudioMix> EditorModel::makeAudioMix(const PageComposition& composition) const {
    const auto mix = make<AVMutableAudioMix>();
    const std::vector<CMTime>& starts = composition.clipStartTimes;
    for (const Ref<AVAssetTrack>& track : composition.composition->tracks(AVMediaType::audio)) {
        const auto parameters = make<AVMutableAudioMixInputParameters>(*track);
        const auto ramp = [&](double from, double to, double start, double end) {
            // An empty ramp is left out, as when the fade in already takes up all the sound there
            // is.
            if (start < end) parameters->setVolumeRamp(from, to, rangeBetween(milliseconds(start), milliseconds(end)));
        };
        for (std::size_t i = 0; i < starts.size(); ++i) {
            if (composition.audioTrackIDs[i] != track->trackID()) continue;
            // Clips alternate between two tracks, so the next one on this track is two further on.
            // The search for this clip's sound has to stop where that one starts.
            const CMTime next = i + 2 < starts.size() ? starts[i + 2] : CMTime::positiveInfinity;
            const std::optional<SecondsRange> heard = filledPart(*track, starts[i], next);
            if (!heard) continue;
            const double in = transitionOverlap(int(i) - 1), out = transitionOverlap(int(i));
            // Sound from 4 to 9 seconds with overlaps of 1 second rises from 4 to 5 and falls from
            // 8 to 9. If it ends at 5.5, the fall waits until 5, because the two ramps must not
            // overlap.
            const double full = std::min(heard->end, heard->start + in);
            if (in > 0) ramp(0, 1, heard->start, full);
            if (out > 0) ramp(1, 0, std::max(heard->end - out, full), heard->end);
        }
        if (!parameters->volumeRamps().empty()) mix->inputParameters.push_back(parameters);
    }
    return mix->inputParameters.empty() ? nullptr : mix;
}

CGSize EditorModel::sizeOfClips() const {
    const double ratio = aspectRatio();
    double longest = 0;
    for (const Ref<VideoItem>& clip : videoClips) {
        if (const auto track = firstTrack(*clip, AVMediaType::video))
            longest = std::max({longest, uprightSize(*track).width, uprightSize(*track).height});
    }
    // The longest side of any clip becomes the longer side of the page: 1920 with a ratio of
    // 0.5625 gives 1080 by 1920. Without pictures both sides are 0, which makeVideoComposition
    // turns down. The ratio must be above zero.
    return {even(std::min(longest, longest * ratio)), even(std::min(longest, longest / ratio))};
}

Ref<AVMutableVideoComposition> EditorModel::makeVideoComposition(const PageComposition& composition) const {
    const double ratio = aspectRatio();
    if (!(ratio > 0) || videoClips.empty() || !firstTrack(*videoClips.front(), AVMediaType::video)) return nullptr;
    const CGSize size = sizeOfClips();
    if (!(size.width > 0 && size.height > 0)) return nullptr;
    const ClipInstructions made = makeClipInstructions(composition, nullptr, CGRect({}, size));
    return made.instructions.empty() ? nullptr : made.pictures(size);
}

ClipInstructions EditorModel::makeClipInstructions(const PageComposition& composition,
                                                   const Ref<CGImage>& backgroundImage, const CGRect& frame) const {
    using Instruction = ClipTransitionInstruction;
    const std::vector<Ref<AVAssetTrack>> tracks = composition.composition->tracks(AVMediaType::video);
    const std::vector<CMTime>& starts = composition.clipStartTimes;
    ClipInstructions result;
    // Made once and shared by all instructions.
    const Instruction::Look look = backgroundModel.get() ? filterPass(backgroundModel->filters()) : nullptr;

    const auto layers = [&](std::initializer_list<std::size_t> clips) {
        std::vector<Instruction::Layer> layers;
        for (const std::size_t i : clips) {
            const auto track = firstTrack(*videoClips[i], AVMediaType::video);
            // A clip without pictures gets no layer, so a stretch can have fewer layers than
            // clips.
            if (!track || tracks.empty()) continue;
            // Asking for layers also raises the frame rate, so the result has that of the fastest
            // clip shown.
            result.frameRate = std::max(result.frameRate, track->nominalFrameRate());
            const auto [place, transform] = clipPlacement(int(i));
            // The place is given in fractions of the frame: a width of 0.5 in a frame 1080 wide is
            // 540.
            const CGRect rect(frame.minX() + place.minX() * frame.width(), frame.minY() + place.minY() * frame.height(),
                              place.width() * frame.width(), place.height() * frame.height());
            layers.push_back({tracks[i % tracks.size()]->trackID(), clipLayerTransform(*track, transform, rect),
                              track->naturalSize(), track->preferredTransform()});
        }
        return layers;
    };
    const auto add = [&](CMTime start, CMTime end, std::vector<Instruction::Layer> layers,
                         std::optional<Instruction::Transition> transition) {
        result.instructions.push_back(
            make<Instruction>(rangeBetween(start, end), std::move(layers), transition, backgroundImage, look));
    };

    for (std::size_t i = 0; i < starts.size(); ++i) {
        // Two clips of 5 seconds that overlap by 1 start at 0 and 4. This gives the first alone
        // from 0 to 4, both from 4 to 5, and the second alone from 5 to 9, with no gap between the
        // instructions.
        const CMTime alone = starts[i] + milliseconds(transitionOverlap(int(i) - 1));
        const CMTime next = i + 1 < starts.size() ? starts[i + 1] : composition.composition->duration();
        if (alone < next) add(alone, next, layers({i}), std::nullopt);

        const CMTime overlap = milliseconds(transitionOverlap(int(i)));
        if (overlap <= CMTime::zero) continue;
        // The next clip is looked up without a check, so transitionOverlap must be zero for the
        // last one.
        const std::vector<Instruction::Layer> both = layers({i, i + 1});
        std::optional<Instruction::Transition> transition;
        // A transition needs both pictures. If one is missing, the other is shown as it is during
        // the overlap.
        if (both.size() == 2) transition = {videoClips[i]->transitionAfter, both[0].trackID, both[1].trackID};
        add(next, next + overlap, both, transition);
    }
    return result;
}

Ref<AVMutableVideoComposition> ClipInstructions::pictures(CGSize size) const {
    const auto result = make<AVMutableVideoComposition>();
    result->customVideoCompositorClass = [] { return make<ClipTransitionCompositor>(); };
    result->renderSize = size;
    result->instructions.assign(instructions.begin(), instructions.end());
    // Counted in thousandths, so that fractional rates keep three decimals; 30 frames a second
    // become 1000/30000. A rate of zero would make the duration meaningless and leaves the
    // default.
    if (frameRate > 0) result->frameDuration = {1000, qint32(frameRate * 1000)};
    return result;
}

void EditorModel::captureCurrentFrame(double maxDimension, std::function<void(Ref<UIImage>)> completion) const {
    const PageComposition composition = videoClips.empty() ? PageComposition() : makeComposition();
    const auto videoComposition = videoClips.empty() ? nullptr : makeVideoComposition(composition);
    // Here the completion is called at once, before this method returns; otherwise it comes later,
    // on the main queue.
    if (!videoComposition) return completion(nullptr);

    const auto generator = make<AVAssetImageGenerator>(composition.composition);
    const CGSize size = videoComposition->renderSize;
    generator->videoComposition = videoComposition;
    // The picture is made smaller but never larger: 1080 by 1920 with a limit of 480 gives 270 by
    // 480.
    generator->maximumSize = size * std::min(maxDimension / std::max(size.width, size.height), 1.0);
    // Any frame within a quarter of a second will do, which spares the generator from decoding up
    // to the exact one.
    generator->requestedTimeToleranceBefore = generator->requestedTimeToleranceAfter = CMTime::fromSeconds(0.25, 600);
    generator->generateCGImagesAsynchronously(
        {currentTime}, [completion = std::move(completion)](CMTime, const Ref<CGImage>& image, auto, const auto&) {
            DispatchQueue::main().async([=] { completion(image ? make<UIImage>(image) : nullptr); });
        });
}
