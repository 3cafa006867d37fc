#include "Vantile/collage/CollageMediaView.h"

#include "Vantile/items/CollageInfo.h"
#include "platform/graphics/UIImage.h"
#include "platform/media/AVAsset.h"
#include "platform/media/AVPlayer.h"
#include "platform/ui/UIImageView.h"

CollageMediaView::CollageMediaView(const CGRect& frame)
    : UIView(frame)
    , videoView(make<VideoViewInRange>())
    , imageView(make<UIImageView>()) {
    setClipsToBounds(true);
    imageView->setContentMode(UIImageView::ContentMode::scaleAspectFit);
    for (const Ref<UIView>& part : {Ref<UIView>(videoView), Ref<UIView>(imageView)}) {
        part->setFrame(bounds());
        part->setAutoresizingMask(UIViewAutoresizing::flexibleSize);
        addSubview(part);
    }
    videoView->statusChanged = weakly(this, [](CollageMediaView& self, AVPlayerTimeControlStatus) {
        if (self.videoViewStatusChanged) self.videoViewStatusChanged();
    });
}

void CollageMediaView::setMedia(const Ref<CollageInfoItem>& media) {
    const bool isFilm = media && media->type == CollageInfoItem::CollageInfoItemType::video;
    imageView->setImage(media && !isFilm ? media->image : nullptr);
    if (media) {
        imageView->setAlpha(isFilm ? 0 : 1);
        videoView->setAlpha(isFilm ? 1 : 0);
    }
    if (isFilm && media->asset) {
        const CMTimeRange part = media->timeRange.value_or(CMTimeRange());
        videoView->setVideo(media->asset, part.start, part.end());
        // Until the film has opened.
        if (media->previewImage) videoView->playerLayer->setContents(media->previewImage->cgImage());
        return;
    }
    // A film that nobody sees would go on playing.
    videoView->setRange(CMTime::zero, CMTime::zero);
    if (videoView->player()) videoView->player()->replaceCurrentItem(nullptr);
}
