#pragma once

#include "Vantile/toolbars/base/ToolbarController.h"

class VideoEditorView;

// The timeline of a page with a film, at the foot of the editor: as small as the film alone, or with more and more rows
// of elements.
class VideoEditorToolbarController final : public BasePullUpSheetController {
public:
    // With some of the elements.
    static constexpr double initialHeight = 189;

    VideoEditorToolbarController();
    ~VideoEditorToolbarController() override;

    const Ref<VideoEditorView> videoEditorView;

    CGSize preferredSize() const override;
    std::vector<double> middleStickyPoints() const override;
    void removeFromParent() override;

protected:
    void viewDidLoad() override;
    void viewDidLayoutSubviews() override;

private:
    const Ref<UIView> grabber;
};
