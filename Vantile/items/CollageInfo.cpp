/*
 * Finds, loads, measures and stores the photos and films of a collage. `loadMedia` gets its path
 * from `file` and fills the members that `mediaSize` reads, so a size is known only after loading.
 * What is loaded is not stored; only names, types, ranges and the layout are.
 */
#include "Vantile/items/CollageInfo.h"

#include "PellamFoundation/media/Assets.h"
#include "Vantile/items/ProjectFile.h"
#include "platform/foundation/Coder.h"
#include "platform/graphics/UIImage.h"
#include "platform/media/AVAsset.h"

using namespace Qt::StringLiterals;

static void fields(Coder& c, CMTimeRange& range) {
    c.required("start", range.start);
    c.required("duration", range.duration);
    // A start of 0 with a duration of 2 seconds passes, a duration of 0 does not. Only reading
    // refuses a bad range; writing lets it through.
    const bool isSound = range.start.isNumeric() && range.duration.isNumeric() && range.start >= CMTime::zero &&
                         range.duration > CMTime::zero;
    if (c.isReading() && !isSound) throw c.corrupted(u"This is no part of a film."_s);
}

Ref<CollageInfoItem> CollageInfoItem::copy() const {
    return make<CollageInfoItem>(*this);
}

std::optional<QUrl> CollageInfoItem::file() const {
    // Once there is a project, `tempPath` no longer counts.
    return projectURL ? projectFile(projectURL, fileName) : tempPath;
}

void CollageInfoItem::loadMedia() {
    const auto file = this->file();
    if (!file) return;
    if (type == CollageInfoItemType::video) {
        if (!asset) asset = make<AVURLAsset>(*file);
    } else if (!image) {
        // A photo that could not be read leaves `image` null, so the next call tries again.
        const auto stored = UIImage::fromFile(file->toLocalFile());
        image = previewImage = stored ? upright(stored) : nullptr;
    }
}

CGSize CollageInfoItem::mediaSize() const {
    if (type == CollageInfoItemType::video) return asset ? videoSize(*asset) : CGSize();
    return image ? image->size() : CGSize();
}

void CollageInfoItem::fields(Coder& c) {
    // Read but not written, so it is gone after the next save.
    if (c.isReading()) c.lenient("assetID", assetID);
    c.required("fileName", fileName);
    c.required("type", type);
    c.lenient("timeRange", timeRange);
    c.lenient("cell", cell);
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
    // The element's own name comes first, even if it is empty, and names that occur twice stay
    // twice.
    std::vector<QString> names{own};
    if (collage) {
        for (const Ref<CollageInfoItem>& cell : collage->items)
            names.push_back(cell->fileName);
    }
    return names;
}
