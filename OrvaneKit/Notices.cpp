#include "OrvaneKit/Notices.h"

#include "OrvaneKit/OrvaneAlert.h"
#include "platform/ui/UIApplication.h"

namespace {

void showNotice(const char* sign, const char* message) {
    OrvaneAlert()
        .title(QString::fromUtf8(sign))
        .roundedMessage(QLatin1String(message))
        .defaultAction(QStringLiteral("Ok"))
        .show();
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
        .title(QStringLiteral("💔"))
        .roundedMessage(message)
        .defaultAction(QStringLiteral("main.goAndAccess"),
                       [](UIAlertAction&) {
                           if (const auto& open = UIApplication::shared().openSettings) open();
                       })
        .cancelAction(QStringLiteral("main.close"),
                      [cancel = std::move(cancelAction)](UIAlertAction&) {
                          if (cancel) cancel(true);
                      })
        .show();
}
