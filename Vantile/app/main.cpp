#include <QGuiApplication>
#include <QPainter>
#include <QPainterPath>
#include <QRasterWindow>

namespace {

// Two dark pages that open like a V, with light where they meet.
class SignWindow : public QRasterWindow {
protected:
    void paintEvent(QPaintEvent*) override {
        QPainter painter(this);
        painter.setRenderHint(QPainter::Antialiasing);
        painter.fillRect(QRect(QPoint(), size()), QColor(0x0F, 0x0E, 0x0D));
        painter.translate(width() / 2.0, height() / 2.0 + 57);

        const QPainterPath left = page(-1);
        const QPainterPath right = page(1);
        painter.fillPath(left, QColor(0x57, 0x51, 0x4A));
        painter.fillPath(right, QColor(0x7A, 0x73, 0x69));
        painter.fillPath(left.intersected(right), QColor(0xFF, 0xDE, 0x54));
    }

private:
    static QPainterPath page(int side) {
        QPainterPath page;
        page.addRoundedRect(QRectF(-25, -114, 50, 114), 16, 16);
        return QTransform().translate(side * 6, 0).rotate(side * 20).map(page);
    }
};

} // namespace

int main(int count, char** arguments) {
    QGuiApplication application(count, arguments);
    SignWindow window;
    window.setTitle(QStringLiteral("Vantile"));
    window.resize(446, 900);
    window.show();
    return QGuiApplication::exec();
}
