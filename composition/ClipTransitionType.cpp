/*
 * Gives each clip transition the key of its title and the name of its symbol. Both functions read
 * the same constant table, so a case has its two texts side by side.
 */
#include "composition/ClipTransitionType.h"

#include "platform/foundation/CaseTable.h"

using namespace Qt::StringLiterals;

namespace {

using enum ClipTransitionType;

// What a picker needs to show one transition.
struct Look {
    // Only the end of the title key. It is written differently from the names in rawTexts,
    // push_left beside pushLeft, and the two are not interchangeable.
    const char* key;
    const char* icon;
};

// Has one row for each case of the enum, in the same order, and none has one too. A new case needs
// its row here as well as its text in rawTexts.
constexpr CaseTable<ClipTransitionType, Look> looks{
    {none, {"none", "nosign"}},
    {dissolve, {"dissolve", "square.2.layers.3d.top.filled"}},
    {pushLeft, {"push_left", "arrow.left.square.fill"}},
    {pushRight, {"push_right", "arrow.right.square.fill"}},
    {pushUp, {"push_up", "arrow.up.square.fill"}},
    {pushDown, {"push_down", "arrow.down.square.fill"}},
    {zoomIn, {"zoom_in", "plus.magnifyingglass"}},
    {zoomOut, {"zoom_out", "minus.magnifyingglass"}},
    {fadeLeft, {"fade_left", "square.lefthalf.filled"}},
    {fadeRight, {"fade_right", "square.righthalf.filled"}},
    {fadeUp, {"fade_up", "square.tophalf.filled"}},
    {fadeDown, {"fade_down", "square.bottomhalf.filled"}},
    {openHorizontal, {"open_h", "arrow.left.and.right.square.fill"}},
    {openVertical, {"open_v", "arrow.up.and.down.square.fill"}},
    {circleIn, {"circle_in", "circle.circle.fill"}},
    {circleOut, {"circle_out", "circle.dashed.inset.filled"}},
    {swipeLeft, {"swipe_left", "rectangle.lefthalf.inset.filled"}},
    {swipeRight, {"swipe_right", "rectangle.righthalf.inset.filled"}},
    {swipeUp, {"swipe_up", "rectangle.tophalf.inset.filled"}},
    {swipeDown, {"swipe_down", "rectangle.bottomhalf.inset.filled"}},
    {lineLeft, {"line_left", "arrow.left.to.line"}},
    {lineRight, {"line_right", "arrow.right.to.line"}},
    {lineUp, {"line_up", "arrow.up.to.line"}},
    {lineDown, {"line_down", "arrow.down.to.line"}},
    {pageLeft, {"page_left", "arrowshape.turn.up.left.fill"}},
    {pageRight, {"page_right", "arrowshape.turn.up.right.fill"}},
    {ripple, {"ripple", "wave.3.right"}},
    {polkaDot, {"polka_dot", "circle.grid.3x3.fill"}},
    {stripes, {"stripes", "rectangle.split.3x1.fill"}},
    {flash, {"flash", "bolt.fill"}},
};

} // namespace

// pushLeft becomes video.transition_push_left. This is a key to look up, not a text to show.
QString titleKey(ClipTransitionType type) {
    return u"video.transition_"_s + looks[type].key;
}

QString iconName(ClipTransitionType type) {
    return looks[type].icon;
}
