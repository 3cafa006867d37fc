/*
 * Keeps the history of a photo edit as a list of steps, each with a base picture, adjustment
 * values and perhaps a crop, and a cursor to the current one. A change is tried out in a live copy
 * and becomes a step when it is committed; an edit of a selected area has its own pair of copies
 * and is painted into a new base picture when applied. Whatever moves the cursor or replaces a
 * picture goes on to changed(), which renews the previews if the base is another one and then
 * tells the listener.
 */
#include "PhotoEditorKit/EditSession.h"

#include "PhotoEditorKit/cropAgain.h"
#include "PhotoEditorKit/model/AutoValues.h"
#include "PhotoEditorKit/model/ImageProcessor.h"
#include "platform/filters/CIContext.h"
#include "platform/filters/CIImage.h"
#include "platform/foundation/HeldKey.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/ImageData.h"
#include "platform/graphics/UIImage.h"

namespace {

// With this strength "auto" does exactly what it found best.
constexpr double usualAutoStrength = 25;

Ref<BasePicture> pictureOf(const Ref<CGImage>& pixels) {
    return pixels ? make<BasePicture>(pixels) : nullptr;
}

Ref<BasePicture> pictureOf(const Ref<UIImage>& image) {
    return pictureOf(image ? upright(image)->cgImage() : nullptr);
}

Ref<CGImage> painted(const Ref<CIImage>& image) {
    return CIContext().createCGImage(image, image->extent());
}

double longerSide(CGSize size) {
    return std::max(size.width, size.height);
}

// A missing entry and one of 0 both count as off.
bool isAutoOnIn(const AdjustmentValues& values) {
    const auto found = values.storage.find(AdjustmentKind::auto_);
    return found != values.storage.end() && found->second != 0;
}

double valueOf(const AdjustmentValues& values, AdjustmentKind kind) {
    const auto found = values.storage.find(kind);
    return found == values.storage.end() ? 0 : found->second;
}

// Only the kinds in the backup are written back. It is used up by this, so a second call does
// nothing.
void restoreBackup(std::optional<AdjustmentValues::Values>& backup, AdjustmentValues& to) {
    if (!backup) return;
    for (const auto& [kind, value] : *backup)
        to.setValue(kind, value);
    backup.reset();
}

// The part of `values` whose kinds are in `kinds`, or else the other part.
AdjustmentValues::Values partOf(const AdjustmentValues::Values& values, const std::set<AdjustmentKind>& kinds,
                                bool isIn) {
    AdjustmentValues::Values part;
    for (const auto& [kind, value] : values)
        if (kinds.contains(kind) == isIn) part.emplace(kind, value);
    return part;
}

// How an area that looks as `wanted` becomes part of a picture. Of the photo's own values, `within` goes into the
// picture, too, and `onTop` is added again afterwards.
struct AreaEdit {
    AdjustmentValues::Values wanted, within, onTop;
    Ref<CIImage> selection;

    Ref<CIImage> stored(const Ref<CIImage>& picture) const {
        // Colours and tones can be taken off again. Of the others, only what is different is added.
        AdjustmentValues::Values values = wanted;
        // These four will be applied again on top, so only the rest may go into the picture: with
        // 30 wanted and 20 on top, 10 is stored.
        for (const AdjustmentKind kind : {AdjustmentKind::sharpness, AdjustmentKind::definition,
                                          AdjustmentKind::noiseReduction, AdjustmentKind::vignette})
            if (const auto later = onTop.find(kind); later != onTop.end()) values[kind] -= later->second;
        // The area is stored with the effect of onTop taken off, so that applying onTop to the
        // finished picture brings it to the wanted look.
        const Ref<CIImage> area = ImageProcessor::invert(ImageProcessor::apply(picture, values), onTop);
        return ImageProcessor::blend(area, ImageProcessor::apply(picture, within), selection);
    }
};

// By how much the channel differs that differs most.
int difference(const uchar* one, const uchar* other) {
    return std::max({std::abs(one[0] - other[0]), std::abs(one[1] - other[1]), std::abs(one[2] - other[2])});
}

// But for a few of the points that differ between `before` and `seen`, no channel of the result is off by more than can
// hardly be seen.
bool isAlike(const Ref<CGImage>& before, const Ref<CGImage>& seen, const Ref<CGImage>& result) {
    // Alpha is not compared. If 5000 points were changed, up to 50 may be off by more than 16; if
    // none were, not a single one may be.
    constexpr int hardlySeen = 16;
    constexpr double few = 0.01;
    const auto pixelsOf = [](const Ref<CGImage>& image) {
        return image->pixels().convertToFormat(QImage::Format_RGBA8888);
    };
    const QImage a = pixelsOf(before), b = pixelsOf(seen), c = pixelsOf(result);
    qint64 changed = 0, off = 0;
    for (int y = 0; y < b.height(); ++y) {
        const uchar *old = a.constScanLine(y), *wanted = b.constScanLine(y), *found = c.constScanLine(y);
        for (int x = 0; x < 4 * b.width(); x += 4) {
            changed += difference(old + x, wanted + x) > 0;
            off += difference(wanted + x, found + x) > hardlySeen;
        }
    }
    return double(off) <= few * double(changed);
}

} // namespace

Ref<UIImage> FinishedEdit::painted() const {
    // The member function hides the free one of the same name, hence the leading colons.
    const Ref<CGImage> pixels = ::painted(image);
    return pixels ? make<UIImage>(pixels) : nullptr;
}

// A picture that is missing or can't be encoded leaves the field as it was in the state.
EditState FinishedEdit::wholeState() const {
    EditState whole = state;
    const auto write = [](const Ref<CGImage>& picture, std::optional<QByteArray>& to) {
        const QByteArray data = picture ? pngData(picture, PngSize::largeButSoon) : QByteArray();
        if (!data.isEmpty()) to = data;
    };
    write(bakedBase, whole.bakedBasePNG);
    write(cropBase, whole.cropBasePNG);
    return whole;
}

// One empty step from the start means that the cursor points to a step even before a photo is
// loaded.
EditSession::EditSession()
    : steps(1) {}

void EditSession::load(const Ref<UIImage>& photo) {
    const Ref<BasePicture> picture = pictureOf(photo);
    if (!picture) return;
    // The original has to be set before start(), whose listener may already ask for it.
    original = picture;
    start({.picture = picture});
}

// The counterpart of finished(), which leaves out pictures that are the original itself: a missing
// picture is therefore replaced by the original. The photo has to be loaded first, or nothing
// happens. A crop source is only set together with a crop state.
void EditSession::restore(const StoredEdit& edit) {
    if (!original) return;
    const EditState& state = edit.state;
    const auto orOriginal = [&](const Ref<BasePicture>& picture) { return picture ? picture : original; };
    start({.adjustments = {.values = state.values},
           .picture = orOriginal(pictureOf(edit.bakedBase)),
           .cropSource = state.cropState ? orOriginal(pictureOf(edit.cropBase)) : nullptr,
           .cropState = state.cropState});
}

bool EditSession::isLost() const {
    const Ref<BasePicture>& whole = step().cropSource;
    return base()->isLost() || (whole && whole != original && whole->isLost());
}

FinishedEdit EditSession::finished() const {
    const auto pixelsOf = [&](const Ref<BasePicture>& picture) {
        return picture && picture != original ? picture->pixels() : nullptr;
    };
    // Only committed values go into the result. A live change or an open area edit is not part of
    // it.
    return {.image = ImageProcessor::apply(base()->image(), committedValues().effectiveValues()),
            .state = {.values = committedValues(), .cropState = savedCropState()},
            .bakedBase = pixelsOf(step().picture),
            .cropBase = pixelsOf(step().cropSource)};
}

void EditSession::start(Step first) {
    steps = {std::move(first)};
    cursor = 0;
    endEdits();
    changed();
}

// The most provisional copy wins: the live one of the area, then the area's own, then the live one
// of the photo, then the step.
const EditSession::Adjustments& EditSession::current() const {
    if (regionLive) return *regionLive;
    if (region) return *region;
    return live ? *live : step().adjustments;
}

void EditSession::beginLiveEdit() {
    (region ? regionLive : live) = region ? *region : step().adjustments;
    isLiveRepeated = HeldKey::isRepeating;
}

void EditSession::setValue(AdjustmentKind kind, double value) {
    // Each value builds on the current copy, so changes to several kinds add up. Nothing is
    // announced here; that waits for the commit.
    Adjustments next = current();
    if (kind == AdjustmentKind::auto_) {
        applyAuto(value, next);
    } else {
        next.values.setValue(kind, value);
    }
    (region ? regionLive : live) = std::move(next);
}

void EditSession::commitLiveEdit() {
    if (region) {
        // Within an area a commit only moves the live copy into the area's values. No step is made
        // until the whole area is applied.
        if (!regionLive) return;
        releaseAuto(*region, *regionLive);
        region = std::exchange(regionLive, std::nullopt);
        changed();
    } else if (auto next = std::exchange(live, std::nullopt)) {
        if (next->values == committedValues()) return;
        // Cursor and comparison come after this, because it needs the step that the live edit
        // started from.
        releaseAuto(step().adjustments, *next);
        // What a held key repeats takes the place of what its first press has done. The ruler ends later than the key.
        if (isLiveRepeated && canUndo()) --cursor;
        push(*next);
    }
}

void EditSession::setEnabled(AdjustmentKind kind, bool isEnabled) {
    Adjustments next = region ? *region : step().adjustments;
    if (isEnabled) {
        next.values.disabled.erase(kind);
    } else {
        next.values.disabled.insert(kind);
    }
    if (region) {
        region = std::move(next);
        return changed();
    }
    // Switching a kind on or off is a change by hand, so "auto" lets go here as well, and the
    // values it has set stay.
    if (isAutoOnIn(next.values)) {
        next.values.storage.erase(AdjustmentKind::auto_);
        next.autoBackup.reset();
    }
    push(next);
}

bool EditSession::isAutoOn() const {
    return isAutoOnIn(region ? region->values : committedValues());
}

void EditSession::toggleAuto() {
    Adjustments next = region ? *region : step().adjustments;
    if (isAutoOnIn(next.values)) {
        restoreBackup(next.autoBackup, next.values);
        next.values.setValue(AdjustmentKind::auto_, 0);
    } else {
        // A backup left from an earlier time would win over the present values, as applyAuto()
        // keeps what is already in it.
        next.autoBackup.reset();
        applyAuto(usualAutoStrength, next);
    }
    if (region) {
        region = std::move(next);
        changed();
    } else {
        push(next);
    }
}

// Found on first use and kept until rebuildBases() drops it, since it depends on the picture
// shown. Without a picture it is empty.
const EditSession::Values& EditSession::autoPreset() {
    if (!preset) preset = shown ? autoValues(shown->image()) : Values();
    return *preset;
}

// Values are scaled from the preset, not from the present ones, so dragging the strength back and
// forth doesn't add up. A preset value of 10 becomes 20 at strength 50 and 10 again at 25.
void EditSession::applyAuto(double strength, Adjustments& to) {
    if (!to.autoBackup) to.autoBackup.emplace();
    for (const auto& [kind, value] : autoPreset()) {
        // After a crop it may find other kinds than before.
        to.autoBackup->emplace(kind, valueOf(to.values, kind));
        to.values.setValue(kind, strength / usualAutoStrength * value);
    }
    to.values.setValue(AdjustmentKind::auto_, strength);
}

// Who changes something else takes over from "auto"; what it has set stays.
void EditSession::releaseAuto(const Adjustments& before, Adjustments& now) {
    const double strength = valueOf(before.values, AdjustmentKind::auto_);
    // If the strength itself was changed, "auto" is what is being edited and stays on. If it is
    // still 25 while, say, exposure has moved, the entry and the backup go.
    if (strength == 0 || valueOf(now.values, AdjustmentKind::auto_) != strength) return;
    now.values.storage.erase(AdjustmentKind::auto_);
    now.autoBackup.reset();
}

// The area starts with the values of the photo, so at first it looks no different. Until something
// is selected, render() shows the whole photo with its committed values.
void EditSession::beginRegion() {
    if (!preview) return;
    region = step().adjustments;
    regionLive.reset();
    selection = nullptr;
    changed();
}

void EditSession::selectRegion(const Ref<CIImage>& next) {
    selection = next;
    changed();
}

void EditSession::restoreRegion(const Adjustments& adjustments, const Ref<CIImage>& selected) {
    region = adjustments;
    regionLive.reset();
    selection = selected;
    changed();
}

void EditSession::cancelRegion() {
    endEdits();
    changed();
}

void EditSession::applyRegion() {
    const auto paint = regionPainter();
    paint ? applyRegion(paint()) : cancelRegion();
}

// Gives an empty function if there is nothing to paint. Otherwise the function holds all it needs
// and not the session, so it can run later, and what the session does meanwhile doesn't alter its
// result. That result belongs to the step it was made from, and should be applied while that step
// is current.
std::function<EditSession::PaintedRegion()> EditSession::regionPainter() const {
    const Values committed = committedValues().effectiveValues(), wanted = currentValues().effectiveValues();
    if (!region || !selection || !base() || wanted == committed) return {};
    return [committed, wanted, selection = selection, preview = preview, whole = base()->image(), side = maxDimension] {
        // Nothing that is stored is brighter than white. Where a darker photo has a bright area, its own values have to
        // go into the picture: those that come first, if that will do, or else all.
        const std::set<AdjustmentKind> first{AdjustmentKind::exposure, AdjustmentKind::warmth, AdjustmentKind::tint};
        std::set<AdjustmentKind> all;
        for (const auto& [kind, value] : committed)
            all.insert(kind);
        constexpr double sampleSide = 400;
        const Ref<CIImage> sample = reduced(preview, sampleSide / longerSide(preview->extent().size));
        const Ref<CIImage> plain = ImageProcessor::apply(sample, committed);
        const Ref<CGImage> before = painted(plain);
        const Ref<CGImage> seen =
            painted(ImageProcessor::blend(ImageProcessor::apply(sample, wanted), plain, selection));
        AreaEdit edit{.wanted = wanted, .selection = selection};
        // Tried on a small sample, from nothing of the photo's values in the picture to all of
        // them. The first split that looks right ends the search, as does a failed rendering; if
        // none is good enough, the last one is used.
        for (const auto& kinds : {std::set<AdjustmentKind>(), first, all}) {
            edit.within = partOf(committed, kinds, true);
            edit.onTop = partOf(committed, kinds, false);
            const Ref<CGImage> stored = painted(edit.stored(sample));
            const Ref<CGImage> result =
                stored ? painted(ImageProcessor::apply(make<CIImage>(stored), edit.onTop)) : nullptr;
            if (!before || !seen || !result || isAlike(before, seen, result)) break;
        }
        PaintedRegion result{.pixels = painted(edit.stored(whole)), .within = edit.within};
        // The preview is made here as well, so that applying the result needn't reduce the large
        // picture again.
        if (result.pixels) result.preview.emplace(result.pixels, side);
        return result;
    };
}

void EditSession::applyRegion(const PaintedRegion& painted) {
    if (!painted.pixels) return cancelRegion();
    // Replacing the base leads through changed() to makePreview(), which looks for this entry. It
    // is needed only during that call and is removed right after it.
    readyPreviews.push_back(*painted.preview);
    replaceBase(make<BasePicture>(painted.pixels), painted.within);
    readyPreviews.pop_back();
}

// Steps after the cursor are dropped, so there is nothing to redo: with four steps and the cursor
// at 1, two remain and the new one becomes the third. The step is taken by value because resizing
// the list may move what a reference points to.
void EditSession::push(Step next) {
    steps.resize(cursor + 1);
    steps.push_back(std::move(next));
    ++cursor;
    changed();
}

void EditSession::push(const Adjustments& next) {
    if (next.values == committedValues()) return;
    Step following = step();
    following.adjustments = next;
    push(std::move(following));
}

void EditSession::undo() {
    if (canUndo()) moveTo(cursor - 1);
}

void EditSession::redo() {
    if (canRedo()) moveTo(cursor + 1);
}

// Open edits go first, or current() would still prefer their values to those of the step arrived
// at.
void EditSession::moveTo(std::size_t place) {
    endEdits();
    cursor = place;
    changed();
}

// The uncropped picture stays with the step, so a later crop starts from the whole photo again and
// removeCrop() can bring it back.
void EditSession::applyCrop(const Ref<UIImage>& cropped, const CropState& state) {
    const Ref<BasePicture> picture = pictureOf(cropped);
    if (!picture) return;
    endEdits();
    push({.adjustments = step().adjustments, .picture = picture, .cropSource = cropSource(), .cropState = state});
}

void EditSession::removeCrop() {
    if (!step().cropSource) return;
    endEdits();
    push({.adjustments = step().adjustments, .picture = cropSource()});
}

void EditSession::replaceBase(const Ref<BasePicture>& picture, const Values& within) {
    if (!picture) return;
    endEdits();
    Step next{.adjustments = step().adjustments, .picture = picture};
    if (!within.empty()) {
        // These values are in the picture now and would otherwise be applied twice. "Auto" goes
        // with them, as its backup no longer fits.
        for (const auto& [kind, value] : within)
            next.adjustments.values.storage.erase(kind);
        next.adjustments.values.storage.erase(AdjustmentKind::auto_);
        next.adjustments.autoBackup.reset();
    }
    if (const auto& crop = step().cropState) {
        const auto before = [&](const Ref<BasePicture>& each) {
            // The new picture already contains the values in within, so the old crop and the whole
            // photo must get them, too, before the three are compared.
            return within.empty() ? each->pixels() : painted(ImageProcessor::apply(each->image(), within));
        };
        const Ref<CGImage> old = before(base()), whole = before(cropSource());
        const auto changed = old && whole ? withChangedCrop(whole, old, picture->pixels(), *crop) : nullptr;
        // If the change can't be carried over to the whole photo, the step has no crop any more,
        // and the new picture stands for itself.
        if (changed) {
            next.cropSource = make<BasePicture>(changed);
            next.cropState = crop;
        }
    }
    push(std::move(next));
}

// Values and history stay, but the crop doesn't, as it belonged to the former picture. The
// original is not replaced.
void EditSession::startAgain(const Ref<UIImage>& photo) {
    const Ref<BasePicture> picture = pictureOf(photo);
    if (!picture) return;
    endEdits();
    push({.adjustments = step().adjustments, .picture = picture});
}

// Swaps the picture within the current step, so there is nothing to undo, and the other steps keep
// theirs.
void EditSession::replaceCurrentBase(const Ref<BasePicture>& picture) {
    if (!picture) return;
    endEdits();
    steps[cursor].picture = picture;
    changed();
}

void EditSession::endEdits() {
    live.reset();
    region.reset();
    regionLive.reset();
    selection = nullptr;
}

void EditSession::changed() {
    // The pictures are compared by identity. A step that only changes values shares its picture
    // with the one before and costs no new preview.
    if (base() != shown) rebuildBases();
    if (onChange) onChange();
}

void EditSession::setPreviewMaxDimension(double pixels) {
    maxDimension = pixels;
    rebuildBases();
}

void EditSession::setInteractiveScale(double scale) {
    movingScale = scale;
    rebuildInteractiveBase();
}

void EditSession::rebuildBases() {
    shown = base();
    for (const Step& each : steps) {
        // Pictures of all other steps are put to rest, including those that can only be reached by
        // redo.
        for (const Ref<BasePicture>& picture : {each.picture, each.cropSource})
            if (picture && picture != shown) picture->rest();
    }
    preview = makePreview();
    preset.reset();
    rebuildInteractiveBase();
}

Ref<CIImage> EditSession::makePreview() const {
    if (!shown) return nullptr;
    // A ready preview counts only if it was made from these very pixels and for the present size.
    // Otherwise a photo of 4000 pixels with a limit of 1000 is reduced by 0.25.
    const auto ready = std::ranges::find_if(readyPreviews, [&](const PhotoPreview& each) {
        return each.picture == shown->pixels() && each.longestSide == maxDimension;
    });
    return ready != readyPreviews.end() ? ready->image
                                        : reduced(shown->image(), maxDimension / longerSide(shown->size()));
}

void EditSession::rebuildInteractiveBase() {
    interactive = preview ? reduced(preview, movingScale) : nullptr;
}

Ref<CIImage> EditSession::adjustedCropSource(double longest) const {
    const Ref<BasePicture> whole = cropSource();
    // Mostly it is what the screen shows, which is there in this size: reducing a large photo is felt.
    const Ref<CIImage> source = whole == shown && longest == maxDimension
                                    ? preview
                                    : ImageProcessor::downscale(whole->image(), longest / longerSide(whole->size()));
    return ImageProcessor::apply(source, committedValues().effectiveValues(), longerSide(whole->size()));
}

Ref<CIImage> EditSession::render(const Ref<CIImage>& image) const {
    const auto with = [&](const AdjustmentValues& values) {
        return ImageProcessor::apply(image, values.effectiveValues(), longerSide(base()->size()));
    };
    if (!region) return with(currentValues());
    const Ref<CIImage> whole = with(committedValues());
    // Both renderings start from the same image. The selection decides where the area's values
    // show and where the committed ones do.
    return selection ? ImageProcessor::blend(with(currentValues()), whole, selection) : whole;
}

Ref<CIImage> EditSession::renderFull() const {
    return base() ? render(base()->image()) : nullptr;
}
