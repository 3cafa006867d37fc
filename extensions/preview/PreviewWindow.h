#pragma once

#include "platform/layers/LayerDisplay.h"

#include <QRasterWindow>

class PreviewViewController;

// A window as large as the picture of a project, or most of the desktop. Space and Esc close it.
class PreviewWindow final : public QRasterWindow {
public:
    explicit PreviewWindow(const Ref<PreviewViewController>& preview);

protected:
    void paintEvent(QPaintEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;

private:
    const Ref<PreviewViewController> preview;
    LayerDisplay display;
};
