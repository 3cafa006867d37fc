#include "animated-image/FrameCanvas.h"

#include <QPainter>

FrameCanvas::FrameCanvas(ZqImageFrames stored)
    : animation(std::move(stored)) {
    int start = 0;
    for (int i = 0; i < int(animation.frames.size()); ++i) {
        const ZqImageFrame& frame = animation.frames[std::size_t(i)];
        const bool isFullSize = frame.area == QRect({}, animation.canvas);
        const bool hidesAll = isFullSize && (frame.blend == ZqFrameBlend::none || !frame.hasAlpha);
        starts.push_back(hidesAll ? i : start);
        if (isFullSize && frame.dispose == ZqFrameDispose::background) {
            start = i + 1;
        } else if (hidesAll && frame.dispose != ZqFrameDispose::previous) {
            start = i;
        }
        needsCanvas |= !hidesAll;
    }
}

QImage FrameCanvas::image(int index) {
    if (!needsCanvas) return animation.read(index);

    const std::lock_guard guard(lock);
    const int start = starts[std::size_t(index)];
    if (canvas.isNull() || next > index || next < start) {
        canvas = QImage(animation.canvas, QImage::Format_ARGB32_Premultiplied);
        canvas.fill(Qt::transparent);
        next = start;
    }
    for (; next < index; ++next) {
        const ZqFrameDispose dispose = animation.frames[std::size_t(next)].dispose;
        if (dispose == ZqFrameDispose::none) draw(canvas, next);
        if (dispose == ZqFrameDispose::background) clear(next);
    }
    QImage shown = canvas;
    const bool isWhole = draw(shown, index);
    const ZqFrameDispose dispose = animation.frames[std::size_t(index)].dispose;
    if (dispose == ZqFrameDispose::none) canvas = shown;
    if (dispose == ZqFrameDispose::background) clear(index);
    next = index + 1;
    return isWhole ? shown : QImage();
}

// A damaged frame leaves the canvas alone.
bool FrameCanvas::draw(QImage& target, int index) const {
    const QImage pixels = animation.read(index);
    if (pixels.isNull()) return false;
    const ZqImageFrame& frame = animation.frames[std::size_t(index)];
    QPainter painter(&target);
    painter.setCompositionMode(frame.blend == ZqFrameBlend::over ? QPainter::CompositionMode_SourceOver
                                                                 : QPainter::CompositionMode_Source);
    painter.drawImage(frame.area.topLeft(), pixels);
    return true;
}

void FrameCanvas::clear(int index) {
    QPainter painter(&canvas);
    painter.setCompositionMode(QPainter::CompositionMode_Clear);
    painter.fillRect(animation.frames[std::size_t(index)].area, Qt::transparent);
}
