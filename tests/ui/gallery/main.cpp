#include "platform/ui/ScreenWindow.h"
#include "platform/ui/UIScrollView.h"
#include "platform/ui/UIWindow.h"
#include "tests/ui/Gallery.h"

#include <QGuiApplication>

// The gallery for mouse and keys: drag or turn the wheel to move about.
int main(int count, char** arguments) {
    QGuiApplication application(count, arguments);
    const auto window = make<UIWindow>();
    const auto room = make<UIScrollView>(window->bounds());
    room->setContentSize(Gallery::size);
    room->addSubview(make<Gallery>());
    window->addSubview(room);
    ScreenWindow screen(window, QStringLiteral("Gallery"));
    screen.show();
    return QGuiApplication::exec();
}
