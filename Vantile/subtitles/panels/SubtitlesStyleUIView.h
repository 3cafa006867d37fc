#pragma once

#include "Vantile/toolbars/base/ToolbarView.h"

class TransparentHostingController;

// The styles of subtitles as a panel of the toolbar.
class SubtitlesStyleUIView final : public ToolbarView {
public:
    SubtitlesStyleUIView();
    ~SubtitlesStyleUIView() override;

    void setModel(const Ref<ModelPlaceble>& model) override;
    void layoutSubviews() override;

private:
    Ref<TransparentHostingController> host;
};
