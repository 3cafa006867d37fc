#include "composition/ClipTransitionType.h"

#include "platform/foundation/RawValue.h"

namespace {

struct Look {
    const char* key;
    const char* icon;
};

constexpr std::array<Look, 30> looks{{
    {"none", "nosign"},
    {"dissolve", "square.2.layers.3d.top.filled"},
    {"push_left", "arrow.left.square.fill"},
    {"push_right", "arrow.right.square.fill"},
    {"push_up", "arrow.up.square.fill"},
    {"push_down", "arrow.down.square.fill"},
    {"zoom_in", "plus.magnifyingglass"},
    {"zoom_out", "minus.magnifyingglass"},
    {"fade_left", "square.lefthalf.filled"},
    {"fade_right", "square.righthalf.filled"},
    {"fade_up", "square.tophalf.filled"},
    {"fade_down", "square.bottomhalf.filled"},
    {"open_h", "arrow.left.and.right.square.fill"},
    {"open_v", "arrow.up.and.down.square.fill"},
    {"circle_in", "circle.circle.fill"},
    {"circle_out", "circle.dashed.inset.filled"},
    {"swipe_left", "rectangle.lefthalf.inset.filled"},
    {"swipe_right", "rectangle.righthalf.inset.filled"},
    {"swipe_up", "rectangle.tophalf.inset.filled"},
    {"swipe_down", "rectangle.bottomhalf.inset.filled"},
    {"line_left", "arrow.left.to.line"},
    {"line_right", "arrow.right.to.line"},
    {"line_up", "arrow.up.to.line"},
    {"line_down", "arrow.down.to.line"},
    {"page_left", "arrowshape.turn.up.left.fill"},
    {"page_right", "arrowshape.turn.up.right.fill"},
    {"ripple", "wave.3.right"},
    {"polka_dot", "circle.grid.3x3.fill"},
    {"stripes", "rectangle.split.3x1.fill"},
    {"flash", "bolt.fill"},
}};
static_assert(looks.size() == rawTextsOf<ClipTransitionType>.size());

} // namespace

QString titleKey(ClipTransitionType type) {
    return QStringLiteral("video.transition_") + looks.at(std::size_t(type)).key;
}

QString iconName(ClipTransitionType type) {
    return looks.at(std::size_t(type)).icon;
}
