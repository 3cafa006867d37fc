/*
 * Keeps a map from gallery id to display title, which learn() fills from the backend and the index
 * operator reads, with the id itself as the fallback.
 */
#include "Vantile/console/promotions/AdminGalleryTitles.h"

#include "Vantile/backend/AdminAPIProvider.h"
#include "Vantile/backend/GalleriesAPI.h"
#include "Vantile/console/AdminTitles.h"

#include <set>

QString AdminGalleryTitles::operator[](const QString& galleryId) const {
    const auto found = titles->find(galleryId);
    return found == titles->end() ? galleryId : found->second;
}

Task<> AdminGalleryTitles::learn(std::vector<QString> galleryIds) {
    const Ref alive(this);
    std::set<QString> missing(galleryIds.begin(), galleryIds.end());
    // The set has already merged duplicates. Of a, a, an empty id and b, with b known, only a is
    // asked for; if nothing remains, no request is made.
    std::erase_if(missing, [this](const QString& id) { return id.isEmpty() || titles->contains(id); });
    if (missing.empty()) co_return;
    try {
        const GalleriesAPI api{AdminAPIProvider::shared().makeClient()};
        const std::vector<V2Gallery> galleries = co_await api.getByIds({missing.begin(), missing.end()});
        titles.modify([&](auto& known) {
            for (const V2Gallery& gallery : galleries)
                known[gallery.id] = adminDisplayTitle(gallery);
        });
    } catch (const Error&) {
        // The next list asks again.
    }
}
