#include "platform/ui/ScreenWindow.h"

#include "platform/foundation/CADisplayLink.h"
#include "platform/foundation/Clock.h"
#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/MainLoop.h"
#include "platform/layers/LayerDisplay.h"
#include "platform/ui/DesktopEvents.h"
#include "platform/ui/MouseNotes.h"
#include "platform/ui/UIWindow.h"
#include "platform/ui/WindowPlace.h"

#include <QGuiApplication>
#include <QKeyEvent>
#include <QPaintEvent>
#include <QPainter>
#include <QRasterWindow>

#include <cmath>

namespace {

// Above and below the screen, in points of the desktop. A window smaller than usual has less of it.
constexpr double margin = 28;
constexpr double corner = 20, edge = 0.5;
// The notes for the mouse stand beside the screen, in the middle of the strip at its foot.
constexpr double notesRoom = 190, notesGap = 24, stripMiddle = 38;

} // namespace

class ScreenWindow::Surface final : public QRasterWindow {
public:
    Surface(const Ref<UIWindow>& window, const QString& title)
        : window(window)
        , events(*window)
        , standing(*this, title, usualSize(*window)) {
        setTitle(title);
        setMinimumSize(usualSize(*window) * 0.35);
        CALayer& layer = *window->layer();
        layer.setCornerRadius(corner);
        layer.setBorderWidth(edge);
        layer.setBorderColor(UIColor::gray(1, 0.12));
        layer.beginShowing([this] { needFrame(); });
        beats = make<CADisplayLink>([this](const CADisplayLink&) { beat(); });
        events.keyOfWindow = [this](const QKeyEvent& key) { return keyOfWindow(key); };
        MouseNotes::shared().changed = [this] { updateNotes(); };
        QObject::connect(this, &QWindow::windowStateChanged, this, [this] { standing.changed(); });
        // When the focus goes, Qt only says so afterwards.
        QObject::connect(qGuiApp, &QGuiApplication::applicationStateChanged, this,
                         [this] { events.visibilityChanged(isExposed()); });
    }

    ~Surface() override {
        *self = nullptr;
        MouseNotes::shared().changed = nullptr;
        beats->invalidate();
        window->layer()->endShowing();
        // Often the program ends next, and a picture under way needs what then goes.
        drawing.sync([] {});
    }

    void open() { standing.open(); }

protected:
    bool event(QEvent* event) override {
        if (event->type() == QEvent::Close) {
            const MainLoop::Turn turn;
            event->setAccepted(window->programMayEnd());
            if (!event->isAccepted()) return true;
        }
        const bool isHandled = events.handle(*event, {place(), devicePixelRatio()});
        if (event->type() == QEvent::MouseMove) setCursor(events.isOverText() ? Qt::IBeamCursor : Qt::ArrowCursor);
        if (isHandled) return true;
        return QRasterWindow::event(event);
    }

    void closeEvent(QCloseEvent* event) override {
        standing.keep();
        QRasterWindow::closeEvent(event);
    }

    void exposeEvent(QExposeEvent* event) override {
        QRasterWindow::exposeEvent(event);
        if (isExposed()) needFrame();
        events.visibilityChanged(isExposed());
    }

    void resizeEvent(QResizeEvent* event) override {
        QRasterWindow::resizeEvent(event);
        // What was painted for another size is of no use anywhere.
        isIncomplete = true;
        updateNotes();
        needFrame();
        standing.changed();
    }

    void moveEvent(QMoveEvent* event) override {
        QRasterWindow::moveEvent(event);
        standing.changed();
    }

    void paintEvent(QPaintEvent* event) override {
        // The picture is being painted: all of it comes a moment later.
        if (isDrawing) {
            isIncomplete = true;
            return;
        }
        const QRect screen = place();
        const QImage picture = fitted(display->image(), screen.size());
        const double ratio = devicePixelRatio();
        const QPoint at = screen.topLeft();
        QPainter painter(this);
        painter.scale(1 / ratio, 1 / ratio);
        for (const QRect& part : event->region()) {
            const QRect pixels(QPointF(part.topLeft() * ratio).toPoint(), part.size() * ratio);
            painter.fillRect(pixels, Qt::black);
            for (const auto& [image, corner] : {std::pair(picture, at), std::pair(notes, notesCorner())}) {
                const QRect shown = pixels & QRect(corner, image.size());
                if (!shown.isEmpty()) painter.drawImage(shown, image, shown.translated(-corner));
            }
        }
    }

private:
    // While the window gets another size, the last picture grows and shrinks along until there is a new one.
    static QImage fitted(const QImage& picture, QSize size) {
        const bool fits = std::abs(picture.height() - size.height()) <= 1;
        return fits || picture.isNull() ? picture : picture.scaled(size);
    }

    static QSize usualSize(const UIWindow& window) {
        const CGSize size = window.bounds().size;
        return {int(size.width + 2 * margin), int(size.height + 2 * margin)};
    }

    // Those that mean the window, whatever is open in it.
    bool keyOfWindow(const QKeyEvent& key) {
        if (key.key() == Qt::Key_F11) {
            standing.toggleFullScreen();
        } else if (key.modifiers() == Qt::ControlModifier && latinLetter(key) == "q") {
            close();
        } else {
            return false;
        }
        return true;
    }

    double pixelsOfPoint() const { return place().height() / window->bounds().height(); }

    // For the notes, which stay readable beside a small screen.
    double notesScale() const { return std::max(pixelsOfPoint(), devicePixelRatio()); }

    QPoint notesCorner() const {
        const QRect screen = place();
        return {int(screen.x() - notesGap * notesScale()) - notes.width(),
                int(screen.y() + screen.height() - stripMiddle * pixelsOfPoint() - notes.height() / 2.0)};
    }

    void updateNotes() {
        const bool hasRoom = place().x() >= notesRoom * notesScale();
        notes = hasRoom ? MouseNotes::shared().picture(notesScale()) : QImage();
        isIncomplete = true;
        needFrame();
    }

    // In pixels of the display.
    QRect place() const {
        const CGSize points = window->bounds().size;
        const QSizeF pixels = QSizeF(size()) * devicePixelRatio();
        const QSizeF usual = QSizeF(usualSize(*window)) * devicePixelRatio();
        const double part = std::min({pixels.width() / usual.width(), pixels.height() / usual.height(), 1.0});
        const double free = 2 * margin * devicePixelRatio() * part;
        const double scale =
            std::max(std::min((pixels.width() - free) / points.width, (pixels.height() - free) / points.height), 0.1);
        const QSize size(int(std::ceil(points.width * scale - 1e-6)), int(std::ceil(points.height * scale - 1e-6)));
        return {QPoint(int(pixels.width() - size.width()) / 2, int(pixels.height() - size.height()) / 2), size};
    }

    void needFrame() {
        isChanged = true;
        beats->setPaused(false);
    }

    void beat() {
        if (!isExposed()) return beats->setPaused(true);
        // Other links move things at the same moment, which belongs into this picture.
        if (!isDrawing && isChanged)
            MainLoop::post([self = self] {
                if (*self) (*self)->drawFrame();
            });
    }

    void drawFrame() {
        if (isDrawing) return;
        isDrawing = true;
        isChanged = false;
        const LayerTree tree = snapshot(*window->layer());
        const double time = Clock::current().mediaTime(), scale = pixelsOfPoint();
        drawing.async([self = self, display = display, tree, time, scale] {
            const QRect changed = display->update(tree, time, scale);
            const double next = nextChange(tree, time);
            DispatchQueue::main().async([self, changed, next, scale] {
                if (*self) (*self)->present(changed, next, scale);
            });
        });
    }

    void present(const QRect& changed, double next, double scale) {
        isDrawing = false;
        events.followTyping();
        // One that was begun before the window got another size may reach beyond the next one.
        if (std::exchange(isIncomplete, scale != pixelsOfPoint())) {
            update();
        } else if (!changed.isEmpty()) {
            const double ratio = devicePixelRatio();
            const QRectF part = QRectF(changed.translated(place().topLeft()));
            update(QRectF(part.topLeft() / ratio, part.size() / ratio).toAlignedRect());
        }
        // At once, since a request would wait for some milliseconds.
        QEvent paint(QEvent::UpdateRequest);
        QRasterWindow::event(&paint);
        if (next <= Clock::current().mediaTime()) {
            isChanged = true;
        } else if (std::isfinite(next)) {
            Clock::current().schedule(next, [self = self] {
                if (*self) (*self)->needFrame();
            });
        }
        if (!isChanged) beats->setPaused(true);
    }

    const Ref<UIWindow> window;
    DesktopEvents events;
    WindowPlace standing;
    Ref<CADisplayLink> beats;
    QImage notes;
    const DispatchQueue drawing{"screen", QualityOfService::userInteractive};
    // Belongs to the pool while drawing.
    const std::shared_ptr<LayerDisplay> display = std::make_shared<LayerDisplay>();
    bool isDrawing = false;
    bool isChanged = true;
    // Something was asked for that could not be painted.
    bool isIncomplete = false;
    std::shared_ptr<Surface*> self = std::make_shared<Surface*>(this);
};

ScreenWindow::ScreenWindow(const Ref<UIWindow>& window, const QString& title)
    : surface(std::make_unique<Surface>(window, title)) {}

ScreenWindow::~ScreenWindow() = default;

void ScreenWindow::show() {
    surface->open();
}
