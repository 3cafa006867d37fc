/*
 * Opens one film in the player screen, inside a navigation controller whose "Export" button starts
 * a FilmExporter, and runs until the application quits.
 */
#include "platform/screens/AVPlayerViewController.h"
#include "platform/ui/ScreenWindow.h"
#include "platform/ui/UINavigationController.h"
#include "platform/ui/UINavigationItem.h"
#include "platform/ui/UIWindow.h"
#include "tests/photos/cinema/FilmExporter.h"

#include <QFileInfo>
#include <QGuiApplication>

// Plays a film, to be watched and listened to: the tap, the space bar and the arrows work as in the program. Without
// one it plays the sample clip.
int main(int count, char** arguments) {
    // Has to come first, because the path of the sample clip is found from the application's own
    // folder.
    QGuiApplication application(count, arguments);
    const QString path = count > 1 ? QString::fromLocal8Bit(arguments[1])
                                   : QCoreApplication::applicationDirPath() + "/../../resources/clips/evening.mov";
    const QFileInfo file(path);
    if (!file.exists()) qFatal("There is no film %s", qPrintable(path));

    // The canonical path has no ".." or symbolic links left, and it is empty for a missing file,
    // hence the check before.
    const auto film = make<AVURLAsset>(QUrl::fromLocalFile(file.canonicalFilePath()));
    const auto player = make<AVPlayer>(make<AVPlayerItem>(film));
    const auto controller = make<AVPlayerViewController>();
    controller->setPlayer(player);
    controller->setTitle(file.completeBaseName());
    const auto exporter = make<FilmExporter>(*controller, film, file.completeBaseName());
    // The button keeps the exporter alive. The exporter holds the controller only weakly, so the
    // two do not keep each other alive in a circle.
    controller->navigationItem().setRightBarButtonItem(
        make<UIBarButtonItem>("Export", UIBarButtonItem::Style::done, [exporter] { exporter->start(); }));

    const auto window = make<UIWindow>();
    window->setRootViewController(make<UINavigationController>(controller));
    ScreenWindow screen(window, "Film");
    screen.show();
    // Makes the player the one to receive the keys, once its window is shown.
    controller->becomeFirstResponder();
    player->play();
    return QGuiApplication::exec();
}
