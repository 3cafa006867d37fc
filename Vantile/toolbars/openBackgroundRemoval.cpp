#include "Vantile/toolbars/openBackgroundRemoval.h"

#include "OrvaneKit/Callback.h"
#include "OrvaneKit/Controllers.h"
#include "PellamComponents/ToastView.h"
#include "Vantile/cutout/RemoveBackgroundViewController.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/imports/temporaryPicture.h"
#include "Vantile/items/ImageItem.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/toolbars/openPhotoEditor.h"
#include "platform/foundation/Analytics.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/UUID.h"
#include "platform/graphics/UIImage.h"

namespace {

// Moves the file into the item, which keeps its picture if that fails.
bool take(TransformableItem& item, const QUrl& file) {
    const QString name = uuidString() + QStringLiteral(".heic");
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

Task<bool> keep(Ref<EditorPreviewModel> element, bool hasEditsWithin, std::function<void()> edited,
                Ref<UIImage> cutout) {
    const auto file = co_await onPool([cutout] { return temporaryPicture(cutout); });
    const auto item = as<TransformableItem>(element->item.get());
    element->modelChangeState = EditorPreviewModelState::editing;
    const bool isKept = file && item && take(*item, *file);
    if (isKept) {
        if (hasEditsWithin) {
            item->photoEditState = std::nullopt;
            item->cropInfo = std::nullopt;
            item->transformation = std::nullopt;
        }
        element->applyImage(item->editedImage());
        tell(edited);
    }
    element->modelChangeState = EditorPreviewModelState::finished;
    if (isKept) co_return true;
    const auto toast = make<ToastView>();
    toast->setTitle(localized(QStringLiteral("editor.not_saved")));
    toast->setDismisTimer();
    toast->showNotification();
    co_return false;
}

} // namespace

void openBackgroundRemoval(const Ref<EditorPreviewModel>& element, std::function<void()> edited) {
    reportEvent(QStringLiteral("Editor"), {{"ShowRemoveBGController", ""}});
    const auto item = as<TransformableItem>(element->item.get());
    // What the photo editor did may be part of the picture itself, so it is cut out as it looks.
    const bool hasEdits = item && item->photoEditState.get();
    const Ref<UIImage> picture = hasEdits ? item->editedImage() : pictureBeforeEdits(item);
    const Ref<UIViewController> top = topController();
    if (!picture || !top) return;
    const auto screen = make<RemoveBackgroundViewController>(picture);
    screen->saveHandler = [element, hasEdits, edited](Ref<UIImage> cutout) {
        return keep(element, hasEdits, edited, cutout);
    };
    screen->setModalPresentationStyle(UIModalPresentationStyle::fullScreen);
    top->present(screen, true);
}
