/*
 * Sets up logging and the form of the screen, puts the first page into a window and runs the Qt
 * event loop until it ends. The try block spans the whole function, so an Error from any of these
 * steps ends in a message and exit code 1.
 */
#include "PellamFoundation/Setting.h"
#include "Vantile/app/FirstPage.h"
#include "platform/foundation/Error.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Logging.h"
#include "platform/ui/ScreenWindow.h"
#include "platform/ui/UIScreen.h"
#include "platform/ui/UIWindow.h"

#include <QGuiApplication>
#include <QUrl>

#include <cstdio>

int main(int count, char** arguments) try {
    QGuiApplication application(count, arguments);
    const QUrl logs = appendingPathComponent(FileManager::cachesDirectory(), QStringLiteral("Logs"));
    Logging::shared().keepLogs(logs.toLocalFile());
    // Settled before the window and the first page are made, so both are built for the right form.
    // Anything but exactly "tablet" gives false.
    UIScreen::main().setTablet(setting("VANTILE_FORM") == QLatin1String("tablet"));
    const auto window = make<UIWindow>();
    window->layer()->addSublayer(firstPage());
    ScreenWindow screen(window, QStringLiteral("Vantile"));
    screen.show();
    return QGuiApplication::exec();
} catch (const Error& error) {
    std::fprintf(stderr, "Vantile cannot go on: %s\n", error.what());
    return 1;
}
