#pragma once

#include "platform/foundation/DispatchQueue.h"
#include "platform/layers/CALayer.h"

#include <QImage>
#include <QRasterWindow>

// The desktop window around the phone-shaped screen, which grows and shrinks evenly with it. Frames are drawn on the
// pool; the main loop takes the snapshot and puts the finished picture on show.
class ScreenWindow : public QRasterWindow {
public:
    ScreenWindow(const Ref<CALayer>& screen, const QString& title);
    ~ScreenWindow() override;

protected:
    bool event(QEvent* event) override;
    void paintEvent(QPaintEvent* event) override;

private:
    // In pixels of the display.
    QRect place() const;
    void drawNextFrame();
    void present(const QImage& frame);

    Ref<CALayer> screen;
    DispatchQueue drawing{"screen", QualityOfService::userInteractive};
    QImage frame;
    bool isDrawing = false;
    // Tells a frame under way whether the window is still there.
    std::shared_ptr<ScreenWindow*> self = std::make_shared<ScreenWindow*>(this);
};
