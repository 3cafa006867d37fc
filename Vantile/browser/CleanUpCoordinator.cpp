#include "Vantile/browser/CleanUpCoordinator.h"

#include "OrvaneKit/Controllers.h"
#include "PhotoEditorKit/EditSession.h"
#include "Vantile/export/saveToPhotoLibrary.h"
#include "Vantile/imports/PhotoPicker.h"
#include "Vantile/imports/copyPicked.h"
#include "platform/declarative/UIHostingController.h"
#include "platform/foundation/Analytics.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"

using namespace Qt::StringLiterals;

namespace {

const QString event = u"PhotoEditor"_s;

} // namespace

void CleanUpCoordinator::start(UIViewController& screen) {
    retain = Ref(this);
    PhotoPicker picker{.maxCount = 1, .filter = PHPickerFilter::images};
    picker.assetsPicked = weakly(this, [](CleanUpCoordinator& self, const std::vector<PickedAsset>& photos) {
        Task<>::start([self = Ref(&self), photos]() -> Task<> {
            co_await self->edit(photos.empty() ? nullptr : co_await wholePictureToOpen(photos.front()), false);
        });
    });
    screen.present(make<UIHostingController>(picker), true);
}

Task<> CleanUpCoordinator::edit(Ref<UIImage> photo, bool isUnsaved) {
    const Ref<UIViewController> top = topControllerThatStays();
    if (!photo || !top) {
        retain = nullptr;
        co_return;
    }
    const PhotoPreview preview = co_await onPool([&photo, side = PhotoPreview::sideFor(top->view()->bounds().size)] {
        photo = upright(photo);
        return PhotoPreview(photo->cgImage(), side);
    });
    // Who has gone on to something else is not called back, unless the photo would be lost.
    const Ref<UIViewController> now = topControllerThatStays();
    if (now != top && !isUnsaved) {
        retain = nullptr;
        co_return;
    }
    reportEvent(event, {{"Opened", "cleanUp"}});
    const auto editor =
        make<PhotoEditorViewController>(photo, std::nullopt, PhotoEditorViewController::LaunchMode::cleanUp);
    editor->session().readyPreviews = {preview};
    editor->isPhotoUnsaved = isUnsaved;
    editor->setDoneButtonColors(UIColor::named(u"premium_subtitles"_s), UIColor::black());
    editor->delegate = this;
    editor->setModalPresentationStyle(UIModalPresentationStyle::fullScreen);
    now->present(editor, true);
}

void CleanUpCoordinator::photoEditorDidFinish(PhotoEditorViewController& editor, const Ref<UIImage>& image,
                                              const std::optional<QByteArray>& state) {
    reportEvent(event, {{"Done", state ? "edited" : "no edits"}});
    if (!image) return editor.dismiss(true, [self = Ref(this)] { self->retain = nullptr; });
    // The program does not end while the editor is there: it goes when the photo is safe.
    Task<>::start([self = Ref(this), editor = Ref(&editor), image]() -> Task<> {
        const bool isSaved = co_await saveToPhotoLibrary(image, localized("mainview.clean_up"));
        editor->dismiss(true,
                        [self, image, isSaved] { isSaved ? void(self->retain = nullptr) : self->tryAgain(image); });
    });
}

// If there is no room for it, the person finds it again in the editor.
void CleanUpCoordinator::tryAgain(const Ref<UIImage>& photo) {
    Task<>::start([self = Ref(this), photo] { return self->edit(photo, true); });
}

void CleanUpCoordinator::photoEditorDidCancel(PhotoEditorViewController& editor) {
    reportEvent(event, {{"Cancelled", ""}});
    editor.dismiss(true, [self = Ref(this)] { self->retain = nullptr; });
}
