#include "Vantile/catalogue/DownloadSigns.h"

#include "PellamComponents/CircularProgressView.h"
#include "PellamFoundation/HexColors.h"
#include "Vantile/catalogue/model/ItemModel.h"
#include "platform/graphics/UIImage.h"
#include "platform/layers/CAAnimation.h"
#include "platform/layers/CAGradientLayer.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UIImageView.h"

#include <limits>

using namespace Qt::StringLiterals;

namespace {

constexpr double ringSize = 44, cloudSize = 18, cloudMargin = 9;

Ref<CABasicAnimation> breathing() {
    const auto animation = make<CABasicAnimation>(u"opacity"_s);
    animation->toValue = 0.28;
    animation->duration = 1;
    animation->autoreverses = true;
    animation->repeatCount = std::numeric_limits<double>::infinity();
    animation->preferredFrameRate = 15;
    return animation;
}

} // namespace

DownloadSigns::DownloadSigns(std::function<void()> startDownload, bool takesAllTaps)
    : takesAllTaps(takesAllTaps)
    , shimmer(make<CAGradientLayer>())
    , downloadButton(make<UIButton>())
    , cloud(make<UIImageView>(UIImage::system(u"cloud.download"_s, {.pointSize = cloudSize})))
    , initialProgress(make<CircularProgressView>())
    , progress(make<CircularProgressView>()) {
    shimmer->setColors({rgb(0xFA709A), rgb(0xFEE140)});
    shimmer->setStartPoint({0, 1});
    shimmer->setEndPoint({1, 0});
    shimmer->setOpacity(0.16);
    shimmer->add(*breathing(), u"shimmer"_s);
    layer()->addSublayer(shimmer);
    downloadButton->on(UIControlEvents::touchUpInside, std::move(startDownload));
    downloadButton->setAccessibilityLabel(u"cloud.download"_s);
    initialProgress->setProgressLineWidth(10);
    for (const Ref<UIView>& sign : std::vector<Ref<UIView>>{downloadButton, cloud, initialProgress, progress})
        addSubview(sign);
    setColor(UIColor::white());
}

void DownloadSigns::setColor(const UIColor& color) {
    cloud->setTintColor(color);
    progress->setProgressLineColor(color);
}

void DownloadSigns::show(const ItemModel& item) {
    const bool isSeen = item.isInitialyDownloaded || item.isDownloaded;
    shimmer->setHidden(isSeen);
    cloud->setHidden(item.isDownloaded || item.isDownloading);
    downloadButton->setHidden(item.isDownloaded);
    showProgress(item);
}

void DownloadSigns::showProgress(const ItemModel& item) {
    const bool isSeen = item.isInitialyDownloaded || item.isDownloaded;
    const double part = item.currentDownloadingProgress / 100.0;
    progress->setHidden(!isSeen || !item.isDownloading);
    initialProgress->setHidden(isSeen);
    (isSeen ? progress : initialProgress)->setProgress(part);
}

void DownloadSigns::layoutSubviews() {
    const CGSize size = bounds().size;
    shimmer->setFrame(bounds());
    for (const auto& ring : {initialProgress, progress})
        ring->setFrame({(size.width - ringSize) / 2, (size.height - ringSize) / 2, ringSize, ringSize});
    cloud->setFrame(
        {size.width - cloudSize - cloudMargin, size.height - cloudSize - cloudMargin, cloudSize, cloudSize});
    downloadButton->setFrame(takesAllTaps ? bounds() : cloud->frame().insetBy(-cloudMargin, -cloudMargin));
}
