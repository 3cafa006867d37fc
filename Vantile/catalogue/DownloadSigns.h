#pragma once

#include "PellamComponents/PassThroughView.h"

class CAGradientLayer;
class CircularProgressView;
class ItemModel;
class UIButton;
class UIImageView;

// Lies over an item that is not here yet, or not whole: offers its download and tells how far it is.
class DownloadSigns final : public PassThroughView {
public:
    // Tapped anywhere, or only where its sign is.
    DownloadSigns(std::function<void()> startDownload, bool takesAllTaps);

    void show(const ItemModel& item);
    void showProgress(const ItemModel& item);
    void setColor(const UIColor& color);

    void layoutSubviews() override;

private:
    const bool takesAllTaps;
    // While there is nothing to be seen of the item.
    const Ref<CAGradientLayer> shimmer;
    const Ref<UIButton> downloadButton;
    const Ref<UIImageView> cloud;
    const Ref<CircularProgressView> initialProgress, progress;
};
