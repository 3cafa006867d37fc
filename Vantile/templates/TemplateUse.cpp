#include "Vantile/templates/TemplateUse.h"

#include "PellamComponents/ToastView.h"
#include "Vantile/app/AppSession.h"
#include "Vantile/app/SystemPresenters.h"
#include "Vantile/backend/TemplatesConfigStore.h"
#include "Vantile/backend/TemplatesReachability.h"
#include "Vantile/store/Project.h"
#include "Vantile/templates/NetworkError.h"
#include "Vantile/templates/TemplatesNetworkManager.h"
#include "Vantile/templates/templatesErrorMessage.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/URLError.h"

#include <QFile>

namespace {

constexpr double successSeconds = 3, errorSeconds = 4;

QString percentage(double fraction) {
    return QString::number(int(std::clamp(fraction, 0.0, 1.0) * 100)) + u'%';
}

} // namespace

Task<> TemplateUse::start(TemplateProject project, OpenTemplateProject open) {
    if (isDownloading) co_return;
    if (!TemplatesReachability::shared().isReachable())
        co_return co_await fail(templatesErrorMessage(URLError(URLError::notConnectedToInternet)));

    isDownloading = true;
    outcome = std::nullopt;
    const Ref<ToastView> toast = showToast(localized("viewer.downloading"), percentage(0), 0);
    Ref<Project> made;
    QString reason = localized("template.error.importFailed");
    try {
        made = co_await fetch(project, [toast](double fraction) { toast->setMessage(percentage(fraction)); });
    } catch (const Error& error) {
        reason = templatesErrorMessage(error);
    }
    isDownloading = false;
    toast->hide();
    if (!made) {
        co_await fail(reason);
    } else if (open) {
        open(made);
    } else {
        co_await show({.isSuccess = true}, successSeconds);
    }
}

Task<> TemplateUse::fail(QString reason) {
    showToast(localized("status.error"), reason);
    co_await show({.message = reason}, errorSeconds);
}

Task<Ref<Project>> TemplateUse::fetch(TemplateProject project, std::function<void(double)> progress) {
    const Ref<TemplatesNetworkManager> manager = TemplatesNetworkManager::shared();
    const auto found = manager->configStore->urlResolver().resolveProjectFileURLs(project.projectUrl);
    if (!found) throw NetworkError(NetworkError::invalidURL);
    std::vector<QUrl> addresses{found->primary};
    addresses.insert(addresses.end(), found->fallbacks.begin(), found->fallbacks.end());
    const QUrl file = co_await manager->downloadProject(std::move(addresses), std::move(progress));
    Task<>::start([manager, id = project.id] { return manager->updateRank(id, false); });
    const Ref<Project> made = co_await AppSession::shared()->importProject(file, true);
    QFile::remove(file.toLocalFile());
    co_return made;
}

Task<> TemplateUse::show(Outcome next, double seconds) {
    const int number = ++outcomes;
    outcome = std::move(next);
    co_await Task<>::sleepQuietly(seconds);
    if (number == outcomes) outcome = std::nullopt;
}
