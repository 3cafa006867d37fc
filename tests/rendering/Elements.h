#pragma once

#include "Vantile/document/EditorPreviewModel.h"
#include "tests/support/TemporaryHome.h"
#include "tests/support/TestClock.h"

#include <QImage>

class PreviewRenderView;
class Sticker;

// Elements with pictures of their own, in a project's folder that lives as long.
class Elements {
public:
    Elements();

    // In the middle of the canvas, as wide as that part of it.
    Ref<EditorPreviewModel> photo(const QImage& picture, double width = 0.5);
    Ref<EditorPreviewModel> sticker(const QImage& picture, double width = 0.5);
    // Each frame takes a tenth of a second.
    Ref<EditorPreviewModel> movingSticker(const std::vector<QImage>& frames, double width = 0.5);
    Ref<Sticker> stickerItem(const QByteArray& file);

private:
    Ref<EditorPreviewModel> element(const Ref<ItemIdentifiable>& item, QSize picture, double width);
    QString write(const QByteArray& file);

    const TemporaryHome home;
    QUrl project;
};

// A canvas of 200 × 240 points with stripes behind its elements, as it is at a time, at a scale.
inline constexpr CGSize canvas{200, 240};
QImage onCanvas(const std::vector<Ref<PreviewRenderView>>& views, double scale = 1, double time = 0);
QImage onCanvas(const Ref<EditorPreviewModel>& element, double scale = 1, double time = 0);
// In a window where the canvas has so many times as many points.
QImage onLargeCanvas(const Ref<EditorPreviewModel>& element, double size);
// The same page as an export, which is so many times as large as the canvas.
QImage exported(const Ref<EditorPreviewModel>& element, double size = 1, double time = 0);

// Waits for what is made in the background.
void finishPictures(const Ref<PreviewRenderView>& view);

// A photo of a landscape, a star on a clear ground.
QImage landscape(int width = 240, int height = 180);
QImage star(const QColor& color = Qt::white, int size = 160);

// The part of the pixels that differ by more than a few steps.
double difference(const QImage& one, const QImage& other);
