/*
 * Sets up what page painting needs, runs the given coroutine under Qt's event loop and turns its
 * outcome into the exit code: 0 after quit(), 1 after an Error.
 */
#include "tools/resources/templates/makerMain.h"

#include "Vantile/rendering/TextPictures.h"
#include "platform/foundation/Error.h"
#include "platform/foundation/FileManager.h"

#include <QGuiApplication>
#include <QTemporaryDir>

int makerMain(int argc, char** argv, int least, Task<> (*make)(QStringList arguments)) {
    // Must come before the QGuiApplication, which picks its platform when constructed; a value
    // already set wins.
    if (!qEnvironmentVariableIsSet("QT_QPA_PLATFORM")) qputenv("QT_QPA_PLATFORM", "offscreen");
    const QGuiApplication application(argc, argv);
    const QStringList arguments = QGuiApplication::arguments();
    if (arguments.size() < least) return 1;
    // Lives until exec() returns, and takes the folder with it.
    const QTemporaryDir home;
    FileManager::useRoot(home.path());
    ElementPictures::install(std::make_shared<TextPictures>());
    Task<>::start([&]() -> Task<> {
        try {
            co_await make(arguments);
            QGuiApplication::quit();
        } catch (const Error& error) {
            qCritical("%s", qPrintable(error.localizedDescription()));
            QGuiApplication::exit(1);
        }
    });
    return QGuiApplication::exec();
}
