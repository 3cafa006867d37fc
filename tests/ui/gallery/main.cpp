#include "platform/graphics/UIImage.h"
#include "platform/ui/ScreenWindow.h"
#include "platform/ui/UIMenu.h"
#include "platform/ui/UINavigationController.h"
#include "platform/ui/UIWindow.h"
#include "tests/kit/gallery/KitPage.h"
#include "tests/ui/gallery/GalleryController.h"

#include <QGuiApplication>

// The gallery for mouse and keys: drag or turn the wheel to move about.
int main(int count, char** arguments) {
    QGuiApplication application(count, arguments);
    const auto window = make<UIWindow>();
    const auto screens = make<UINavigationController>();
    const auto openKit = weakly(screens.get(), [](auto& self) { self.pushViewController(make<KitPage>(), true); });
    screens->setViewControllers(
        {make<GalleryController>(
            make<UIAction>(QStringLiteral("Kit"), UIImage::system(QStringLiteral("square.grid.2x2")), openKit))},
        false);
    window->setRootViewController(screens);
    ScreenWindow screen(window, QStringLiteral("Gallery"));
    screen.show();
    return QGuiApplication::exec();
}
