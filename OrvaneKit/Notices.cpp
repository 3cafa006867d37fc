/*
 * Composes ready-made alerts with OrvaneAlert and shows them at once, with no presenter named. The
 * texts pass through its localization, so they may be keys, and the answers come back later
 * through the closures.
 */
#include "OrvaneKit/Notices.h"

#include "OrvaneKit/OrvaneAlert.h"
#include "platform/ui/UIApplication.h"

using namespace Qt::StringLiterals;

namespace {

void showNotice(const char* sign, const char* message) {
    OrvaneAlert().title(QString::fromUtf8(sign)).roundedMessage(QLatin1String(message)).defaultAction(u"Ok"_s).show();
}

} // namespace

void ErrorAlert::showNoInternet() {
    showNotice("😭", "errors.noInternet");
}

void ErrorAlert::showError() {
    showNotice("👀", "errors.error");
}

void showNeedPermissonAlert(const QString& message, std::function<void(bool)> cancelAction) {
    OrvaneAlert()
        .title(u"💔"_s)
        .roundedMessage(message)
        .defaultAction(u"main.goAndAccess"_s,
                       [](UIAlertAction&) {
                           if (const auto& open = UIApplication::shared().openSettings) open();
                       })
        .cancelAction(u"main.close"_s,
                      [cancel = std::move(cancelAction)](UIAlertAction&) {
                          // True is the only value ever passed. The default argument is an empty
                          // function, which would throw if called.
                          if (cancel) cancel(true);
                      })
        .show();
}
