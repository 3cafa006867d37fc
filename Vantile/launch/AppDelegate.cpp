#include "Vantile/launch/AppDelegate.h"

#include "OrvaneKit/OrvaneAlert.h"
#include "OrvaneKit/UpdateReminder.h"
#include "PellamComponents/ToastView.h"
#include "Vantile/app/AppNavigationStore.h"
#include "Vantile/app/AppSession.h"
#include "Vantile/app/FeedbackFormVC.h"
#include "Vantile/app/KeysViewController.h"
#include "Vantile/app/ReviewPrompt.h"
#include "Vantile/app/WindowLookups.h"
#include "Vantile/backend/BackendAddresses.h"
#include "Vantile/backend/ServerChecker.h"
#include "Vantile/backend/TemplatesConfigStore.h"
#include "Vantile/backend/TemplatesReachability.h"
#include "Vantile/backend/TemplatesRouting.h"
#include "Vantile/browser/MainViewController.h"
#include "Vantile/catalogue/model/CollagesDataManager.h"
#include "Vantile/catalogue/model/ItemsManager.h"
#include "Vantile/console/home/AdminTabView.h"
#include "Vantile/onboarding/TutorialsManager.h"
#include "Vantile/rendering/TextPictures.h"
#include "Vantile/store/ProjectManager.h"
#include "Vantile/store/explanation.h"
#include "Vantile/templates/MainTabView.h"
#include "platform/foundation/Bundle.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/NetworkPathMonitor.h"
#include "platform/foundation/UserDefaults.h"
#include "platform/foundation/UserNotifications.h"
#include "platform/ui/UIAccessibility.h"
#include "platform/ui/UIAlertController.h"
#include "platform/ui/UIApplication.h"
#include "platform/ui/UIViewController.h"
#include "platform/ui/UIWindow.h"

#include <QFileInfo>
#include <QUrlQuery>

namespace {

constexpr auto launchCountKey = "launchCount";
constexpr double secondsBeforeBadNews = 1.2;

void openLink(const QUrl& link) {
    if (link.host() != "admin-login") return;
    const QUrlQuery query(link);
    std::optional<QString> userId;
    if (query.hasQueryItem("userid")) userId = query.queryItemValue("userid", QUrl::FullyDecoded);
    AppNavigationStore::shared()->unlockAdminTab(userId);
    // What the person is doing stays below.
    const auto window = UIWindow::key();
    const auto main = window ? as<MainViewController>(window->rootViewController()) : nullptr;
    if (main && !isTemplatesController(*topPresentedViewController())) main->openTemplates();
}

} // namespace

void AppDelegate::didFinishLaunching(const Ref<URLSession>& session) {
    // Both follow the system from their first use on.
    NetworkPathMonitor::shared();
    UNUserNotificationCenter::current();
    UIAccessibility::followDesktop();
    AppNavigationStore::shared();
    ReviewPrompt::noteVersion();
    setAdminTab([] { return AdminTabView(); });
    ElementPictures::install(std::make_shared<TextPictures>());
    ItemsManager::shared()->showError = [](const Error& error) {
        // Several items may fail together.
        if (as<UIAlertController>(topPresentedViewController())) return;
        OrvaneAlert("status.error", explanation(error)).cancelAction("common.ok_button").show();
    };
    UIApplication::shared().openDocuments = [](const std::vector<QUrl>& files) {
        AppSession::shared()->openDocuments(files);
    };
    UIApplication::shared().openHelp = presentKeys;
    // Reads the projects while the person looks at the first screen.
    ProjectManager::shared();
    CollagesDataManager::shared()->loadLocalCollages();
    // Looks for its films.
    TutorialsManager::shared();

    const auto decision = decide(TemplatesRoutingContext::current());
    const auto& store = TemplatesConfigStore::shared();
    store->selectEnvironment(decision.environmentId);
    store->selectAssetsProfile(decision.assetsProfileId);
    store->selectPreferredImageBaseURLIndex(decision.preferredImageBaseURLIndex);

    const auto& addresses = BackendAddresses::fromSettings();
    if (!addresses.primaryHost.isEmpty()) Task<>::start([] { return checkBackend(); });
    if (!addresses.geAPI.isEmpty() || !addresses.usAPI.isEmpty())
        Task<>::start([session] { return selectEnvironment(session); });
}

void AppDelegate::didBecomeActive() {
    auto& defaults = UserDefaults::standard();
    defaults.set(defaults.integer(launchCountKey) + 1, launchCountKey);
    const auto top = topPresentedViewController();
    const auto identifier = Bundle::main().info("CFBundleIdentifier");
    if (top && identifier) UpdateReminder::checkForUpdate(top, *identifier, "App");
}

Task<> AppDelegate::checkBackend() {
    const bool isHealthy = co_await ServerChecker::shared()->checkBackendHealth();
    UserDefaults::standard().set(!isHealthy, ServerChecker::pellamBlockedKey);
}

Task<> AppDelegate::selectEnvironment(Ref<URLSession> session) {
    const auto outcome =
        co_await TemplatesReachability::shared().selectReachableEnvironment(TemplatesConfigStore::shared(), session);
    if (outcome.kind != EnvironmentProbeOutcome::offline) co_return;
    co_await Task<>::sleep(secondsBeforeBadNews);
    showToast(localized("status.error"), localized("template.error.noInternet"));
}

void AppDelegate::open(const QStringList& arguments) {
    std::vector<QUrl> files;
    for (qsizetype i = 0; i < arguments.size(); ++i) {
        const QString& argument = arguments[i];
        if (argument == "--action") {
            // All others only bring the program to the front.
            if (arguments.value(++i) == "feedBackAction") presentFeedbackForm();
        } else if (argument.startsWith("orvane.stories:")) {
            openLink(QUrl(argument));
        } else {
            // Desktops hand files over in either form.
            const QUrl address(argument);
            const QFileInfo file(address.isLocalFile() ? address.toLocalFile() : argument);
            // A file that has gone is missed aloud.
            if (file.exists() || !argument.startsWith('-'))
                files.push_back(QUrl::fromLocalFile(file.absoluteFilePath()));
        }
    }
    if (!files.empty()) AppSession::shared()->openDocuments(files);
}
