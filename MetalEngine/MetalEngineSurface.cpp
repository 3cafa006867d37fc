/*
 * Packs the pictures of layers into textures. An allocation has two places of equal size, its
 * phases, so that one can be shown while the other is painted. A frame calls flip(), paints into
 * subRect() and then calls show(), whose reader marks the phase as in use until it expires.
 */
#include "MetalEngine/MetalEngineSurface.h"

#include <algorithm>

namespace {

constexpr int sharedSide = 2048, smallSide = 1023;

// 64 stays 64, 65 becomes 128.
int roundUp64(int length) {
    return (length + 63) / 64 * 64;
}

} // namespace

Ref<MetalEngineSurface> MetalEngineSurface::withSize(int width, int height) {
    const auto texture = MTLTexture::withSize(width, height);
    return texture ? make<MetalEngineSurface>(texture) : nullptr;
}

bool MetalEngineSurface::isSmall(const RenderLayerSpec& format) {
    // Two widths of at most 1023 stay below 2048, so both phases have room side by side in an
    // empty shared surface.
    return std::max(format.width, format.height) + 2 * format.edgeInset <= smallSide;
}

Ref<MetalEngineSurface> MetalEngineSurface::fitting(const RenderLayerSpec& format) {
    if (isSmall(format)) return withSize(sharedSide, sharedSide);
    // Twice the width is for the two phases. 1100 by 700 without an inset gives 2240 by 704.
    return withSize(std::max(roundUp64(2 * (format.width + 2 * format.edgeInset)), 1024),
                    std::max(roundUp64(format.height + 2 * format.edgeInset), 512));
}

Ref<SurfaceAllocation> MetalEngineSurface::allocateIfPossible(const RenderLayerSpec& format) {
    const int width = format.width + 2 * format.edgeInset, height = format.height + 2 * format.edgeInset;
    const auto first = packContext.add(width, height), second = packContext.add(width, height);
    // Both places or none: with a single one the phases could not alternate, so it is taken out
    // again.
    if (first && second) return make<SurfaceAllocation>(this, format, std::array{first, second});
    packContext.remove(first.itemId);
    packContext.remove(second.itemId);
    return nullptr;
}

SurfaceAllocation::SurfaceAllocation(const Ref<MetalEngineSurface>& surface, const RenderLayerSpec& format,
                                     const std::array<ShelfPackContext::Item, 2>& places)
    : surface(surface)
    , format(format)
    , phases{{{places[0], {}}, {places[1], {}}}} {}

SurfaceAllocation::~SurfaceAllocation() {
    for (const Phase& phase : phases)
        surface->packContext.remove(phase.place.itemId);
}

bool SurfaceAllocation::flip() {
    // The other phase is still being read and must not be painted over. Nothing changes then, and
    // the engine leaves out the layer's operation.
    if (!phases[1 - current].reader.expired()) return false;
    current = 1 - current;
    return true;
}

QRect SurfaceAllocation::subRect() const {
    const auto& place = phases[current].place;
    return {place.x, place.y, place.width, place.height};
}

Ref<CGImage> SurfaceAllocation::show() {
    const int inset = format.edgeInset;
    // The inset is painted but not shown: of a place 120 wide with an inset of 10, the image has
    // the middle 100.
    const auto [image, reader] = surface->texture->show(subRect().adjusted(inset, inset, -inset, -inset));
    phases[current].reader = reader;
    return image;
}

bool SurfaceAllocation::isShown() const {
    return std::ranges::any_of(phases, [](const Phase& phase) { return !phase.reader.expired(); });
}
