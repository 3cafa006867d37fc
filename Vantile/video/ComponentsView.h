#pragma once

#include "Vantile/video/ComponentsViewDataSource.h"
#include "Vantile/video/ComponentsViewDelegate.h"
#include "platform/ui/UIScrollView.h"

class AVAssetTimeSelector;

// The elements of a page as bars over its film. A person selects them, and drags their ends.
class ComponentsView final : public UIScrollView {
public:
    explicit ComponentsView(const CGRect& frame = {});

    Weak<ComponentsViewDelegate> timingsDelegate;
    // Says where a time is.
    Weak<AVAssetTimeSelector> assetView;
    // Moves on while a bar's end is held near a side of the screen.
    Weak<UIScrollView> videoScrollView;
    void setDataSource(const Weak<ComponentsViewDataSource>& source);

    // How far the timeline has been moved: titles stay in sight.
    void setOffset(double offset);
    // To be called when the timeline has another scale.
    void updateTimeScale();
    void layoutComponents();
    void updateColors();

private:
    Weak<ComponentsViewDataSource> dataSource;
};
