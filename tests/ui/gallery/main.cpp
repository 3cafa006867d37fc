/*
 * Starts a desktop program with one window, whose navigation controller has the gallery at its
 * root. Four more entries are handed to the gallery's menu, and each builds its page only when it
 * is chosen and pushes it onto the same navigation controller.
 */
#include "platform/graphics/UIImage.h"
#include "platform/ui/ScreenWindow.h"
#include "platform/ui/UIMenu.h"
#include "platform/ui/UINavigationController.h"
#include "platform/ui/UIWindow.h"
#include "tests/components/gallery/ComponentsPage.h"
#include "tests/kit/gallery/KitPage.h"
#include "tests/kit/gallery/ListPages.h"
#include "tests/ui/gallery/GalleryController.h"

#include <QGuiApplication>

using namespace Qt::StringLiterals;

// The gallery for mouse and keys: drag or turn the wheel to move about.
int main(int count, char** arguments) {
    // Qt needs the application object before any window is made, so it stays first.
    QGuiApplication application(count, arguments);
    const auto window = make<UIWindow>();
    const auto screens = make<UINavigationController>();
    const auto page = [&](const char* title, const char* symbol, const std::function<Ref<UIViewController>()>& open) {
        // The navigation controller is held weakly, as it owns the gallery whose menu holds this
        // action. The function that makes the page is copied into the action.
        return make<UIAction>(
            QLatin1String(title), UIImage::system(QLatin1String(symbol)),
            weakly(screens.get(), [open](UINavigationController& self) { self.pushViewController(open(), true); }));
    };
    screens->setViewControllers({make<GalleryController>(std::vector<Ref<UIMenuElement>>{
                                    page("Kit", "square.grid.2x2", [] { return make<KitPage>(); }),
                                    page("Table", "list.bullet", [] { return make<TablePage>(); }),
                                    page("Collection", "square.grid.3x3", [] { return make<CollectionPage>(); }),
                                    page("Components", "slider.horizontal.3", [] { return make<ComponentsPage>(); }),
                                })},
                                false);
    window->setRootViewController(screens);
    ScreenWindow screen(window, u"Gallery"_s);
    screen.show();
    return QGuiApplication::exec();
}
