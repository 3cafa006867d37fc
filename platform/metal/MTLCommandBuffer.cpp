/*
 * Collects work and does it in `commit`: computations one after another, each split among the
 * cores, then strips of textures side by side. Completion handlers go to the main queue last.
 */
#include "platform/metal/MTLCommandBuffer.h"

#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/inParallel.h"

#include <algorithm>

namespace {

// Small enough for all cores to end together, large enough to be worth a turn.
constexpr int piecesAtOnce = 8192, linesAtOnce = 64;

} // namespace

void MTLCommandBuffer::compute(int count, std::function<void(int, int)> work) {
    computations.push_back({count, std::move(work)});
}

void MTLCommandBuffer::paint(const Ref<MTLTexture>& texture, const QRect& whole,
                             std::function<void(const MTLCanvas&)> work) {
    for (int top = whole.top(); top <= whole.bottom(); top += linesAtOnce) {
        // A height of 150 becomes strips of 64, 64 and 22 lines. Works for the same strip of the
        // same texture are joined, so that it is cleared once and painted in the order of the
        // calls.
        const QRect area = QRect(whole.left(), top, whole.width(), linesAtOnce) & whole;
        auto place = std::ranges::find_if(
            paintings, [&](const Painting& each) { return each.texture == texture && each.area == area; });
        if (place == paintings.end()) place = paintings.insert(place, {texture, area, {}});
        place->works.push_back(work);
    }
}

void MTLCommandBuffer::commit() {
    for (const Computation& each : computations) {
        // Rounded up: a count of 20000 makes three pieces, the last from 16384 to 20000.
        inParallel((each.count + piecesAtOnce - 1) / piecesAtOnce, [&](int number) {
            const int begin = number * piecesAtOnce;
            each.work(begin, std::min(begin + piecesAtOnce, each.count));
        });
    }
    inParallel(int(paintings.size()), [&](int number) {
        const auto& [texture, area, works] = paintings[std::size_t(number)];
        for (int y = area.top(); y <= area.bottom(); ++y)
            std::fill_n(texture->at(area.left(), y), area.width(), Pixel(0));
        for (const auto& work : works)
            work({*texture, area});
    });
    for (auto& handler : handlers)
        DispatchQueue::main().async(std::move(handler));
    // Emptying the lists lets go of the textures and leaves the buffer ready for new work.
    computations.clear();
    paintings.clear();
    handlers.clear();
}
