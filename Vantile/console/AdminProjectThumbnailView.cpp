/*
 * Draws a project's picture at a bounded size, with a photo sign where no address can be resolved
 * or while there is no image to show. The ratio of the project decides both how the image fills
 * its space and how wide the frame is.
 */
#include "Vantile/console/AdminProjectThumbnailView.h"

#include "Vantile/backend/TemplatesConfigStore.h"
#include "Vantile/templates/CachedAsyncImage.h"
#include "platform/declarative/declarative.h"

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

// The preview goes before the full image; a path that is missing or cannot be resolved passes the
// turn to the next.
std::optional<ResolvedURLSet> thumbnailURLs(const V2Project& project) {
    const TemplatesURLResolver& resolver = TemplatesConfigStore::shared()->urlResolver();
    for (const auto& path : {project.previewUrl, project.imageUrl}) {
        if (const auto addresses = path ? resolver.resolveImageURLs(*path) : std::nullopt) return addresses;
    }
    return std::nullopt;
}

// A side that is missing, zero or negative counts as unknown, which also rules out a division by
// zero.
double thumbnailAspectRatio(const V2Project& project) {
    const double width = double(project.width.value_or(0)), height = double(project.height.value_or(0));
    return width < 1 || height < 1 ? 0.75 : width / height;
}

View AdminProjectPicture(const V2Project& project, double signSize) {
    const double ratio = thumbnailAspectRatio(project);
    const View nothing = View(UIColor::gray(1, 0.05))
                             .overlay(Symbol(u"photo"_s)
                                          .font(UIFont::system(signSize, UIFontWeight::medium))
                                          .foreground(UIColor::named(u"secondaryLabel"_s)));
    const auto addresses = thumbnailURLs(project);
    if (!addresses) return nothing;
    return CachedAsyncImage{
        .addresses = *addresses,
        .blurhash = project.blurhash,
        .aspectRatio = ratio,
        .content = [ratio](const View& image) { return image.scaledToFill(ratio); },
        .placeholder = [nothing] { return nothing; },
    };
}

// At the default height of 86, a 3 : 4 project is 64.5 wide, while a 16 : 9 one would be about 153
// and is held at 92. `narrowest` must not exceed `widest`, or std::clamp is undefined.
double AdminProjectThumbnailView::frameWidth() const {
    return std::clamp(height * thumbnailAspectRatio(project), narrowest, widest);
}

View AdminProjectThumbnailView::body() const {
    return AdminProjectPicture(project, signSize)
        .frame(frameWidth(), height)
        .clipShape(RoundedRectangle(radius))
        .overlay(RoundedRectangle(radius).strokeBorder(UIColor::gray(1, 0.08)));
}

View AdminProjectDetailPreviewView(const V2Project& project, double height) {
    return AdminProjectThumbnailView{project, height, 140, 280, 18, 28};
}
