#include "platform/media/PixelMemory.h"

#include <new>
#include <utility>

namespace {

constexpr auto alignment = std::align_val_t(64);

struct Loan {
    std::shared_ptr<PixelMemory> owner;
    uchar* pixels;
};

qsizetype bytesPerRow(QSize size) {
    return (qsizetype(size.width()) * 4 + 63) / 64 * 64;
}

} // namespace

PixelMemory::~PixelMemory() {
    for (uchar* pixels : free)
        ::operator delete(pixels, alignment);
}

QImage PixelMemory::lend(QSize part) {
    uchar* pixels = nullptr;
    {
        const std::lock_guard guard(lock);
        if (!free.empty()) {
            pixels = free.back();
            free.pop_back();
        }
    }
    if (!pixels)
        pixels = static_cast<uchar*>(::operator new(std::size_t(bytesPerRow(size) * size.height()), alignment));
    return QImage(pixels, part.width(), part.height(), bytesPerRow(part), QImage::Format_ARGB32_Premultiplied, giveBack,
                  new Loan{shared_from_this(), pixels});
}

void PixelMemory::giveBack(void* loan) {
    const std::unique_ptr<Loan> ended(static_cast<Loan*>(loan));
    const std::lock_guard guard(ended->owner->lock);
    ended->owner->free.push_back(ended->pixels);
}
