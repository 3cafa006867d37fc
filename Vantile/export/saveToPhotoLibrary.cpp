#include "Vantile/export/saveToPhotoLibrary.h"

#include "PellamComponents/ToastView.h"
#include "PellamComponents/shareSheet.h"
#include "Vantile/export/ExportFiles.h"
#include "Vantile/export/ExportResult.h"
#include "Vantile/export/ShareDestinations.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"
#include "platform/photos/PHPhotoLibrary.h"
#include "platform/ui/UIFeedbackGenerator.h"

using namespace Qt::StringLiterals;

void tellOfSaving(const std::optional<Error>& error) {
    using Feedback = UINotificationFeedbackGenerator::FeedbackType;
    const auto toast = make<ToastView>();
    toast->setImage(UIImage::named(u"photoSticker"_s));
    toast->setMessage(error ? saveFailureMessage(error) : localized("generation.saveToPhoto"));
    UINotificationFeedbackGenerator().notificationOccurred(error ? Feedback::error : Feedback::success);
    if (!error) toast->onTap = [] { showFolder(QUrl::fromLocalFile(PHPhotoLibrary::ownFolder())); };
    toast->setDismisTimer();
    toast->showNotification();
}

Task<bool> saveToPhotoLibrary(Ref<UIImage> picture, QString name) {
    std::optional<Error> failure;
    try {
        ExportResult result{ExportType::image, {}};
        result.files.push_back(co_await onPool([picture] {
            const QUrl file = newExportFile(".png");
            writePNG(upright(picture)->cgImage(), file);
            return file;
        }));
        nameFiles(result, name);
        failure = co_await continuation<std::optional<Error>>([&](const Continuation<std::optional<Error>>& saved) {
            saveToPhotos(result, [saved](const std::optional<Error>& error) { saved.resume(error); });
        });
    } catch (const Error& error) {
        failure = error;
    } catch (const std::bad_alloc&) {
        failure = ShareError(ShareError::fileError);
    }
    tellOfSaving(failure);
    co_return !failure;
}
