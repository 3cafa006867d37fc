#pragma once

#include "platform/metal/MTLTexture.h"

#include <functional>
#include <vector>

// A part of a texture that one core paints, while others paint beside it.
struct MTLCanvas {
    const MTLTexture& texture;
    // In pixels of the texture.
    QRect area;
};

// Work that is written down first and then done by all cores: computing in the order in which it was written down, then
// painting, all at once.
class MTLCommandBuffer final : public Object {
public:
    // Calls the function for parts of 0 … count.
    void compute(int count, std::function<void(int begin, int end)> work);
    // Calls it for parts of the area, which is clear before the first one who paints there.
    void paint(const Ref<MTLTexture>& texture, const QRect& area, std::function<void(const MTLCanvas&)> work);
    // Hears on the main loop that all is done.
    void addCompletedHandler(std::function<void()> handler) { handlers.push_back(std::move(handler)); }

    // Returns when the work is done.
    void commit();

private:
    struct Computation {
        int count;
        std::function<void(int, int)> work;
    };
    struct Painting {
        Ref<MTLTexture> texture;
        QRect area;
        // One after the other.
        std::vector<std::function<void(const MTLCanvas&)>> works;
    };

    std::vector<Computation> computations;
    std::vector<Painting> paintings;
    std::vector<std::function<void()>> handlers;
};
