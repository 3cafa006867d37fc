// One look at a project, from a file manager: vantile-preview PROJECT. Esc closes it.
#include "extensions/preview/PreviewViewController.h"
#include "extensions/project/PellamProject.h"
#include "platform/ui/ScreenWindow.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UIWindow.h"

#include <QFileInfo>
#include <QGuiApplication>

#include <cstdio>

namespace {

class PreviewWindow final : public UIWindow {
    bool keyPressed(const UIKey& key) override {
        if (key.code != UIKey::Code::escape) return UIWindow::keyPressed(key);
        QGuiApplication::quit();
        return true;
    }
};

} // namespace

int main(int count, char** arguments) {
    if (count != 2) return std::fputs("vantile-preview PROJECT\n", stderr), 2;
    QGuiApplication application(count, arguments);
    const QString project = QGuiApplication::arguments().at(1);
    const auto preview = make<PreviewViewController>();
    try {
        preview->preparePreviewOfFile(project);
    } catch (const PellamProjectError& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
    const auto window = make<PreviewWindow>();
    window->setRootViewController(preview);
    ScreenWindow screen(window, QFileInfo(project).completeBaseName());
    screen.show();
    return QGuiApplication::exec();
}
