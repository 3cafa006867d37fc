#include "Vantile/app/SystemPresenters.h"

#include "OrvaneKit/OrvaneAlert.h"
#include "PellamComponents/shareSheet.h"
#include "Vantile/app/WindowLookups.h"

void presentShareSheet(const QUrl& file) {
    if (const auto top = topPresentedViewController()) top->present(makeShareSheet({file}), true);
}

Ref<ToastView> showToast(const QString& title, const QString& message, double seconds) {
    const auto toast = make<ToastView>();
    toast->setTitle(title);
    toast->setMessage(message);
    toast->setDismisTimer(seconds);
    toast->showNotification();
    return toast;
}

void showCheckInternetAlert() {
    OrvaneAlert().title("✌️").roundedMessage("common.check_internet").cancelAction("Ok").show();
}
