#include "platform/ui/ScreenWindow.h"

#include "platform/foundation/Clock.h"
#include "platform/layers/draw.h"

#include <QEvent>
#include <QPainter>

namespace {

constexpr double margin = 28;

} // namespace

ScreenWindow::ScreenWindow(const Ref<CALayer>& screen, const QString& title)
    : screen(screen) {
    setTitle(title);
    const CGSize size = screen->bounds().size;
    resize(int(size.width + 2 * margin), int(size.height + 2 * margin));
    setMinimumSize(QSize(220, 420));
    screen->beginShowing([this] { requestUpdate(); });
}

ScreenWindow::~ScreenWindow() {
    *self = nullptr;
    screen->endShowing();
}

bool ScreenWindow::event(QEvent* event) {
    if (event->type() == QEvent::UpdateRequest) drawNextFrame();
    return QRasterWindow::event(event);
}

void ScreenWindow::paintEvent(QPaintEvent*) {
    QPainter painter(this);
    painter.fillRect(QRect(QPoint(), size()), Qt::black);
    const QRect place = this->place();
    if (frame.size() != place.size()) drawNextFrame();
    if (frame.isNull()) return;
    painter.scale(1 / devicePixelRatio(), 1 / devicePixelRatio());
    painter.drawImage(place, frame);
}

QRect ScreenWindow::place() const {
    const CGSize points = screen->bounds().size;
    const QSizeF pixels = QSizeF(size()) * devicePixelRatio();
    const double free = 2 * margin * devicePixelRatio();
    const double scale = std::min((pixels.width() - free) / points.width, (pixels.height() - free) / points.height);
    const QSize size(int(points.width * scale), int(points.height * scale));
    return {QPoint(int(pixels.width() - size.width()) / 2, int(pixels.height() - size.height()) / 2), size};
}

void ScreenWindow::drawNextFrame() {
    if (isDrawing || !isExposed()) return;
    isDrawing = true;
    const QSize pixels = place().size();
    drawing.async([self = self, pixels, tree = snapshot(*screen), time = Clock::current().mediaTime()] {
        const CGRect bounds = tree.root->values.bounds;
        QImage frame(pixels, QImage::Format_ARGB32_Premultiplied);
        draw(tree, time, frame, pixels.width() / bounds.size.width, bounds);
        DispatchQueue::main().async([self, frame] {
            if (*self) (*self)->present(frame);
        });
    });
}

void ScreenWindow::present(const QImage& next) {
    isDrawing = false;
    frame = next;
    update();
    requestUpdate();
}
