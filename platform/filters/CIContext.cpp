/*
 * Turns a described image into the pixels of a bitmap in one of two ways. A recipe with a paint
 * function writes straight into the target, tile by tile; any other is rendered piece by piece,
 * and its tiles are read and written out as bytes. Both entry points turn down a null image or an
 * unbearable size before any work starts, and both learn from the painting whether the result is
 * opaque.
 */
#include "platform/filters/CIContext.h"

#include "platform/filters/Rendering.h"
#include "platform/filters/Tiles.h"
#include "platform/graphics/CGImage.h"

#include <atomic>

using namespace filters;

namespace {

// Steps that need their surroundings keep whole pictures; painting a very large one in pieces bounds their memory.
constexpr int pieceSize = 2048;

// Whether the image covers all of the pixels.
bool paint(const CIImage& image, const Area& area, std::uint32_t* pixels, std::ptrdiff_t rowStep) {
    // Tiles share this flag across threads. It only goes from true to false, so the order in which
    // they finish does not matter.
    std::atomic<bool> isOpaque = true;
    if (image.recipe().paint) {
        inTiles(area, 2 * tileWidth, 2 * tileHeight, [&](const Area& tile) {
            const Canvas canvas = Canvas{area, pixels, rowStep}.part(tile);
            // Cleared first, because paint functions may blend over what is already there.
            for (int y = tile.top; y < tile.bottom; ++y)
                std::fill_n(canvas.row(y), canvas.width(), Pixel(0));
            if (!filters::paint(image, canvas)) isOpaque = false;
        });
        return isOpaque;
    }
    for (int top = area.top; top < area.bottom; top += pieceSize) {
        for (int left = area.left; left < area.right; left += pieceSize) {
            // Pieces at the right and bottom are cut to the area: a width of 5000 gives 2048, 2048
            // and 904.
            const Area piece = Area{left, top, left + pieceSize, top + pieceSize}.intersection(area);
            const Rendering rendering(image, piece);
            inTiles(piece, tileWidth, tileHeight, [&](const Area& tile) {
                const Pixels painted = rendering.read(image, tile, Form::painted);
                painted.writeBytes(pixels + (tile.top - area.top) * rowStep + (tile.left - area.left), rowStep);
                if (!painted.isOpaque) isOpaque = false;
            });
        }
    }
    return isOpaque;
}

} // namespace

Ref<CGImage> CIContext::createCGImage(const Ref<CIImage>& image, const CGRect& rect) const {
    const Area area = Area::covering(rect);
    if (!image || !isBearable(area.width(), area.height())) return nullptr;
    QImage pixels(area.width(), area.height(), QImage::Format_ARGB32_Premultiplied);
    if (pixels.isNull()) return nullptr;
    // The row step counts pixels of four bytes, not bytes.
    if (paint(*image, area, reinterpret_cast<std::uint32_t*>(pixels.bits()), pixels.bytesPerLine() / 4))
        pixels.reinterpretAsFormat(QImage::Format_RGB32);
    return make<CGImage>(std::move(pixels));
}

bool CIContext::render(const Ref<CIImage>& image, const CGRect& rect, void* pixels, std::ptrdiff_t bytesPerRow) const {
    const Area area = Area::covering(rect);
    return image && isBearable(area.width(), area.height()) &&
           paint(*image, area, static_cast<std::uint32_t*>(pixels), bytesPerRow / 4);
}
