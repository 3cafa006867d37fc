#include "PellamComponents/shareSheet.h"

#include "PellamComponents/ToastView.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/OpenURL.h"
#include "platform/screens/UIActivityViewController.h"

namespace {

void tellOutcome(const QString& name, UIActivityType activity, bool completed) {
    switch (activity) {
    case UIActivityType::saveToDownloads: {
        const auto toast = showToast(name, localized(completed ? "generation.saveToPhoto" : "photos.not_copied"));
        if (completed) toast->onTap = [] { showFolder(UIActivityViewController::downloads()); };
        return;
    }
    case UIActivityType::copyToPasteboard:
        showToast(name, localized(completed ? "generation.copyToBuffer" : "photos.not_copied"));
        return;
    case UIActivityType::openInOtherProgram:
        if (!completed) showToast(name, localized("share.no_program"));
    }
}

} // namespace

Ref<UIViewController> makeShareSheet(const std::vector<QUrl>& files, std::function<void(bool completed)> finished) {
    const auto sheet = make<UIActivityViewController>(files);
    sheet->completion = [name = files.empty() ? QString() : files.front().fileName(),
                         finished = std::move(finished)](std::optional<UIActivityType> activity, bool completed) {
        if (activity) tellOutcome(name, *activity, completed);
        if (finished) finished(completed);
    };
    return sheet;
}

void showFolder(const QUrl& folder) {
    if (!openFile(folder)) showToast(folder.fileName(), folder.toLocalFile());
}
