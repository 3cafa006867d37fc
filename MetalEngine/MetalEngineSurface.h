#pragma once

#include "MetalEngine/ShelfPackContext.h"
#include "platform/metal/MTLTexture.h"

#include <array>
#include <optional>

// The picture that a layer needs, in pixels, with a border around it that does not show.
struct RenderLayerSpec {
    int width = 0, height = 0, edgeInset = 0;

    bool operator==(const RenderLayerSpec&) const = default;
};

class SurfaceAllocation;

// A texture that many layers share.
class MetalEngineSurface final : public Object {
public:
    // Nothing when memory does not hold it.
    static Ref<MetalEngineSurface> withSize(int width, int height);
    // For small pictures, or for a large one alone.
    static Ref<MetalEngineSurface> fitting(const RenderLayerSpec& format);
    static bool isSmall(const RenderLayerSpec& format);

    explicit MetalEngineSurface(const Ref<MTLTexture>& texture)
        : texture(texture)
        , packContext(texture->width, texture->height) {}

    // Nothing when there is no room for it twice.
    Ref<SurfaceAllocation> allocateIfPossible(const RenderLayerSpec& format);

    const Ref<MTLTexture> texture;
    ShelfPackContext packContext;
};

// Two places for the picture of one layer: one is shown while the other is painted.
class SurfaceAllocation final : public Object {
public:
    SurfaceAllocation(const Ref<MetalEngineSurface>& surface, const RenderLayerSpec& format,
                      const std::array<ShelfPackContext::Item, 2>& places);
    ~SurfaceAllocation() override;

    // Goes on to the other place. False while somebody still looks at what is there.
    bool flip();
    // All of the present place.
    QRect subRect() const;
    Ref<CGImage> show();
    bool isShown() const;

    const Ref<MetalEngineSurface> surface;
    const RenderLayerSpec format;

private:
    struct Phase {
        ShelfPackContext::Item place;
        std::weak_ptr<const void> reader;
    };
    std::array<Phase, 2> phases;
    std::size_t current = 1;
};
