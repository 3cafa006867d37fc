#include "platform/ui/ScreenWindow.h"
#include "platform/ui/UINavigationController.h"
#include "platform/ui/UIWindow.h"
#include "tests/ui/gallery/GalleryController.h"

#include <QGuiApplication>

// The gallery for mouse and keys: drag or turn the wheel to move about.
int main(int count, char** arguments) {
    QGuiApplication application(count, arguments);
    const auto window = make<UIWindow>();
    window->setRootViewController(make<UINavigationController>(make<GalleryController>()));
    ScreenWindow screen(window, QStringLiteral("Gallery"));
    screen.show();
    return QGuiApplication::exec();
}
