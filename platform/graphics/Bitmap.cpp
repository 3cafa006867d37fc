#include "platform/graphics/Bitmap.h"

#include <algorithm>
#include <cstdlib>
#include <limits>
#include <mutex>
#include <new>
#include <vector>

namespace {

// Smaller ones are served well by the allocator.
constexpr std::size_t leastBytes = 1 << 17;
constexpr std::size_t mostFreeBytes = 64 << 20;

struct Block {
    std::size_t size;
    void* memory() { return reinterpret_cast<std::byte*>(this) + headerSize; }
    static constexpr std::size_t headerSize = 64;
};

// Blocks that nobody uses, the last returned one at the end.
class FreeBlocks {
public:
    static FreeBlocks& shared() {
        static FreeBlocks& only = *new FreeBlocks;
        return only;
    }

    Block* take(std::size_t size) {
        {
            const std::lock_guard guard(lock);
            const auto fits = [&](const Block* block) { return block->size >= size && block->size <= size + size / 4; };
            const auto found = std::find_if(blocks.rbegin(), blocks.rend(), fits);
            if (found != blocks.rend()) {
                Block* const block = *found;
                blocks.erase(std::next(found).base());
                bytes -= block->size;
                return block;
            }
        }
        void* memory = std::aligned_alloc(Block::headerSize, (Block::headerSize + size + 63) / 64 * 64);
        if (!memory) throw std::bad_alloc();
        return new (memory) Block{size};
    }

    void giveBack(Block* block) {
        std::vector<Block*> tooMany;
        {
            const std::lock_guard guard(lock);
            blocks.push_back(block);
            bytes += block->size;
            while (bytes > mostFreeBytes) {
                tooMany.push_back(blocks.front());
                bytes -= blocks.front()->size;
                blocks.erase(blocks.begin());
            }
        }
        for (Block* each : tooMany)
            std::free(each);
    }

private:
    std::mutex lock;
    std::vector<Block*> blocks;
    std::size_t bytes = 0;
};

QImage pixels(const QSize& size) {
    constexpr auto format = QImage::Format_ARGB32_Premultiplied;
    const std::size_t stride = std::size_t(size.width()) * sizeof(Pixel), bytes = stride * std::size_t(size.height());
    if (bytes < leastBytes) return QImage(size, format);
    // As large as a QImage can be.
    if (bytes > std::size_t(std::numeric_limits<int>::max())) throw std::bad_alloc();
    Block* const block = FreeBlocks::shared().take(bytes);
    return QImage(
        static_cast<uchar*>(block->memory()), size.width(), size.height(), qsizetype(stride), format,
        [](void* used) { FreeBlocks::shared().giveBack(static_cast<Block*>(used)); }, block);
}

} // namespace

Bitmap Bitmap::unpainted(const QRect& area) {
    Bitmap bitmap;
    bitmap.area = area;
    if (area.isEmpty()) return bitmap;
    bitmap.image = pixels(area.size());
    if (bitmap.image.isNull()) throw std::bad_alloc();
    return bitmap;
}

Bitmap::Bitmap(const QRect& area)
    : Bitmap(unpainted(area)) {
    if (!area.isEmpty()) clear();
}
