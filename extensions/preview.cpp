// One look at a project, from a file manager: vantile-preview PROJECT
#include "extensions/preview/PreviewViewController.h"
#include "extensions/preview/PreviewWindow.h"
#include "extensions/project/PellamProject.h"

#include <QFileInfo>
#include <QGuiApplication>

#include <cstdio>

int main(int count, char** arguments) {
    // A wrong call ends with 2, a project that cannot be shown with 1.
    if (count != 2) return std::fputs("vantile-preview PROJECT\n", stderr), 2;
    QGuiApplication application(count, arguments);
    const QString project = QGuiApplication::arguments().at(1);
    const auto preview = make<PreviewViewController>();
    try {
        // Has to come before the window is made, since its constructor takes its size from the
        // preferred size that is set here. A failure also ends the program before a window
        // appears.
        preview->preparePreviewOfFile(project);
    } catch (const PellamProjectError& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
    PreviewWindow window(preview);
    window.setTitle(QFileInfo(project).completeBaseName());
    window.show();
    return QGuiApplication::exec();
}
