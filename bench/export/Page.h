#pragma once

#include "platform/foundation/Object.h"

#include <QImage>
#include <QPoint>
#include <QString>

#include <vector>

class CALayer;

// The page that every program exports: a clip that fills it, and pictures that appear one after the other and move in
// straight lines.
struct Page {
    struct Element {
        int size;
        QPoint from, to;
        double appears;
    };

    explicit Page(const QString& path);

    QSize size;
    double seconds;
    int framesPerSecond;
    std::vector<Element> elements;

    static constexpr double fadeTime = 0.5;
    static QImage picture(std::size_t element, int size);

    // The layers over, and with, the clip.
    Ref<CALayer> layers(const Ref<CALayer>& clip) const;
    // For programs that take the pictures as files, "0.png" and so on.
    void savePictures(const QString& folder) const;
    QStringList ffmpeg(const QString& clip, const QString& folder, const QString& target) const;
    QStringList melt(const QString& clip, const QString& folder, const QString& target) const;
};
