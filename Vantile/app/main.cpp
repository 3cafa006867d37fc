#include "Vantile/app/FirstPage.h"
#include "platform/ui/ScreenWindow.h"

#include <QGuiApplication>

int main(int count, char** arguments) {
    QGuiApplication application(count, arguments);
    ScreenWindow window(firstPage(), QStringLiteral("Vantile"));
    window.show();
    return QGuiApplication::exec();
}
