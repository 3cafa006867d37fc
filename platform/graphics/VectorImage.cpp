/*
 * Keeps a picture as a function that paints it, and runs that function when pixels are wanted.
 * `draw` fits the painting to a rectangle, `rendered` does so on a clear bitmap, and `natural`
 * keeps the bitmap of the drawing's own size. Tinting wraps the function in a further one.
 */
#include "platform/graphics/VectorImage.h"

#include "platform/graphics/CGImage.h"
#include "platform/graphics/ToQt.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"

#include <QPainter>
#include <QSvgRenderer>

VectorImage::VectorImage(CGSize size, std::function<void(QPainter&)> paint)
    : size_(size)
    , paint(std::move(paint)) {}

void VectorImage::draw(QPainter& painter, const CGRect& rect) const {
    painter.save();
    painter.translate(rect.minX(), rect.minY());
    // A drawing 20 points wide on 60 pixels is painted at a factor of 3; the two sides may differ.
    painter.scale(rect.width() / size_.width, rect.height() / size_.height);
    paint(painter);
    painter.restore();
}

Ref<CGImage> VectorImage::rendered(CGSize size, double scale) const {
    // Each side is rounded up and held to 1…8192, so an empty size still gives one pixel.
    const auto pixels = [&](double length) { return std::clamp(int(std::ceil(length * scale - 0.001)), 1, 8192); };
    QImage image(pixels(size.width), pixels(size.height), QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    QPainter painter(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    draw(painter, {0, 0, double(image.width()), double(image.height())});
    // The painter must let go of the image before it is moved away.
    painter.end();
    return make<CGImage>(std::move(image));
}

const Ref<CGImage>& VectorImage::natural() const {
    // Threads that arrive together wait for the one that renders. Later the pixels no longer
    // change, so the reference needs no lock.
    std::call_once(isMade, [&] { made = rendered(size_, screenScale); });
    return made;
}

std::shared_ptr<const VectorImage> VectorImage::tinted(const UIColor& color) const {
    return std::make_shared<const VectorImage>(size_,
                                               [paint = paint, size = size_, color = toQt(color)](QPainter& painter) {
                                                   // Undoes whatever transform or clip the painting
                                                   // leaves behind, so that the fill below covers the
                                                   // whole picture.
                                                   painter.save();
                                                   paint(painter);
                                                   painter.restore();
                                                   // Colours by the alpha already on the target, so
                                                   // anything lying beneath the drawing would be
                                                   // coloured too. The `restore` in `draw` resets the
                                                   // mode.
                                                   painter.setCompositionMode(QPainter::CompositionMode_SourceIn);
                                                   painter.fillRect(QRectF(0, 0, size.width, size.height), color);
                                               });
}

std::shared_ptr<const VectorImage> svgImage(const QString& path) {
    const auto drawing = std::make_shared<QSvgRenderer>(path);
    if (!drawing->isValid()) return nullptr;
    const QSizeF size = drawing->defaultSize();
    // The renderer keeps a state of its own while it draws.
    const auto lock = std::make_shared<std::mutex>();
    // Copies of this function share the renderer and its lock, so a tinted drawing waits for the
    // plain one.
    return std::make_shared<const VectorImage>(CGSize{size.width(), size.height()}, [=](QPainter& painter) {
        const std::lock_guard guard(*lock);
        drawing->render(&painter, QRectF({}, size));
    });
}
