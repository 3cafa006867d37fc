/*
 * Opens the photo editor on an element's picture and writes the outcome back as edits, leaving the
 * picture file alone. `openPhotoEditor` gathers the unedited picture, the stored edits and the
 * previews, on the pool if they are not at hand, and `show` builds the editor from them. A
 * `PhotoEditing` delegate then holds the element until the person finishes or cancels. A plain
 * crop of the element is handed over to the editor's own state, and is removed from the element
 * only when edits are saved.
 */
#include "Vantile/toolbars/openPhotoEditor.h"

#include "OrvaneKit/Callback.h"
#include "OrvaneKit/Controllers.h"
#include "OrvaneKit/DelegateWrapper.h"
#include "PellamFoundation/Images.h"
#include "PhotoEditorKit/EditSession.h"
#include "PhotoEditorKit/cropAgain.h"
#include "Vantile/catalogue/model/StickerModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/imports/BusySign.h"
#include "Vantile/items/ImageItem.h"
#include "Vantile/items/PhotoEdits.h"
#include "Vantile/items/ProjectFile.h"
#include "Vantile/items/Sticker.h"
#include "platform/foundation/Analytics.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Task.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/CGImageSource.h"
#include "platform/graphics/UIImage.h"

#include <algorithm>
#include <utility>

using namespace Qt::StringLiterals;

namespace {

using LaunchMode = PhotoEditorViewController::LaunchMode;

const QString event = u"PhotoEditor"_s;

const char* name(LaunchMode mode) {
    switch (mode) {
    case LaunchMode::adjust:
        return "adjust";
    case LaunchMode::crop:
        return "crop";
    default:
        return "cleanUp";
    }
}

// A photo that was cropped and then cut out has lost the rest: the way to the file that still has it.
std::function<Ref<UIImage>()> photoBeforeCrop(const TransformableItem& item, CGSize size) {
    // An empty function means that there is nothing more to offer: no original is known, its file
    // is gone, or it has the same size as the picture.
    const auto source = item.sourceOfCutout();
    const auto file = source && source->original ? projectFile(item.projectURL, *source->original) : std::nullopt;
    if (!file || !FileManager::fileExists(*file)) return {};
    const auto photo = CGImageSource::create(FileManager::read(*file));
    // If the size cannot be read, the picture's own stands in for it, so the comparison below
    // finds no difference and nothing is offered.
    const CGSize before = photo ? photo->size(0) : size;
    // However the camera was held.
    if (std::minmax(before.width, before.height) == std::minmax(size.width, size.height)) return {};
    return [path = file->toLocalFile()] { return UIImage::fromFile(path); };
}

// A photo that fills the place of another one is cut to its shape. That is a crop like any other, to be moved and taken
// back. Files may have crops that are turned: these stay on top of all edits.
bool takeUpCrop(const CropInfo& crop, const Ref<UIImage>& photo, std::optional<StoredEdit>& stored) {
    // Only a crop that was neither moved, turned nor scaled can be written as a frame, and only if
    // the edits have no crop yet. Otherwise it stays with the element.
    if (crop.translation != CGPoint() || crop.rotation != 0 || crop.scale != 1 || (stored && stored->state.cropState))
        return false;
    StoredEdit edit = stored.value_or(StoredEdit(EditState()));
    // The crop lies over what the editor has already baked, if there is such an image, and over
    // the upright photo otherwise.
    const Ref<CGImage> whole = edit.bakedBase ? edit.bakedBase : upright(photo)->cgImage();
    const CropState frame = filledFrame(CGSize{double(whole->width()), double(whole->height())},
                                        crop.cropSize.width / crop.cropSize.height);
    const Ref<UIImage> cropped = croppedAgain(whole, frame);
    if (!cropped) return false;
    // The cropped image becomes the new baked base and the former one is kept as `cropBase`, so
    // that the crop can be undone or moved. Without a former one, `cropBase` is empty and the
    // photo itself is the base.
    edit.cropBase = std::exchange(edit.bakedBase, cropped->cgImage());
    edit.state.cropState = frame;
    stored = edit;
    return true;
}

// Belongs to one opening of the editor. Both ways out go through `close`, which dismisses the
// editor and takes this delegate off it.
class PhotoEditing final : public Object, public PhotoEditorViewControllerDelegate {
public:
    Ref<EditorPreviewModel> element;
    std::function<void()> edited;
    // What is stored of the edits will hold the crop of the element.
    bool hasTakenCrop = false;

    void photoEditorDidFinish(PhotoEditorViewController& editor, const Ref<UIImage>& image,
                              const std::optional<QByteArray>& state) override {
        reportEvent(event, {{"Done", state ? "edited" : "no edits"}});
        // `close` removes the wrapper that ties this object to the editor, while its fields are
        // still needed below.
        const Ref<PhotoEditing> alive(this);
        close(editor);
        const auto item = as<TransformableItem>(element->item.get());
        // Who only looked has changed nothing.
        if (!item || !state || !editor.session().canUndo()) return;
        element->modelChangeState = EditorPreviewModelState::editing;
        // A crop from before fits a photo of the old shape only.
        const auto& crop = item->cropInfo.get();
        // The crop of the element goes if the editor has taken it over, or if the new image has
        // another shape than the one the crop was made for. Its transformation goes with it.
        if (hasTakenCrop || (crop && image && !hasShape(image->size(), crop->imageViewSize))) {
            item->cropInfo = std::nullopt;
            item->transformation = std::nullopt;
        }
        setPhotoEdits(*item, *state);
        // The same will be made of what the element stores, later.
        if (image && !item->cropInfo.get()) element->applyImage(image);
        // Called before `finished`, so that what the caller changes belongs to the same step of
        // undo.
        tell(edited);
        element->modelChangeState = EditorPreviewModelState::finished;
    }

    void photoEditorDidCancel(PhotoEditorViewController& editor) override {
        reportEvent(event, {{"Cancelled", ""}});
        close(editor);
    }

private:
    // Compares the ratios without dividing and allows for rounding to whole pixels. For 1001 x 750
    // and 400 x 300 the difference is 300300 - 300000 = 300, within 1751; for 1000 x 1000 it is
    // 100000, far above 2000.
    static bool hasShape(CGSize one, CGSize other) {
        return std::abs(one.width * other.height - one.height * other.width) <= one.width + one.height;
    }
    static void close(PhotoEditorViewController& editor) {
        editor.dismiss(true);
        DelegateWrapper<PhotoEditorViewController, PhotoEditing>::remove(editor);
    }
};

// The element must hold a `TransformableItem`, as its fields are read without a check;
// `openPhotoEditor` makes sure of it.
void show(const Ref<EditorPreviewModel>& element, const Ref<UIImage>& picture, std::optional<StoredEdit> stored,
          std::vector<PhotoPreview> previews, LaunchMode launchMode, std::function<void()> edited,
          UIViewController& over) {
    reportEvent(event, {{"Opened", name(launchMode)}});
    const auto photo = as<TransformableItem>(element->item.get());
    const auto& crop = photo->cropInfo.get();
    // This has to come before `stored` is moved into the editor, because it may add the crop to
    // it, or create it for a photo without edits.
    const bool hasTakenCrop = crop && takeUpCrop(*crop, picture, stored);
    const auto editor = make<PhotoEditorViewController>(picture, std::move(stored), launchMode);
    editor->session().readyPreviews = std::move(previews);
    editor->firstPhoto = photoBeforeCrop(*photo, picture->size());
    if (photo->projectURL)
        editor->keepState = [folder = *photo->projectURL, former = photo->photoEditState.get()](const auto& whole) {
            return photoEditsInFiles(whole, folder, former);
        };
    editor->setDoneButtonColors(UIColor::named(u"systemYellow"_s), UIColor::black());
    editor->setModalPresentationStyle(UIModalPresentationStyle::fullScreen);
    const auto editing = DelegateWrapper<PhotoEditorViewController, PhotoEditing>::obtain(
        *editor, [&](PhotoEditing& delegate) { editor->delegate = &delegate; });
    editing->element = element;
    editing->edited = std::move(edited);
    editing->hasTakenCrop = hasTakenCrop;
    over.present(editor, true);
}

} // namespace

// Edits and crop are cleared on a snapshot, so the item keeps its own. Gives null for an item of
// another kind.
Ref<UIImage> pictureBeforeEdits(const Ref<TransformableItem>& item) {
    const auto plain = item ? as<TransformableItem>(item->snapshot()) : nullptr;
    if (!plain) return nullptr;
    plain->photoEditState = std::nullopt;
    plain->cropInfo = std::nullopt;
    return plain->wholeEditedImage();
}

// Compares just what decides the look of the picture: its name, its edits and its crop. Moving the
// element meanwhile does not make what was read outdated.
bool showsStill(const EditorPreviewModel& element, const TransformableItem& former) {
    const auto now = as<TransformableItem>(element.item.get());
    return now && now->pictureName() == former.pictureName() && now->photoEditState == former.photoEditState &&
           now->cropInfo == former.cropInfo;
}

bool canOpenPhotoEditor(const EditorPreviewModel& element) {
    const Ref<ItemIdentifiable> item = element.item;
    if (const auto photo = as<ImageItem>(item)) return photo->image() && !isMoving(photo->image());
    const auto sticker = as<Sticker>(item);
    return sticker && !sticker->isAnimated() && (sticker->image() || sticker->sticker);
}

void openPhotoEditor(const Ref<EditorPreviewModel>& element, LaunchMode launchMode, std::function<void()> edited) {
    const auto item = as<TransformableItem>(element->item.get());
    const Ref<UIViewController> top = topControllerThatStays();
    if (!item || !top) return;
    const bool isEdited = bool(item->photoEditState.get());
    // An unedited picture that is already in memory opens without waiting. Everything else is read
    // on the pool, under a busy sign.
    if (!isEdited && item->hasWholeImage()) {
        const Ref<UIImage> picture = pictureBeforeEdits(item);
        if (picture) show(element, picture, std::nullopt, {}, launchMode, std::move(edited), *top);
        return;
    }
    Task<>::start([=]() -> Task<> {
        const BusySign sign;
        // The snapshot serves twice: the pool reads from it instead of the live item, and
        // `showsStill` compares the element with it afterwards.
        const auto copy = as<TransformableItem>(item->snapshot());
        const Ref<UIImage> picture = co_await onPool([copy]() -> Ref<UIImage> {
            const auto found = pictureBeforeEdits(copy);
            return found ? upright(found) : nullptr;
        });
        std::optional<StoredEdit> stored;
        if (isEdited) {
            stored = co_await onPool([state = *copy->photoEditState.get(), folder = copy->projectURL] {
                return StoredEdit::read(withPhotoEditFiles(state, folder));
            });
        }
        if (!picture) co_return;
        std::vector<PhotoPreview> previews =
            co_await onPool([photo = picture->cgImage(), baked = stored ? stored->bakedBase : nullptr,
                             side = PhotoPreview::sideFor(top->view()->bounds().size)] {
                // One preview is for the photo and, if edits were baked, a second for the baked
                // image. Made here, they need not be computed on the main loop when the editor
                // opens.
                std::vector<PhotoPreview> made{{photo, side}};
                if (baked) made.emplace_back(baked, side);
                return made;
            });
        // The person may have clicked twice, or gone on.
        if (element->isGone() || topControllerThatStays() != top) co_return;
        // All that was read belongs to an older state, so everything starts again from the present
        // one.
        if (!showsStill(*element, *copy)) co_return openPhotoEditor(element, launchMode, edited);
        show(element, picture, std::move(stored), std::move(previews), launchMode, edited, *top);
    });
}
