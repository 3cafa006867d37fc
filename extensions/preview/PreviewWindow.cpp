#include "extensions/preview/PreviewWindow.h"

#include "extensions/preview/PreviewViewController.h"
#include "platform/ui/UIView.h"

#include <QKeyEvent>
#include <QPainter>
#include <QScreen>

// The window of the app keeps its place among the settings, and whoever writes those beside the app takes back what it
// has written meanwhile. So this is a window of its own, which remembers nothing.

PreviewWindow::PreviewWindow(const Ref<PreviewViewController>& preview)
    : preview(preview) {
    constexpr double part = 0.8;
    const QSizeF most = QSizeF(screen()->availableSize()) * part;
    const CGSize wanted = preview->preferredContentSize();
    const QSizeF whole =
        wanted.width > 0 ? QSizeF(wanted.width, wanted.height) : QSizeF(3, 4).scaled(most, Qt::KeepAspectRatio);
    const bool isTooLarge = whole.width() > most.width() || whole.height() > most.height();
    resize((isTooLarge ? whole.scaled(most, Qt::KeepAspectRatio) : whole).toSize());
}

void PreviewWindow::paintEvent(QPaintEvent*) {
    UIView& view = *preview->view();
    view.setFrame({0, 0, double(width()), double(height())});
    view.layoutIfNeeded();
    display.update(snapshot(*view.layer()), 0, devicePixelRatio());
    QPainter(this).drawImage(QRect(QPoint(), size()), display.image());
}

void PreviewWindow::keyPressEvent(QKeyEvent* event) {
    if (event->key() == Qt::Key_Escape || event->key() == Qt::Key_Space) close();
}
