#pragma once

#include "Vantile/toolbars/base/ToolbarView.h"
#include "platform/declarative/ScrollProxy.h"

class TransparentHostingController;

// The styles of subtitles as a panel of the toolbar.
class SubtitlesStyleUIView final : public ToolbarView {
public:
    SubtitlesStyleUIView();
    ~SubtitlesStyleUIView() override;

    void setModel(const Ref<ModelPlaceble>& model) override;
    void layoutSubviews() override;
    // After Undo, the style that the subtitles have then.
    void showPart(int part) override;

private:
    Ref<TransparentHostingController> host;
    const ScrollProxy scroll;
};
