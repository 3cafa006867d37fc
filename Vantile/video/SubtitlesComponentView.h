#pragma once

#include "Vantile/video/ComponentView.h"
#include "platform/foundation/Token.h"

class SubtitleSegment;
class UIImageView;
class UILabel;

// The bar of a word or phrase of subtitles.
class SubtitlesComponentView final : public ComponentView {
public:
    SubtitlesComponentView(const Ref<EditorPreviewModel>& model, const Ref<SubtitleSegment>& segment);

    void setSelected(bool isSelected) override;
    bool isResizable() const override { return true; }

    void layoutSubviews() override;

private:
    void update();

    const Weak<SubtitleSegment> segment;
    // How it parts from the words before it.
    const Ref<UIImageView> breakImageView;
    const Ref<UILabel> textLabel;
    Tokens subscriptions;
};
