#include "Vantile/imports/LivePhoto.h"

#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/Error.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Logging.h"
#include "platform/foundation/UTType.h"
#include "platform/foundation/UUID.h"

#include <QFile>

using namespace Qt::StringLiterals;

namespace {

struct Copies {
    QUrl image, video;

    ~Copies() {
        QFile::remove(image.toLocalFile());
        QFile::remove(video.toLocalFile());
    }
};

QUrl copied(const PHAssetResource& resource) {
    const QString extension = UTType::named(resource.uniformTypeIdentifier()).filenameExtension;
    if (extension.isEmpty()) throw Error(u"LivePhoto"_s, 0, u"Nobody knows its kind."_s);
    const QUrl file = appendingPathComponent(FileManager::temporaryDirectory(), uuidString() + u'.' + extension);
    FileManager::copyItem(resource.url, file);
    return file;
}

std::optional<LivePhotoResources> copied(const std::vector<PHAssetResource>& livePhoto) {
    const auto copies = std::make_shared<Copies>();
    for (const PHAssetResource& resource : livePhoto) {
        try {
            (resource.type == PHAssetResourceType::pairedVideo ? copies->video : copies->image) = copied(resource);
        } catch (const Error& error) {
            print(u"Could not save %1: %2"_s.arg(resource.originalFilename(), error.localizedDescription()));
        }
    }
    if (copies->image.isEmpty() || copies->video.isEmpty()) return std::nullopt;
    return LivePhotoResources{copies->image, copies->video, copies};
}

} // namespace

void extractLivePhoto(const std::vector<PHAssetResource>& livePhoto,
                      std::function<void(const std::optional<LivePhotoResources>&)> completion) {
    DispatchQueue::global().async([livePhoto, completion = std::move(completion)] {
        DispatchQueue::main().async([completion, files = copied(livePhoto)] { completion(files); });
    });
}
