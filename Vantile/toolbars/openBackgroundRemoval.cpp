/*
 * Takes an element's picture to the cutting screen and puts the returned cut-out into the element.
 * `openBackgroundRemoval` first builds a `Beginning`: the present look or, for an item cut out
 * before, that look laid over its source photo, together with the old mask. The screen's save
 * handler runs `keep`, which prepares the files and a new `CutoutSource` first and then changes
 * the item between the states `editing` and `finished`. Adjustments and a crop from the photo
 * editor are stored apart from the cut-out where that is possible; otherwise they become part of
 * the picture.
 */
#include "Vantile/toolbars/openBackgroundRemoval.h"

#include "OrvaneKit/Callback.h"
#include "OrvaneKit/Controllers.h"
#include "PellamComponents/ToastView.h"
#include "PhotoEditorKit/StoredEdit.h"
#include "PhotoEditorKit/cropAgain.h"
#include "PhotoEditorKit/model/EditState.h"
#include "PhotoEditorKit/model/PhotoEditorRenderer.h"
#include "Vantile/cutout/RemoveBackgroundViewController.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/imports/BusySign.h"
#include "Vantile/imports/temporaryPicture.h"
#include "Vantile/items/ImageItem.h"
#include "Vantile/items/PhotoEdits.h"
#include "Vantile/items/ProjectFile.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/toolbars/openPhotoEditor.h"
#include "platform/foundation/Analytics.h"
#include "platform/foundation/Coder.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/Logging.h"
#include "platform/foundation/UUID.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/ImageData.h"
#include "platform/graphics/UIImage.h"
#include "platform/vision/SubjectMask.h"

#include <QPainter>

#include <utility>

using namespace Qt::StringLiterals;

namespace {

// With what the screen begins.
struct Beginning {
    Ref<UIImage> picture;
    // Of a photo that was cut out before; the picture has its ground again.
    Ref<CGImage> mask;
};

// The alpha bytes are reread as grey levels without being changed, so an opaque pixel becomes 255,
// white, and a clear one 0, black.
Ref<CGImage> maskOf(const QImage& cutout) {
    QImage mask = cutout.convertToFormat(QImage::Format_Alpha8);
    mask.reinterpretAsFormat(QImage::Format_Grayscale8);
    return make<CGImage>(mask);
}

// The cut-out over the photo from before, and what it covers. What was painted or cleaned since is a part of it.
Beginning withGround(const Ref<UIImage>& cutout, const Ref<UIImage>& photo) {
    const Ref<CGImage> cut = upright(cutout)->cgImage();
    // Without a photo there is nothing to lay beneath, and without alpha nothing was cut away. The
    // empty mask tells callers that this is not a cut-out to be mended.
    if (!photo || !cut->hasAlpha()) return {cutout, nullptr};
    const QImage subject = cut->pixels();
    QImage whole = photo->cgImage()->pixels().convertToFormat(QImage::Format_ARGB32_Premultiplied);
    // The two are joined pixel by pixel from the same corner, so another size means that the photo
    // does not belong to this cut-out.
    if (whole.size() != subject.size()) return {cutout, nullptr};
    // Drawing lies source over: opaque parts of the cut-out replace the photo, clear parts let it
    // show through, and soft edges mix both.
    QPainter(&whole).drawImage(0, 0, subject);
    return {make<UIImage>(make<CGImage>(whole)), maskOf(subject)};
}

// Edits that cannot be decoded count as none here, so that callers need not handle an exception.
std::optional<EditState> readState(const QByteArray& edits) {
    try {
        return decodeJSON<EditState>(edits);
    } catch (const Error&) {
        return std::nullopt;
    }
}

// The photo from before went through all that was done to the cut-out since.
Task<Beginning> beginningOf(Ref<TransformableItem> item) {
    const BusySign sign;
    const auto& edits = item->photoEditState.get();
    // What the photo editor did may be part of the picture itself, so it is cut out as it looks.
    const bool isThere = !edits && item->hasWholeImage();
    // An unedited picture already in memory is used at once. Otherwise the work goes to the pool,
    // on a snapshot, so that the item itself is not touched from there.
    const Ref<UIImage> look =
        isThere ? pictureBeforeEdits(item)
                : co_await onPool([copy = as<TransformableItem>(item->snapshot()), isEdited = edits.has_value()] {
                      return isEdited ? copy->wholeEditedImage() : pictureBeforeEdits(copy);
                  });
    const auto source = item->sourceOfCutout();
    const auto file = source ? projectFile(item->projectURL, source->photo) : std::nullopt;
    if (!look || !file || !FileManager::fileExists(*file)) co_return Beginning{look, nullptr};

    Ref<UIImage> photo = co_await onPool([path = file->toLocalFile()] {
        const Ref<UIImage> read = UIImage::fromFile(path);
        return read ? upright(read) : nullptr;
    });
    // The photo must take the same steps as the look, in the same order: the editor's crop, the
    // adjustments, then the crop of the element. Only then do the sizes match in `withGround`;
    // otherwise the mask is lost.
    if (photo && edits) {
        const EditState state = readState(*edits).value_or(EditState());
        // The crop is left out because it is applied separately in the next line; only the
        // adjustments are left for the renderer.
        const QByteArray values = encodeJSON(EditState{.values = state.values});
        if (state.cropState) photo = croppedAgain(photo->cgImage(), *state.cropState);
        photo = co_await onPool([photo, values, crop = item->cropInfo.get()] {
            const Ref<UIImage> adjusted = photo ? PhotoEditorRenderer::render(photo, values) : nullptr;
            return adjusted && crop ? applyCropInfo(adjusted, *crop) : adjusted;
        });
    }
    co_return co_await onPool([look, photo] { return withGround(look, photo); });
}

// Moves the file into the item, which keeps its picture if that fails.
bool take(TransformableItem& item, const QUrl& file) {
    const QString name = uuidString() + u".heic"_s;
    if (auto* photo = dynamic_cast<ImageItem*>(&item)) {
        const QString before = photo->imageName;
        const Ref<UIImage> old = photo->image();
        photo->objectWillChange.send();
        photo->imageName = name;
        photo->replaceImage(file);
        if (photo->image() != old) return true;
        photo->imageName = before;
    } else if (auto* sticker = dynamic_cast<Sticker*>(&item)) {
        const auto before = sticker->imageName.get();
        const Ref<UIImage> old = sticker->image();
        sticker->imageName = name;
        sticker->replaceImage(file, 1, true);
        if (sticker->image() != old) return true;
        sticker->imageName = before;
    }
    return false;
}

// Whether the item's own picture is what was cut out, so that its file can be kept as it is.
bool showsItsFile(const TransformableItem& item) {
    // Edits or a tint make the look differ from the file, and without a name there is no file to
    // refer to.
    const auto* sticker = dynamic_cast<const Sticker*>(&item);
    return !item.photoEditState.get() && item.pictureName() && !(sticker && sticker->tintColor.get());
}

// The name of a new file of the project. Without it, the cut-out is as good, but final.
std::optional<QString> keptInProject(const std::optional<QUrl>& file, const std::optional<QUrl>& folder) {
    const QString name = uuidString() + u".png"_s;
    const auto target = file ? projectFile(folder, name) : std::nullopt;
    if (!target) return std::nullopt;
    try {
        FileManager::moveItem(*file, *target);
        return name;
    } catch (const Error& error) {
        print(u"A cut-out cannot be kept: "_s + error.localizedDescription());
        return std::nullopt;
    }
}

// Light and colours lie over the cut-out as they did over the photo, to be changed on any day.
struct Adjusted {
    AdjustmentValues values;
    // The item without them.
    Ref<TransformableItem> plain;

    // Gives nothing for an item without readable edits, with adjustments that are all at their
    // defaults, or with a crop of its own. In those cases `keep` leaves any adjustments in the
    // pixels.
    static std::optional<Adjusted> of(const Ref<TransformableItem>& item) {
        const auto& edits = item->photoEditState.get();
        auto state = edits && !item->cropInfo.get() ? readState(*edits) : std::nullopt;
        if (!state || state->values == AdjustmentValues()) return std::nullopt;
        // The exchange takes the values out of `state`, so what is encoded for `plain` in the next
        // line is the rest, such as a crop. If nothing remains, `plain` has no edits at all.
        const Adjusted result{std::exchange(state->values, {}), as<TransformableItem>(item->snapshot())};
        result.plain->photoEditState = state->isEmpty() ? std::nullopt : std::optional(encodeJSON(*state));
        return result;
    }
};

// A cut-out that was cropped since is mended as a whole, so that its crop can still be changed.
struct Uncropped {
    Ref<UIImage> cutout;
    // What the item was told, with the mended part.
    QByteArray edits;
};

// The mask `now`, but for what differs from `before` only by rounding: no brush has been there.
Ref<CGImage> withoutRounding(const Ref<CGImage>& now, const Ref<CGImage>& before) {
    QImage mask = now->pixels();
    for (int y = 0; y < mask.height(); ++y) {
        const uchar* old = before->pixels().constScanLine(y);
        uchar* row = mask.scanLine(y);
        // With an old value of 200, a new 203 goes back to 200, while 204 is kept as a stroke of
        // the brush.
        for (int x = 0; x < mask.width(); ++x)
            if (std::abs(row[x] - old[x]) <= 3) row[x] = old[x];
    }
    return make<CGImage>(mask);
}

// `part` is the mended crop, without adjustments.
Task<std::optional<Uncropped>> uncropped(Ref<TransformableItem> item, Ref<UIImage> part) {
    const auto source = item->sourceOfCutout();
    const auto file = source ? projectFile(item->projectURL, source->photo) : std::nullopt;
    const auto& edits = item->photoEditState.get();
    if (!file || !edits || item->cropInfo.get()) co_return std::nullopt;
    const auto plain = as<TransformableItem>(item->snapshot());
    plain->photoEditState = std::nullopt;
    if (!showsItsFile(*plain)) co_return std::nullopt;
    const auto stored = co_await onPool(
        [edits = *edits, folder = item->projectURL] { return StoredEdit::read(withPhotoEditFiles(edits, folder)); });
    if (!stored || !stored->state.cropState || !stored->bakedBase) co_return std::nullopt;
    Beginning whole;
    Ref<CGImage> before, now;
    co_await onPool([&] {
        // With a `cropBase`, the crop was taken from that image; without one, it was taken from
        // the item's own picture.
        const auto cutout = stored->cropBase ? make<UIImage>(stored->cropBase) : pictureBeforeEdits(plain);
        const Ref<UIImage> photo = UIImage::fromFile(file->toLocalFile());
        if (cutout && photo) whole = withGround(cutout, upright(photo));
        // The mask of the crop as it was stored and as it came back. Comparing them is what shows
        // where the person has worked.
        before = maskOf(stored->bakedBase->pixels());
        now = maskOf(part->cgImage()->pixels());
        if (before->pixels().size() == now->pixels().size()) now = withoutRounding(now, before);
    });
    const auto mask = whole.mask ? withChangedCrop(whole.mask, before, now, *stored->state.cropState) : nullptr;
    if (!mask) co_return std::nullopt;
    co_return co_await onPool([&] {
        // The mended part becomes the baked base, while the whole cut-out becomes the item's
        // picture. Values and crop stay as they were, so both can still be changed.
        const EditState state{
            .values = stored->state.values, .cropState = stored->state.cropState, .bakedBasePNG = pngData(part)};
        const QByteArray data = encodeJSON(state);
        return std::optional(Uncropped{make<UIImage>(cutOut(whole.picture->cgImage(), mask)),
                                       plain->projectURL ? photoEditsInFiles(data, *plain->projectURL, {}) : data});
    });
}

// Runs in two halves. Up to the check for cancellation it only reads the item and writes new
// files; after it the item is changed without another suspension, so no other task finds it half
// done.
Task<bool> keep(Ref<EditorPreviewModel> element, Beginning beginning, std::function<void()> edited,
                Ref<UIImage> cutout) {
    const auto item = as<TransformableItem>(element->item.get());
    // What the screen returned, adjustments included. It is kept for display at the end, because
    // `cutout` may be replaced by one without them.
    const Ref<UIImage> look = cutout;
    auto adjusted = item ? Adjusted::of(item) : std::nullopt;
    const Beginning plain = adjusted ? co_await beginningOf(adjusted->plain) : Beginning();
    // Without a plain picture to cut, the adjustments stay in the pixels and must not be stored a
    // second time as values.
    if (!plain.picture) {
        adjusted.reset();
    } else {
        beginning = plain;
        // Only the outline is taken from the result; the colours come from the photo without
        // adjustments, which are stored as values further down. With both, they would be applied
        // twice.
        cutout = co_await onPool([look, photo = plain.picture] {
            return make<UIImage>(cutOut(upright(photo)->cgImage(), maskOf(look->cgImage()->pixels())), photo->scale());
        });
    }
    const auto whole = item && beginning.mask ? co_await uncropped(item, cutout) : std::nullopt;
    const auto file = co_await onPool([made = whole ? whole->cutout : cutout] { return temporaryPicture(made); });
    // These are read before `take` gives the item its new name and before its edits are cleared.
    const auto former = item ? item->sourceOfCutout() : std::nullopt;
    const auto name = item ? item->pictureName() : std::nullopt;
    const bool hasEdits = item && item->photoEditState.get();
    CutoutSource source;
    if (whole) {
        // `uncropped` succeeds only for an item that has a source, so `former` is set. Photo and
        // original stay the same, and only the cut-out gets a new name below.
        source = *former;
    } else if (item && showsItsFile(adjusted ? *adjusted->plain : *item)) {
        // An item cut again over its old photo keeps that photo and its original. Otherwise the
        // item's present file becomes the photo that the next cut begins with.
        const bool isAgain = former && beginning.mask;
        source.photo = isAgain ? former->photo : *name;
        if (isAgain) source.original = former->original;
    } else if (item) {
        // The picture on the screen is in no file of the project, so it is written to a new one.
        // The original stays the earliest file known: the former original, else the former photo,
        // else the item's present picture.
        const auto ground = co_await onPool([picture = beginning.picture] { return temporaryPicture(picture); });
        source.photo = keptInProject(ground, item->projectURL).value_or(QString());
        source.original = !former ? name : former->original ? former->original : former->photo;
    }

    // Who has left meanwhile wants the photo as it was.
    if (Task<>::isCancelled()) co_return false;
    element->modelChangeState = EditorPreviewModelState::editing;
    const bool isKept = file && item && take(*item, *file);
    if (isKept) {
        source.cutout = item->pictureName().value_or(QString());
        item->cutoutSource = source.photo.isEmpty() ? std::nullopt : std::optional(source);
        // The new picture already contains these edits or has them stored apart, so left in place
        // they would be applied again. Those that can still be changed come back just below.
        if (hasEdits) {
            item->photoEditState = std::nullopt;
            item->cropInfo = std::nullopt;
            item->transformation = std::nullopt;
        }
        if (whole) {
            setPhotoEdits(*item, whole->edits);
        } else if (adjusted) {
            setPhotoEdits(*item, encodeJSON(EditState{.values = adjusted->values}));
        }
        // `look` already has the adjustments and the crop in it, so it can be shown without
        // rendering the stored edits first.
        element->applyImage(adjusted || whole ? look : item->editedImage());
        tell(edited);
    }
    element->modelChangeState = EditorPreviewModelState::finished;
    if (isKept) co_return true;
    const auto toast = make<ToastView>();
    toast->setTitle(localized("editor.not_saved"));
    toast->setDismisTimer();
    toast->showNotification();
    co_return false;
}

} // namespace

void openBackgroundRemoval(const Ref<EditorPreviewModel>& element, std::function<void()> edited) {
    reportEvent(u"Editor"_s, {{"ShowRemoveBGController", ""}});
    const auto item = as<TransformableItem>(element->item.get());
    const Ref<UIViewController> top = topControllerThatStays();
    if (!item || !top) return;
    Task<>::start([=]() -> Task<> {
        const auto former = as<TransformableItem>(item->snapshot());
        const Beginning beginning = co_await beginningOf(item);
        // The person may have clicked twice, or gone on.
        if (!beginning.picture || element->isGone() || topControllerThatStays() != top) co_return;
        // The item was changed while its picture was read, so the reading starts over with its
        // present state.
        if (!showsStill(*element, *former)) co_return openBackgroundRemoval(element, edited);
        const auto screen = make<RemoveBackgroundViewController>(beginning.picture, beginning.mask);
        screen->saveHandler = [element, beginning, edited](Ref<UIImage> cutout) {
            return keep(element, beginning, edited, cutout);
        };
        // The screen shows adjusted colours, so it also gets a way to the photo without them. That
        // one is only made when asked for.
        if (const auto adjusted = Adjusted::of(item)) {
            screen->photoBefore = [plain = adjusted->plain]() -> Task<Ref<UIImage>> {
                co_return (co_await beginningOf(plain)).picture;
            };
        }
        screen->setModalPresentationStyle(UIModalPresentationStyle::fullScreen);
        top->present(screen, true);
    });
}
