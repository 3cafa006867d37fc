/*
 * Finds the first collection view of a window and times frames while it scrolls. Each frame moves
 * the list, lays out the window and hands a snapshot to the caller.
 */
#include "bench/catalogue/Scrolling.h"

#include "bench/support/Bench.h"
#include "platform/layers/LayerTree.h"

#include <cmath>

namespace {

constexpr double step = 17;
constexpr int frames = 60;

// Depth first; null if the window has no such list.
Ref<UICollectionView> listIn(const Ref<UIView>& view) {
    if (const auto list = as<UICollectionView>(view)) return list;
    for (const Ref<UIView>& child : view->subviews()) {
        if (const auto list = listIn(child)) return list;
    }
    return nullptr;
}

} // namespace

Scrolling::Scrolling(const Ref<UIWindow>& window, double length)
    : window(window)
    , list(listIn(window))
    , length(length) {}

void Scrolling::scrollTo(double offset) {
    list->setContentOffset({0, offset});
    window->layoutIfNeeded();
}

double Scrolling::perFrame(const std::function<void(const LayerTree&)>& show) {
    return milliseconds([&] {
               for (int frame = 0; frame < frames; ++frame) {
                   // The offset is kept between calls and wraps: with a length of 1200, 1190 is
                   // followed by 7.
                   scrollTo(offset = std::fmod(offset + step, length));
                   show(snapshot(*window->layer()));
               }
           }) /
           frames;
}
