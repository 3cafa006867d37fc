#pragma once

#include "Vantile/toolbars/SmallColorPickerView.h"
#include "Vantile/toolbars/base/ToolbarView.h"

// A panel with colours. It makes way for the system's picker, so that the page stays in sight.
class ColorPanel : public ToolbarView, public ColorViewDelegate {
public:
    using ToolbarView::ToolbarView;

    void colorPickerWillOpen() override { requestsFullScreen = true; }
    void colorPickerDidClose() override { requestsFullScreen = false; }
};
