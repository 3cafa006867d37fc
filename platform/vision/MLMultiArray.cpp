/*
 * Allocates the zeros for a shape, counting in double so that large sides cannot wrap around
 * before the limit is checked.
 */
#include "platform/vision/MLMultiArray.h"

#include <new>

MLMultiArray::MLMultiArray(std::vector<int> shape) {
    constexpr double most = 1e9;
    double count = shape.empty() ? 0 : 1;
    for (const int side : shape)
        count *= side < 0 ? most * 2 : side;
    if (count > most) throw std::bad_alloc();
    values = {std::move(shape), std::vector<float>(std::size_t(count))};
}
