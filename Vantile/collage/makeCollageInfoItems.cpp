#include "Vantile/collage/makeCollageInfoItems.h"

#include "PellamFoundation/Images.h"
#include "PellamFoundation/media/Assets.h"
#include "Vantile/imports/BusySign.h"
#include "Vantile/imports/copyPicked.h"
#include "Vantile/items/CollageInfo.h"
#include "platform/foundation/Logging.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "platform/media/AVAsset.h"
#include "platform/media/AVAssetImageGenerator.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr CGSize previewSize{600, 600};

Ref<UIImage> previewOf(const Ref<AVURLAsset>& film) {
    const auto generator = make<AVAssetImageGenerator>(film);
    generator->appliesPreferredTrackTransform = true;
    generator->maximumSize = previewSize;
    try {
        return make<UIImage>(generator->copyCGImage(std::min(CMTime(1, 1), videoDuration(*film))));
    } catch (const Error& error) {
        print(u"Error generating thumbnail: "_s + error.localizedDescription());
        return nullptr;
    }
}

// Nothing when it cannot be read.
Ref<CollageInfoItem> itemOf(const PickedAsset& asset) {
    const auto item = make<CollageInfoItem>();
    item->assetID = asset.id;
    item->fileName = asset.url.fileName();
    item->tempPath = asset.url;
    item->leftover = asset.leftover;
    if (asset.isVideo) {
        item->type = CollageInfoItem::CollageInfoItemType::video;
        item->asset = make<AVURLAsset>(asset.url);
        item->previewImage = previewOf(item->asset);
    } else if (asset.picture) {
        item->image = upright(wholePicture(asset));
        item->previewImage = resizedByDrawing(item->image, previewSize);
    }
    return item->previewImage ? item : nullptr;
}

} // namespace

Task<std::vector<Ref<CollageInfoItem>>> makeCollageInfoItems(std::vector<PickedAsset> assets,
                                                             std::vector<Ref<CollageInfoItem>> reusing) {
    const BusySign sign;
    std::vector<Ref<CollageInfoItem>> items;
    for (const PickedAsset& asset : assets) {
        const auto known = std::ranges::find_if(reusing, [&](const Ref<CollageInfoItem>& each) {
            return asset.id && each->assetID == asset.id && !each->isChanged;
        });
        const Ref<CollageInfoItem> item =
            known != reusing.end() ? *known : co_await onPool([&asset] { return itemOf(asset); });
        if (item) items.push_back(item);
    }
    co_return items;
}
