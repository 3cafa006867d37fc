#include "Vantile/items/CollageInfo.h"

#include "PellamFoundation/media/Assets.h"
#include "Vantile/items/ProjectFile.h"
#include "platform/foundation/Coder.h"
#include "platform/graphics/UIImage.h"
#include "platform/media/AVAsset.h"

void CollageInfoItem::loadMedia() {
    const auto file = projectURL ? projectFile(projectURL, fileName) : tempPath;
    if (!file) return;
    if (type == CollageInfoItemType::video) {
        asset = make<AVURLAsset>(*file);
    } else if (!image) {
        image = previewImage = UIImage::fromFile(file->toLocalFile());
    }
}

CGSize CollageInfoItem::mediaSize() const {
    if (type == CollageInfoItemType::video) return asset ? videoSize(*asset) : CGSize();
    return previewImage ? previewImage->size() : CGSize();
}

void CollageInfoItem::fields(Coder& c) {
    if (c.isReading()) c.lenient("assetID", assetID);
    c.required("fileName", fileName);
    c.required("type", type);
}

void CollageInfo::fields(Coder& c) {
    c.required("collageTemplate", collageTemplateID);
    c.required("items", items);
    c.required("transforms", transforms);
    c.required("canvasSize", canvasSize);
    c.required("borderColor", borderColor);
    c.required("borderWidth", borderWidth);
    c.required("cornerRadius", cornerRadius);
}

std::vector<QString> mediaFileNames(const QString& own, const Ref<CollageInfo>& collage) {
    std::vector<QString> names{own};
    if (collage) {
        for (const Ref<CollageInfoItem>& cell : collage->items)
            names.push_back(cell->fileName);
    }
    return names;
}
