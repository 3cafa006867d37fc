/*
 * Keeps one element of a page in step with its item and settings: changes are caught, kept for
 * undo and followed by new pictures. The subscriptions made in setupSubscriptions feed
 * modelChangeState, whose observer changeStateDidSet stores the earlier state in
 * previousStableVersion, sends isModified and asks for a picture. makeSnapshot and restore are the
 * two ends of undo, and a false isReady_ keeps the element quiet while it is being restored. An
 * element read through fields still needs setupSubscriptions, and deriveLegacyFrame when its file
 * had no normalized frame.
 */
#include "Vantile/document/EditorPreviewModel.h"

#include "PellamFoundation/Images.h"
#include "PellamFoundation/Rects.h"
#include "PellamFoundation/media/Assets.h"
#include "Vantile/calendar/model/CalendarInfo.h"
#include "Vantile/calendar/model/CalendarStyleInfo.h"
#include "Vantile/catalogue/model/TextFontModel.h"
#include "Vantile/document/EditorGroupModel.h"
#include "Vantile/document/SubtitlesData.h"
#include "Vantile/items/Backdrop.h"
#include "Vantile/items/BlurInfo.h"
#include "Vantile/items/Drawing.h"
#include "Vantile/items/FilterInfo.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/ImageItem.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/NoiseInfo.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/items/SubtitleStyleInfo.h"
#include "Vantile/items/VideoItem.h"
#include "Vantile/subtitles/model/Subtitles.h"
#include "animated-image/ZqImageEncoder.h"
#include "platform/foundation/Coder.h"
#include "platform/foundation/UUID.h"
#include "platform/media/AVAsset.h"

#include <QFile>

using namespace Qt::StringLiterals;

EditorPreviewModel::EditorPreviewModel()
    : EditorPreviewModel(uuidString(), uuidString()) {}

EditorPreviewModel::EditorPreviewModel(const QString& id, const QString& undoID)
    : undoID(undoID) {
    this->id = id;
    // Without this observer a change of state has no effect: no snapshot is taken and isModified
    // is not sent from here.
    if (!BaseAdditionalInfo::OnlyStored::isSo())
        modelChangeState.didSet([this](EditorPreviewModelState old) { changeStateDidSet(old); });
}

EditorPreviewModel::EditorPreviewModel(const Ref<ItemIdentifiable>& item, const Ref<ItemAdditionalInfo>& additionalInfo,
                                       const CATransform3D& transform, const CGRect& normFrame)
    : EditorPreviewModel() {
    this->normFrame = normFrame;
    this->transform = transform;
    this->item = item;
    this->additionalInfo = additionalInfo;
    // Comes last, so that the four assignments above are not taken for changes.
    setupSubscriptions();
}

EditorPreviewModel::~EditorPreviewModel() = default;

// Geometry

bool EditorPreviewModel::isGone() const {
    // An element without a group, or whose group no longer exists, does not count as gone.
    const auto parent = group.lock();
    return parent && !parent->treeContains(id);
}

CATransform3D EditorPreviewModel::globalTransform() const {
    const auto parent = group.lock();
    return parent ? parent->convertToParentSpace(normFrame, transform).transform : transform.get();
}

CGRect EditorPreviewModel::globalFrame() const {
    const auto parent = group.lock();
    return parent ? parent->convertToParentSpace(normFrame, transform).frame : normFrame.get();
}

// Frames are in parts of the canvas, so a square on the canvas seldom has equal numbers here. The
// shape of the canvas follows from comparing the frame's ratio with that of the picture: a picture
// of ratio 2 in a frame of 0.5 x 0.5 gives canvas = 0.5, a canvas half as high as wide. Then side
// is max(0.5, 0.25) = 0.5, and the result is 0.5 wide and 1 high. This holds as long as the frame
// has the shape of the picture.
CGRect EditorPreviewModel::globalSquareFrame() const {
    const CGRect frame = globalFrame();
    if (!baseImage) return frame;
    const double canvas = frame.width() / frame.height() / ::aspectRatio(baseImage);
    const double side = std::max(frame.width(), frame.height() * canvas);
    return centered({0, 0, side, side / canvas}, center(frame));
}

// The finished picture has precedence over the item. A photo without an image and a clip without
// an asset count as square.
std::optional<double> EditorPreviewModel::aspectRatio() const {
    if (baseImage) return ::aspectRatio(baseImage);
    if (const auto photo = as<ImageItem>(item.get())) return photo->image() ? ::aspectRatio(photo->image()) : 1;
    if (const auto sticker = as<Sticker>(item.get())) return sticker->aspectRatio();
    if (const auto video = as<VideoItem>(item.get())) return video->asset() ? videoNaturalRatio(*video->asset()) : 1;
    return std::nullopt;
}

// Changes and undo

namespace {

bool isSameItem(const Ref<ItemIdentifiable>& one, const Ref<ItemIdentifiable>& other) {
    if (one == other) return true;
    // Copies of a drawing share their strokes, which are many.
    const auto drawing = as<Drawing>(one), otherDrawing = as<Drawing>(other);
    // The id has to match too: two drawings with the same strokes but other ids are different
    // items.
    if (drawing && otherDrawing) return drawing->drawing == otherDrawing->drawing && drawing->id == otherDrawing->id;
    return hasSameFields(*one, *other);
}

} // namespace

void EditorPreviewModel::markAsUpdated() {
    // During an edit nothing is reported, as the end of the edit does that for all of its changes
    // at once.
    if (isReady_ && modelChangeState != EditorPreviewModelState::editing)
        modelChangeState = EditorPreviewModelState::updated;
}

void EditorPreviewModel::setupSubscriptions() {
    // Drops the earlier watchers, so that a second call does not report each change twice.
    subscriptions.clear();
    subscriptions.push_back(item.sink(weakly(this, [](EditorPreviewModel& self, const Ref<ItemIdentifiable>& next) {
        // The new item is handed to regenerateImage directly, so the picture does not depend on
        // what self.item holds at this moment.
        if (self.isReady_ && self.modelChangeState != EditorPreviewModelState::editing) {
            self.modelChangeState = EditorPreviewModelState::updated;
            self.regenerateImage(next, true);
        } else if (self.isReady_) {
            // The picture is made when the edit ends.
            self.previousAdditionalInfo = nullptr;
        }
        // Replaces the subscription to the item before, whose changes no longer matter. Clearing
        // previousAdditionalInfo marks the base image as outdated, so that the next
        // regenerateImage without an item does not keep it.
        self.itemSubscription = next->objectWillChange.sink(weakly(&self, [](EditorPreviewModel& self) {
            self.previousAdditionalInfo = nullptr;
            self.markAsUpdated();
        }));
    })));
    // Watches the settings object that is there now. Another object put into additionalInfo would
    // go unwatched until the next call, which is why restore copies values into the present one.
    const auto& settings = *additionalInfo.get();
    subscriptions.push_back(
        settings.objectWillChange.sink(weakly(this, [](EditorPreviewModel& self) { self.markAsUpdated(); })));

    const auto isSame = [](const auto& one, const auto& other) { return one->isEqual(*other); };
    // These three are laid over the finished base image, so a change needs only a filter pass. An
    // equal object in place of the old one starts none, and dropFirst leaves out the values found
    // when subscribing.
    subscriptions.push_back(combineLatest(settings.blurInfo.publisher().removeDuplicates(isSame),
                                          settings.noiseInfo.publisher().removeDuplicates(isSame),
                                          settings.filterInfo.publisher().removeDuplicates(isSame))
                                .dropFirst()
                                .receive(DispatchQueue::main())
                                .sink(weakly(this, [](EditorPreviewModel& self, const auto&) {
                                    self.scheduleFilterPass(self.filters());
                                })));
    subscriptions.push_back(settings.isHidden.publisher()
                                .removeDuplicates()
                                .dropFirst()
                                .receive(DispatchQueue::main())
                                .sink(weakly(this, [](EditorPreviewModel& self, bool) {
                                    // Read on the main queue, after the change, so several quick
                                    // switches end with what holds by then. An element shown again
                                    // makes a picture only if it has none and none is under way.
                                    if (self.additionalInfo->isHidden) {
                                        self.releaseImages();
                                    } else if (!self.baseImage && !self.regenerations.isBusy()) {
                                        self.regenerateImage(nullptr, true);
                                    }
                                })));
    // Set last: what the sinks deliver during a first setup is no change.
    isReady_ = true;
}

bool EditorPreviewModel::isEdited() {
    // Taken away for the comparison, because makeSnapshot would otherwise hand back this very
    // version and find no difference. It is put back below, since the edit goes on.
    const auto before = std::exchange(previousStableVersion, nullptr);
    // Snapshots of subtitles are never the same one.
    const bool isSame =
        before && (additionalInfo->subtitles ? before->record() == record() && isSameItem(before->item, item)
                                             : makeSnapshot() == before);
    previousStableVersion = before;
    return !isSame;
}

// Runs after each change of modelChangeState. An edit goes from none to editing to finished and is
// reported once, at its end; a single change goes from none to updated and is reported at once.
// Both leave the state at none. An update during an edit is turned back into editing, so that the
// edit stays open.
void EditorPreviewModel::changeStateDidSet(EditorPreviewModelState old) {
    using enum EditorPreviewModelState;
    // Kept in a local, as the state itself is set anew below. If those assignments call this
    // method again, the new values reach no branch that acts.
    const EditorPreviewModelState now = modelChangeState;
    if (now == editing && old == none) {
        previousStableVersion = makeSnapshot();
        // A text in another shape changes its folder, and what lies there beside it: undo has to know all from before.
        const auto parent = item->itemType() == EditorItemType::font ? group.lock() : nullptr;
        // The root takes no part, and a folder with a change of its own under way is left alone.
        // So this text closes only an edit that it has opened.
        if (parent && parent->id != EditorGroupModel::rootID && parent->modelChangeState == none) {
            editedFolder = parent;
            parent->modelChangeState = editing;
        }
        return;
    }
    if (now == finished) {
        modelChangeState = none;
        // Finishing without an edit has no earlier state to compare with, so nothing is reported.
        if (old != editing) return;
        // Whoever only looks leaves no step behind. The same font once more is another object, though, and a picture
        // for the one before it may be under way, which is no longer taken.
        if (isEdited()) isModified.send(true);
        // Emptied while it is read, so the folder is closed once. It comes after the text's own
        // report, and also when the text did not change.
        if (const auto folder = std::exchange(editedFolder, {}).lock()) folder->modelChangeState = finished;
    } else if (now == updated && old == none) {
        modelChangeState = none;
        // Has to be in place before isModified is sent, because that is where listeners find the
        // state from before.
        previousStableVersion = makeSnapshot();
        isModified.send(true);
    } else {
        if (now == updated && old == editing) modelChangeState = editing;
        return;
    }
    // The change is over. From here on makeSnapshot describes the present again, so listeners have
    // to take the earlier version during the call of isModified.
    previousStableVersion = nullptr;
    // Put off to a later turn of the main queue, when the change that led here is complete.
    DispatchQueue::main().async(weakly(this, [](EditorPreviewModel& self) { self.regenerateImage(nullptr, true); }));
}

// Without the item.
Value EditorPreviewModel::record() const {
    // The item is compared by isSameItem instead, and the narrowing is not in here either. Whoever
    // compares records has to look at both separately if they matter.
    Value parts[] = {Coder::write(normFrame), Coder::write(transform), Coder::write(additionalInfo)};
    return Value::list(parts);
}

// Not watched: most snapshots are never seen again. The page sets up those that it takes in.
Ref<EditorPreviewModel> EditorPreviewModel::makeSnapshot() const {
    // During a change everybody gets the state from before it. currentVersion is the way to the
    // present one.
    if (previousStableVersion) return previousStableVersion;
    // Subtitles are long: comparing them takes more time than copying them.
    if (additionalInfo->subtitles) return currentVersion();
    const Value now = record();
    auto snapshot = latestSnapshot.lock();
    constexpr double noise = 1e-3;
    // Only a real difference makes a new snapshot. Narrowing is a computed number and may waver:
    // 0.8 and 0.8005 count as the same, 0.8 and 0.81 do not.
    if (!snapshot || snapshot->written != now || std::abs(snapshot->narrowing() - narrowing()) > noise ||
        !isSameItem(snapshot->item, item)) {
        snapshot = currentVersion();
        snapshot->written = now;
        // Held weakly, so a snapshot lives only as long as some undo step or caller keeps it.
        latestSnapshot = snapshot;
    }
    return snapshot;
}

Ref<EditorPreviewModel> EditorPreviewModel::currentVersion() const {
    // This constructor does not subscribe, so the snapshot stays silent while it is filled.
    const auto snapshot = make<EditorPreviewModel>(id, undoID);
    snapshot->item = copyItem(item, false);
    snapshot->additionalInfo = additionalInfo->copy(false);
    snapshot->transform = transform.get();
    snapshot->normFrame = normFrame.get();
    snapshot->narrowed = narrowed;
    // The snapshot carries no picture, but restore needs to know which picture size the frame of a
    // text belongs to. Without a picture the size known from earlier is passed on.
    if (item->itemType() == EditorItemType::font)
        snapshot->framedPicture = baseImage ? std::optional(baseImage->size()) : framedPicture;
    return snapshot;
}

Ref<EditorPreviewModel> EditorPreviewModel::copy() const {
    // Unlike a snapshot, the copy gets a new undoID and watches itself from the start.
    const auto copy = make<EditorPreviewModel>(copyItem(item, true), additionalInfo->copy(true), transform, normFrame);
    copy->id = id;
    // It looks the same, so there is something to be seen at once.
    copy->baseImage = baseImage;
    copy->realtimeImage = realtimeImage;
    copy->measured = measured;
    copy->narrowed = narrowed;
    copy->realtimeFinalImage = realtimeFinalImage.get();
    // Only a picture that matches the settings may be marked as up to date. With work still under
    // way the copy goes without the mark, and will make its own picture when asked.
    const bool isUpToDate = previousAdditionalInfo && !regenerations.isBusy() && !filterPasses.isBusy();
    if (isUpToDate) copy->previousAdditionalInfo = previousAdditionalInfo->copy(false);
    return copy;
}

namespace {

// No value means either an item without a tint or a kind that has none.
std::optional<Gradient> tintOf(const Ref<ItemIdentifiable>& item) {
    const auto font = as<Font>(item);
    const auto sticker = as<Sticker>(item);
    const auto backdrop = as<Backdrop>(item);
    return font       ? font->tintColor.get()
           : sticker  ? sticker->tintColor.get()
           : backdrop ? backdrop->tintColor.get()
                      : std::nullopt;
}

// New elements get the colour that was last chosen for their kind. One that was taken back is none.
void forgetTint(const Ref<ItemIdentifiable>& undone, const Ref<ItemIdentifiable>& restored) {
    const Ref<ItemModel> entry = undone->itemModel();
    const auto tint = tintOf(undone), before = tintOf(restored);
    // The saved colour is set back only if it is still the one being undone. If the undone item is
    // red and the entry has been saved as green since, green stays.
    if (entry && tint != before && entry == restored->itemModel() && entry->tintColor() == tint)
        entry->saveTintColor(before);
}

} // namespace

void EditorPreviewModel::restore(const Ref<EditorPreviewModel>& snapshot, bool includingItem) {
    // Keeps the assignments below from being reported as changes, which would add an undo step for
    // the undo itself.
    isReady_ = false;
    // Must be worked out before copySettings overwrites the settings that it compares. A picture
    // that was let go counts as present, as it can be made again.
    const bool isSamePicture = (baseImage || hasLetGo) && additionalInfo->isSameText(*snapshot->additionalInfo.get()) &&
                               isSameItem(item, snapshot->item);
    // With a mask of its own.
    additionalInfo->copySettings(*snapshot->additionalInfo->copy(false));
    if (includingItem && !isSamePicture) {
        if (!additionalInfo->subtitles) forgetTint(item, snapshot->item);
        // A snapshot of its own, because the one passed in is shared by undo steps and must not
        // change with this element.
        item = snapshot->item->snapshot();
        previousAdditionalInfo = nullptr;
        // The snapshot knows the frame. If it followed the picture, the rest of the folder would move.
        baseImage = nullptr;
        framedPicture = std::nullopt;
        // A photo in another shape would be seen stretched meanwhile.
        regenerateImage(item, isSlowToShow() && snapshot->normFrame->size == normFrame->size);
    }
    // Frame and transform follow only now: the choice above between waiting for the picture and
    // making it in the background compares the old size with the new one.
    transform = snapshot->transform.get();
    normFrame = snapshot->normFrame.get();
    framedPicture = snapshot->framedPicture;
    narrowed = snapshot->narrowed;
    // The folder follows when all that it holds is back.
    if (baseImage && framedPicture) fitFrame(*std::exchange(framedPicture, std::nullopt), baseImage->size());
    isReady_ = true;
}

void EditorPreviewModel::applyStyle(const Ref<EditorPreviewModel>& other) {
    const auto font = as<Font>(other->item.get());
    const bool areTexts = font && as<Font>(item.get());
    // Only between two texts does the font pass over; otherwise the item stays and only the
    // settings are taken.
    if (areTexts) item = font->copy();
    additionalInfo->copyStyle(*other->additionalInfo.get(), areTexts);
    // Shadow and outline have just been copied in the other element's measure and are brought into
    // this one's. This has to happen before takeLook passes them on to the subtitles.
    remeasureLook(other->measured, measured);
    // Also when the look comes from something that has no style.
    if (const Ref<Subtitles> subtitles = additionalInfo->subtitles) {
        // A second copy, so that element and subtitles do not share one font object.
        if (areTexts) subtitles->style->font = font->copy();
        subtitles->style->takeLook(*additionalInfo.get());
    }
}

Ref<ItemIdentifiable> EditorPreviewModel::copyItem(const Ref<ItemIdentifiable>& item, bool detached) {
    if (!detached) return item->snapshot();
    const auto copy = item->duplicate();
    const auto sticker = as<Sticker>(copy);
    // A sticker that is not from the catalogue has to carry its bytes along. They are looked for
    // in this order: bytes already held, the file, and the decoded picture encoded anew. If none
    // of these works, the duplicate stays as it is.
    if (sticker && sticker->kind() != StickerKind::catalogue) {
        const auto source = as<Sticker>(item);
        const auto url = source->imageURL();
        QFile file(url ? url->toLocalFile() : QString());
        if (source->serializedImageData) {
            // The project from which it was copied may be closed, and its file gone.
            sticker->serializedImageData = source->serializedImageData;
        } else if (url && file.open(QFile::ReadOnly)) {
            sticker->serializedImageData = file.readAll();
        } else if (const auto& image = source->image()) {
            const QByteArray bytes = ZqImageEncoder::encodeImage(image, ZqImageType::webp, 1);
            if (!bytes.isEmpty()) sticker->serializedImageData = bytes;
        }
    }
    return copy;
}

std::vector<Ref<ItemIdentifiable>> EditorPreviewModel::resourceItems() const {
    // Mask and fonts may be null here, and all nulls are removed together at the end.
    std::vector<Ref<ItemIdentifiable>> items{item, additionalInfo->mask.get()};
    if (const auto& calendar = additionalInfo->calendar.get()) {
        const auto& style = *calendar->style.get();
        for (const auto* font : {&style.titleFont, &style.weekTitleFont, &style.datesFont, &style.yearFont})
            items.push_back(font->get());
    }
    if (const auto& subtitles = additionalInfo->subtitles.get()) items.push_back(subtitles->style->font.get());
    for (const ItemTextAttributes& part : additionalInfo->attributes.get()) {
        // These fonts are wrapped just for this list, so changing them does not change the
        // element.
        if (const auto* font = std::get_if<Ref<TextFontModel>>(&part.value)) items.push_back(make<Font>(*font));
    }
    std::erase(items, nullptr);
    return items;
}

// Files

namespace {

Ref<ItemIdentifiable> makeItem(EditorItemType type) {
    switch (type) {
    case EditorItemType::none:
        break;
    case EditorItemType::image:
        return make<ImageItem>();
    case EditorItemType::video:
        return make<VideoItem>();
    case EditorItemType::drawing:
        return make<Drawing>();
    case EditorItemType::sticker:
        return make<Sticker>();
    case EditorItemType::font:
        return make<Font>();
    case EditorItemType::background:
        return make<Backdrop>();
    }
    // Reached for none, and for a kind without a case above. fields then refuses to read the
    // element.
    return nullptr;
}

} // namespace

void EditorPreviewModel::fields(Coder& c) {
    c.lenient("id", id);
    EditorItemType type = c.isWriting() ? item->itemType() : EditorItemType::none;
    // Comes before the item, because on reading the type decides which object is made to take it
    // in.
    c.required("itemType", type);
    // A missing frame is read as null, the sign by which deriveLegacyFrame finds elements that
    // still need one.
    c.lenient("normalizedFrame", normFrame, CGRect::null());
    c.required("layerTransform", transform);
    c.required("additionalInfo", additionalInfo);
    // Written only when letters are in fact smaller than wanted, so a missing value reads as 1.
    auto by = narrowing() < 1 ? std::optional(narrowing()) : std::nullopt;
    c.lenient("narrowing", by);
    // After the frame, since a narrowing is kept together with a width.
    if (c.isReading()) setNarrowing(by.value_or(1));
    if (c.isWriting()) return c.required("item", *item.get());

    const auto read = makeItem(type);
    if (!read) throw c.corrupted(u"An element that shows nothing."_s, "itemType");
    c.required("item", *read);
    // Assigned only when it has been read in full; if reading throws, the element keeps the item
    // it had.
    item = read;
    // Only read, never written: saving puts the normalized frame in their place.
    c.lenient("bounds", legacyBounds);
    c.lenient("position", legacyCenter);
    modernizeSubtitles();
}

void EditorPreviewModel::deriveLegacyFrame(CGSize canvasSize) {
    if (!normFrame->isNull()) return;
    // Bounds of 100 x 50 around (200, 100) on a canvas of 400 x 200 begin at (150, 75) and become
    // (0.375, 0.375, 0.25, 0.25). If anything is missing, the element gets a frame in the middle
    // of the canvas. A second call changes nothing, as the frame is no longer null.
    const bool isKnown = legacyBounds && legacyCenter && canvasSize.width > 0 && canvasSize.height > 0;
    normFrame = isKnown ? scaled(centered(*legacyBounds, *legacyCenter), 1 / canvasSize.width, 1 / canvasSize.height)
                        : CGRect(0.3, 0.3, 0.4, 0.4);
}

// Subtitles used to look like the element's font and settings, and had an empty style named "NONE".
void EditorPreviewModel::modernizeSubtitles() {
    const auto& settings = *additionalInfo.get();
    const auto subtitles = settings.subtitles.get();
    // The new style has another name, so subtitles are converted once and styles that people chose
    // stay untouched.
    if (!subtitles || !subtitles->style || subtitles->style->name != u"NONE"_s) return;

    const auto font = as<Font>(item.get());
    const Gradient white(UIColor::white());
    const Gradient text = font ? font->tintColor.get().value_or(white) : white;
    const auto& accent = settings.subtitlesAccentColor.get();
    // White only fills the place of a missing accent; has_value tells the style whether there is
    // one.
    const auto style = make<SubtitleStyleInfo>(u"Custom"_s, text, text, false, text, accent.has_value(),
                                               accent ? Gradient(*accent) : white);
    if (font) style->font = font->copy();
    style->shadowEnabled = settings.shadowEnabled.get();
    style->shadowColor = settings.shadowColor.get();
    style->shadowOpacity = settings.shadowOpacity.get();
    style->shadowOffset = settings.shadowOffset.get();
    style->shadowRadius = settings.shadowRadius.get();
    style->textCase = settings.textCase.get();
    subtitles->style = style;
}

// Made at the first call and the same object from then on.
const Ref<SubtitlesData>& EditorPreviewModel::subtitlesData() {
    if (!madeSubtitlesData) madeSubtitlesData = make<SubtitlesData>();
    return madeSubtitlesData;
}

QString EditorPreviewModel::description() const {
    const CGRect& frame = normFrame;
    return u"%1 %2 (%3, %4, %5, %6)%7"_s.arg(item->identifier(), additionalInfo->description())
        .arg(frame.origin.x)
        .arg(frame.origin.y)
        .arg(frame.size.width)
        .arg(frame.size.height)
        .arg(transform->isIdentity() ? QString() : u" transformed"_s);
}
