/*
 * Loads pictures by cache key and lets simultaneous requests for one key share a download. load()
 * looks in the common memory first, then joins or starts a Download and waits in it under its own
 * number. run() tries the addresses, remembers a picture it finds, takes the download out of the
 * map and resumes those who wait. A cancelled waiter leaves through giveUp(), which stops the
 * download when nobody is left.
 */
#include "Vantile/templates/ImageCache.h"

#include "Vantile/backend/TemplatesConfigStore.h"
#include "Vantile/backend/TemplatesURLResolver.h"
#include "Vantile/templates/TemplatesNetworkManager.h"
#include "platform/foundation/URL.h"
#include "platform/foundation/URLSession.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/RemotePictures.h"

ResolvedURLSet imageAddresses(const QString& path) {
    if (const auto found = TemplatesConfigStore::shared()->urlResolver().resolveImageURLs(path)) return *found;
    return {path, urlFromText(path).value_or(QUrl()), {}};
}

const Ref<ImageCache>& ImageCache::shared() {
    static const auto& only = *new Ref<ImageCache>(make<ImageCache>(TemplatesNetworkManager::shared()->session));
    return only;
}

ImageCache::ImageCache(Ref<URLSession> session)
    : session(std::move(session)) {}

Ref<UIImage> ImageCache::image(const QString& key) const {
    return RemotePictures::recent(key);
}

Task<Ref<UIImage>> ImageCache::load(ResolvedURLSet addresses) {
    if (const Ref<UIImage> known = image(addresses.cacheKey)) co_return known;
    const auto download = this->download(addresses);
    const int id = download->nextId++;
    co_return co_await continuation<Ref<UIImage>>([&](const Continuation<Ref<UIImage>>& answer) {
        download->waiters.emplace(id, answer);
        answer.onCancel(
            [self = Ref(this), key = addresses.cacheKey, download, id] { self->giveUp(key, download, id); });
    });
}

auto ImageCache::download(const ResolvedURLSet& addresses) -> std::shared_ptr<Download> {
    std::shared_ptr<Download>& running = downloads[addresses.cacheKey];
    if (!running) {
        running = std::make_shared<Download>();
        running->task = Task<>::start([self = Ref(this), addresses, running] { return self->run(addresses, running); });
    }
    return running;
}

// A download that nobody waits for any more makes room at once: who asks next begins anew.
void ImageCache::giveUp(const QString& key, const std::shared_ptr<Download>& download, int id) {
    // If run() has already taken the waiters, nothing is found here, so no waiter is answered
    // twice.
    const auto waiter = download->waiters.extract(id);
    if (waiter.empty()) return;
    if (download->waiters.empty()) {
        // A newer download may already stand under this key, and it has to stay.
        if (const auto place = downloads.find(key); place != downloads.end() && place->second == download)
            downloads.erase(place);
        download->task.cancel();
    }
    waiter.mapped().fail(std::make_exception_ptr(CancellationError()));
}

Task<> ImageCache::run(ResolvedURLSet addresses, std::shared_ptr<Download> download) {
    // The primary address is tried first, then the fallbacks in their order.
    addresses.fallbacks.insert(addresses.fallbacks.begin(), addresses.primary);
    Ref<UIImage> image;
    for (const QUrl& address : addresses.fallbacks) {
        if (isLegacyAPIHost(address)) continue;
        try {
            image = co_await fetch(address);
        } catch (const Error&) {
            // The next address may have it.
        }
        // giveUp() has already removed this download; going on could erase a newer one under the
        // same key.
        if (Task<>::isCancelled()) co_return;
        if (image) break;
    }
    if (image) RemotePictures::remember(addresses.cacheKey, image);
    downloads.erase(addresses.cacheKey);
    // The waiters are moved out before the first is resumed, so the loop does not depend on what
    // they do next. Without a picture they get null.
    for (const auto& [id, waiter] : std::exchange(download->waiters, {}))
        waiter.resume(image);
}

Task<Ref<UIImage>> ImageCache::fetch(QUrl address) {
    const URLReply reply = co_await session->data(URLRequest(address));
    // Counts as no picture, and run() goes on to the next address.
    if (reply.response.status != 200) co_return nullptr;
    co_return co_await onPool([data = reply.data] { return UIImage::fromData(data); });
}
