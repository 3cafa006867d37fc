#pragma once

#include "platform/foundation/Date.h"
#include "platform/foundation/Object.h"
#include "platform/graphics/Geometry.h"

#include <QString>
#include <QUrl>

#include <vector>

enum class PHAssetMediaType { unknown, image, video };

// The bits add up.
namespace PHAssetMediaSubtype {
constexpr unsigned photoLive = 8;
}

// The numbers are known to others.
enum class PHAssetResourceType { photo = 1, video = 2, pairedVideo = 9 };

// One of the files that make up an asset.
struct PHAssetResource {
    PHAssetResourceType type;
    QUrl url;

    QString originalFilename() const { return url.fileName(); }
    QString uniformTypeIdentifier() const;
};

// A photo, a video, or a photo that moves: a picture with a short clip of the same name beside it.
class PHAsset final : public Object {
public:
    struct Facts {
        PHAssetMediaType mediaType = PHAssetMediaType::unknown;
        // Upright.
        int pixelWidth = 0, pixelHeight = 0;
        double duration = 0;
        Date creationDate;
        Date modificationDate;
    };

    PHAsset(const QUrl& file, const Facts& facts, const QUrl& pairedVideo = {});

    // The same file in the same place has the same one, always.
    const QString& localIdentifier() const { return identifier; }
    PHAssetMediaType mediaType() const { return facts.mediaType; }
    unsigned mediaSubtypes() const { return pairedVideo.isEmpty() ? 0 : PHAssetMediaSubtype::photoLive; }
    CGSize pixelSize() const { return {double(facts.pixelWidth), double(facts.pixelHeight)}; }
    // Of a video or of the clip beside a picture, in seconds.
    double duration() const { return facts.duration; }
    Date creationDate() const { return facts.creationDate; }
    Date modificationDate() const { return facts.modificationDate; }
    QString filename() const { return file.fileName(); }

    // The photo or video itself comes first.
    std::vector<PHAssetResource> resources() const;

private:
    const QUrl file;
    const QUrl pairedVideo;
    const Facts facts;
    const QString identifier;
};
