/*
 * Shows a picture from the shared cache at once if it is there, and otherwise a blurred preview or
 * the caller's placeholder until the load has ended. The state looks into the cache when it is
 * made, and the view's task loads what was missing and reports it.
 */
#include "Vantile/templates/CachedAsyncImage.h"

#include "PellamFoundation/BlurHash.h"
#include "Vantile/templates/ImageCache.h"
#include "platform/declarative/Image.h"
#include "platform/graphics/UIImage.h"

namespace {

// A record may name any ratio.
CGSize previewSize(double aspectRatio) {
    constexpr double side = 64, longest = 1024;
    // Written so that NaN fails too. A ratio of 2 gives 128 by 64, 0.5 gives 64 by 128, and 100 is
    // cut to 1024 by 64.
    if (!(std::isfinite(aspectRatio) && aspectRatio > 0)) return {side, side};
    return {std::min(side * std::max(aspectRatio, 1.0), longest), std::min(side / std::min(aspectRatio, 1.0), longest)};
}

// One picture for the whole life of its place.
struct LoadedImage {
    CachedAsyncImage source;

    struct State : ObservableObject {
        explicit State(const LoadedImage& view)
            : image(ImageCache::shared()->image(view.source.addresses.cacheKey)) {
            const auto& [blurhash, aspectRatio] = std::tie(view.source.blurhash, view.source.aspectRatio);
            if (!image.get() && blurhash) preview = decodeBlurHash(*blurhash, previewSize(aspectRatio));
        }

        Task<> load(CachedAsyncImage source) {
            // The task may run again for the same state. After a success it ends here, so the
            // picture is not reported anew; after a failure it tries once more.
            if (wasLoaded) co_return;
            if (!image.get()) image = co_await ImageCache::shared()->load(source.addresses);
            wasLoaded = image.get() != nullptr;
            if (wasLoaded && source.onImageLoad) source.onImageLoad(image);
        }

        Published<Ref<UIImage>> image;
        Ref<UIImage> preview;
        bool wasLoaded = false;
    };

    View body(const Ref<State>& s) const {
        const Ref<UIImage> shown = s->image.get() ? s->image.get() : s->preview;
        return (shown ? source.content(Image(shown, ImageSize::resizable)) : source.placeholder())
            .task([s, source = source] { return s->load(source); });
    }
};

} // namespace

View CachedAsyncImage::body() const {
    // The key is the identity, so another address gets a new state instead of the old picture.
    return View(LoadedImage{*this}).id(addresses.cacheKey);
}
