/*
 * Passes on the project's own answer and shows a toast if it is no, so callers need no message
 * themselves.
 */
#include "Vantile/toolbars/canAddPage.h"

#include "PellamComponents/ToastView.h"
#include "Vantile/store/Project.h"
#include "platform/foundation/Localized.h"

bool canAddPage(const Project& project) {
    if (project.canAddPage()) return true;
    const auto toast = make<ToastView>();
    toast->setTitle(localized("carousel.pages_limit"));
    toast->setDismisTimer();
    toast->showNotification();
    return false;
}
