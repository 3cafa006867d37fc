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
    explicit DownloadSigns(std::function<void()> startDownload);

    void show(const ItemModel& item);
    void showProgress(const ItemModel& item);
    void setColor(const UIColor& color);

    void layoutSubviews() override;

private:
    // While there is nothing to be seen of the item.
    const Ref<CAGradientLayer> shimmer;
    const Ref<UIButton> downloadButton;
    const Ref<UIImageView> cloud;
    const Ref<CircularProgressView> initialProgress, progress;
};
