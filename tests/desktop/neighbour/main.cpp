#include <QClipboard>
#include <QDrag>
#include <QGuiApplication>
#include <QImage>
#include <QMimeData>
#include <QMouseEvent>
#include <QPainter>
#include <QRasterWindow>
#include <QUrl>

#include <cstdio>

// Another program on the desktop, which gives Vantile something:
//     neighbour text <words>       copies words
//     neighbour picture <file>     copies a picture without its file
//     neighbour files <files…>     copies files, and lets them be dragged out of its window

namespace {

QMimeData* offer(const QStringList& arguments) {
    const QString kind = arguments[1];
    const auto data = new QMimeData;
    if (kind == "text") data->setText(arguments[2]);
    if (kind == "picture") data->setImageData(QImage(arguments[2]));
    if (kind == "files") {
        QList<QUrl> urls;
        for (const QString& path : arguments.mid(2))
            urls.append(QUrl::fromLocalFile(path));
        data->setUrls(urls);
    }
    return data;
}

class Window final : public QRasterWindow {
protected:
    void paintEvent(QPaintEvent*) override { QPainter(this).fillRect(0, 0, width(), height(), Qt::darkGreen); }
    void mouseMoveEvent(QMouseEvent* event) override {
        if (event->buttons() == Qt::NoButton) return;
        const auto drag = new QDrag(this);
        drag->setMimeData(offer(QGuiApplication::arguments()));
        drag->exec(Qt::CopyAction);
    }
};

} // namespace

int main(int count, char** arguments) {
    QGuiApplication application(count, arguments);
    Window window;
    window.setTitle("neighbour");
    window.setGeometry(1000, 0, 100, 100);
    window.show();
    QGuiApplication::clipboard()->setMimeData(offer(QGuiApplication::arguments()));
    std::puts("ready");
    std::fflush(stdout);
    return QGuiApplication::exec();
}
