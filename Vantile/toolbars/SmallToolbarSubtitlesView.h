#pragma once

#include "Vantile/toolbars/SmallToolbarCustomView.h"

class EditorPreviewModel;
class SmallToolbarCollectionView;
class UIImage;

// Chooses how the words of subtitles appear. Each way plays over a picture of the page.
class SmallToolbarSubtitlesView final : public SmallToolbarCustomView {
public:
    // `showAll` opens the panel with larger samples, if there is one.
    SmallToolbarSubtitlesView(const Ref<EditorPreviewModel>& element, const Ref<UIImage>& page,
                              const std::function<void()>& showAll);
    ~SmallToolbarSubtitlesView() override;

    void layoutSubviews() override;

private:
    void followStyle();

    const Ref<SmallToolbarCollectionView> samples;
    // Undo brings other subtitles.
    Token subtitlesSubscription;
    Token effectSubscription;
};
