#pragma once

#include <cstddef>
#include <memory>

namespace filters {

// Memory for the numbers of pictures, used again and again: the system takes longer to hand out fresh pages than a
// filter needs to fill them. What lies idle is bounded.
struct GiveBack {
    std::size_t size = 0;
    void operator()(float* values) const;
};
using Block = std::unique_ptr<float[], GiveBack>;

Block newBlock(std::size_t count);

} // namespace filters
