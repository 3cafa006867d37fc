#include "Vantile/video/ThumbnailStore.h"

#include "platform/graphics/UIImage.h"
#include "platform/media/AVAsset.h"

#include <QDateTime>
#include <QFileInfo>

#include <cmath>
#include <iterator>

using namespace Qt::StringLiterals;

namespace {

std::map<QString, Ref<ThumbnailStore>>& cache() {
    static auto& stores = *new std::map<QString, Ref<ThumbnailStore>>;
    return stores;
}

} // namespace

ThumbnailStore::~ThumbnailStore() = default;

ThumbnailStore::TimeKey ThumbnailStore::timeKey(CMTime time) {
    return std::llround(time.seconds() * 4);
}

bool ThumbnailStore::containsNear(TimeKey key, TimeKey distance) const {
    const auto found = images.lower_bound(key - distance);
    return found != images.end() && found->first <= key + distance;
}

Ref<UIImage> ThumbnailStore::imageNear(TimeKey key) const {
    if (images.empty()) return nullptr;
    const auto after = images.lower_bound(key);
    if (after == images.begin()) return after->second;
    const auto before = std::prev(after);
    const bool isEarlier = after == images.end() || key - before->first <= after->first - key;
    return isEarlier ? before->second : after->second;
}

QString ThumbnailStore::identity(const AVAsset& asset) {
    const auto* file = dynamic_cast<const AVURLAsset*>(&asset);
    if (!file) return QString::number(quintptr(&asset), 16);
    const QFileInfo info(file->url().toLocalFile());
    return u"%1 %2 %3"_s.arg(file->url().toString()).arg(info.size()).arg(info.lastModified().toMSecsSinceEpoch());
}

Ref<ThumbnailStore> ThumbnailStore::storeFor(const Ref<AVAsset>& asset) {
    if (!as<AVURLAsset>(asset)) return make<ThumbnailStore>();
    Ref<ThumbnailStore>& store = cache()[identity(*asset)];
    if (!store) store = make<ThumbnailStore>();
    return store;
}

void ThumbnailStore::clearCache() {
    cache().clear();
}
