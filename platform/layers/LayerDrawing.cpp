#include "platform/layers/LayerDrawing.h"

#include <atomic>

namespace {

std::atomic<std::uint64_t> count = 0;

} // namespace

LayerDrawing::LayerDrawing()
    : number(++count) {}
