#include "Vantile/video/componentColors.h"

#include "PellamFoundation/Rects.h"
#include "Vantile/document/EditorGroupModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/ItemAdditionalInfo.h"

#include <algorithm>

namespace {

UIColor rgb(int red, int green, int blue) {
    return {red / 255.0, green / 255.0, blue / 255.0};
}

const std::vector<UIColor>& palette() {
    static const std::vector<UIColor> colors{rgb(255, 69, 58), rgb(255, 159, 10),  rgb(255, 214, 10),
                                             rgb(50, 215, 75), rgb(100, 210, 255), rgb(10, 132, 255),
                                             rgb(94, 92, 230), rgb(191, 90, 242),  rgb(255, 45, 85)};
    return colors;
}

// On the canvas. Both directions have the same unit, in which elements are turned.
Corners corners(const EditorPreviewModel& element) {
    const auto group = element.group.lock();
    const double ratio = group ? group->ratio.get() : 1;
    const CGRect frame = scaled(element.globalFrame(), 1, 1 / ratio);
    const CGAffineTransform transform = element.globalTransform().affine();
    const double x = frame.width() / 2, y = frame.height() / 2;
    Corners all{CGPoint{-x, -y}, {x, -y}, {x, y}, {-x, y}};
    for (CGPoint& corner : all)
        corner = applying(corner, transform) + center(frame);
    return all;
}

struct Extent {
    double min = std::numeric_limits<double>::infinity(), max = -min;
};
Extent across(const Corners& shape, CGPoint edge) {
    Extent extent;
    for (const CGPoint& corner : shape) {
        const double place = edge.x * corner.y - edge.y * corner.x;
        extent = {std::min(extent.min, place), std::max(extent.max, place)};
    }
    return extent;
}

} // namespace

// Some edge of either parts them, unless they do.
bool polygonsIntersect(const Corners& one, const Corners& other) {
    for (const Corners* shape : {&one, &other}) {
        for (std::size_t i = 0; i < shape->size(); ++i) {
            const CGPoint edge = (*shape)[(i + 1) % shape->size()] - (*shape)[i];
            const Extent first = across(one, edge), second = across(other, edge);
            if (first.max < second.min || second.max < first.min) return false;
        }
    }
    return true;
}

std::vector<UIColor> componentColors(const std::vector<Ref<EditorPreviewModel>>& elements) {
    struct Earlier {
        std::size_t index;
        Corners corners;
        CMTime end;
    };
    std::vector<Earlier> earlier;
    std::vector<UIColor> colors;
    std::size_t next = 0;
    for (const auto& element : elements) {
        const ItemAdditionalInfo& settings = *element->additionalInfo.get();
        if (settings.subtitles.get()) {
            colors.push_back(rgb(241, 196, 37));
            continue;
        }
        const Corners shape = corners(*element);
        std::optional<UIColor> shared;
        for (const Earlier& each : earlier) {
            if (each.end <= settings.startTime || !polygonsIntersect(each.corners, shape)) continue;
            if (!shared) shared = colors[each.index];
            colors[each.index] = *shared;
        }
        earlier.push_back({colors.size(), shape, settings.endTime});
        colors.push_back(shared ? *shared : palette()[next++ % palette().size()]);
    }
    return colors;
}
