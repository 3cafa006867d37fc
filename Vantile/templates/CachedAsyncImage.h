#pragma once

#include "Vantile/backend/TemplatesURLResolver.h"
#include "platform/declarative/View.h"

class UIImage;

// A picture of the catalogue, loaded by the shared `ImageCache`:
//
//     CachedAsyncImage{.addresses = imageAddresses(project.imageUrl),
//                      .blurhash = project.blurhash,
//                      .aspectRatio = ratio,
//                      .content = [=](const View& image) { return image.scaledToFit(ratio); },
//                      .placeholder = [] { return View(UIColor::gray(1, 0.06)); }}
struct CachedAsyncImage {
    ResolvedURLSet addresses;
    // A few colours that are shown as the picture until it is there.
    std::optional<QString> blurhash = {};
    // Width divided by height.
    double aspectRatio = 0;
    std::function<void(const Ref<UIImage>& image)> onImageLoad = {};
    // Gets the picture, which fills what it is offered.
    std::function<View(const View& image)> content;
    std::function<View()> placeholder;

    View body() const;
};
