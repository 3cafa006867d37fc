#pragma once

#include "Vantile/video/AssetVideoScrollView.h"
#include "platform/ui/UITableViewCell.h"

class EditorPreviewModel;
class UIButton;
class UILabel;

// The row of the film behind a page: small pictures of its clips, one after the other.
class VideoLayerCell final : public UITableViewCell {
public:
    VideoLayerCell();

    using Clips = std::vector<AssetVideoScrollView::Clip>;
    void configure(const Ref<EditorPreviewModel>& model, Clips clips, const QString& title);

    void layoutSubviews() override;
    void prepareForReuse() override;

private:
    const Ref<UILabel> titleLabel;
    const Ref<AssetVideoScrollView> filmstrip;
    const Ref<UIButton> lockButton;
    Token isLocked;
    Weak<EditorPreviewModel> model;
    Clips clips;
    // For which the strip has its clips.
    double appliedWidth = 0;
};
