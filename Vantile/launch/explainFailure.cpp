#include "Vantile/launch/explainFailure.h"

#include "OrvaneKit/OrvaneAlert.h"
#include "platform/foundation/FileManager.h"
#include "platform/ui/ScreenWindow.h"
#include "platform/ui/UIViewController.h"
#include "platform/ui/UIWindow.h"

#include <QGuiApplication>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

void explainFailure(const QString& title, const QString& message) {
    // Whatever asks for a folder meanwhile gets one in the memory.
    const QTemporaryDir memory(u"/dev/shm/vantile-XXXXXX"_s);
    FileManager::useRoot(memory.path());

    const auto window = make<UIWindow>();
    const auto screen = make<UIViewController>();
    screen->view()->setBackgroundColor(UIColor::named("editorVCBackgroundColor"));
    window->setRootViewController(screen);
    ScreenWindow surface(window, "Vantile");
    surface.show();
    OrvaneAlert(title, message)
        .defaultAction("common.close_button", [](UIAlertAction&) { QGuiApplication::quit(); })
        .show(screen);
    QGuiApplication::exec();
}
