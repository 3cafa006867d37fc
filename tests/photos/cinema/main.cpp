#include "platform/screens/AVPlayerViewController.h"
#include "platform/ui/ScreenWindow.h"
#include "platform/ui/UIWindow.h"

#include <QGuiApplication>

// Plays a film, to be watched and listened to: the tap, the space bar and the arrows work as in the program.
int main(int count, char** arguments) {
    QGuiApplication application(count, arguments);
    if (count < 2) qFatal("Which film?");
    const auto player = make<AVPlayer>(make<AVPlayerItem>(QUrl::fromLocalFile(QString::fromLocal8Bit(arguments[1]))));
    const auto controller = make<AVPlayerViewController>();
    controller->setPlayer(player);
    const auto window = make<UIWindow>();
    window->setRootViewController(controller);
    ScreenWindow screen(window, "Film");
    screen.show();
    controller->becomeFirstResponder();
    player->play();
    return QGuiApplication::exec();
}
