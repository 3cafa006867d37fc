/*
 * Describes a photo or video by its files and gives it an identifier that follows from its path.
 */
#include "platform/photos/PHAsset.h"

#include "platform/foundation/UTType.h"

#include <QFileInfo>
#include <QUuid>

namespace {

// Must stay as it is: another value would change the identifiers of all assets.
const QUuid files("{6ba7b811-9dad-11d1-80b4-00c04fd430c8}");

} // namespace

QString PHAssetResource::uniformTypeIdentifier() const {
    return UTType::ofFile(url.fileName()).identifier;
}

PHAsset::PHAsset(const QUrl& file, const Facts& facts, const QUrl& pairedVideo)
    : file(file)
    , pairedVideo(pairedVideo)
    , facts(facts)
    , identifier(QUuid::createUuidV5(files, QFileInfo(file.toLocalFile()).canonicalFilePath())
                     .toString(QUuid::WithoutBraces)
                     .toUpper()) {}

std::vector<PHAssetResource> PHAsset::resources() const {
    const bool isVideo = mediaType() == PHAssetMediaType::video;
    std::vector<PHAssetResource> result{{isVideo ? PHAssetResourceType::video : PHAssetResourceType::photo, file}};
    // The clip comes second, as `NSItemProvider` takes the first entry for the asset's own file.
    if (!pairedVideo.isEmpty()) result.push_back({PHAssetResourceType::pairedVideo, pairedVideo});
    return result;
}
