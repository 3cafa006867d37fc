/*
 * Presents the share sheet for one file, or a message about the network.
 */
#include "Vantile/app/SystemPresenters.h"

#include "OrvaneKit/OrvaneAlert.h"
#include "PellamComponents/shareSheet.h"
#include "Vantile/app/WindowLookups.h"

void presentShareSheet(const QUrl& file) {
    // With no screen to present from, nothing is shown.
    if (const auto top = topPresentedViewController()) top->present(makeShareSheet({file}), true);
}

void showCheckInternetAlert() {
    OrvaneAlert().title("✌️").roundedMessage("common.check_internet").cancelAction("Ok").show();
}
