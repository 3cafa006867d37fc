#pragma once

#include "platform/ui/UICollectionView.h"
#include "platform/ui/UIWindow.h"

#include <functional>

struct LayerTree;

// A list on a screen, as a finger moves it.
class Scrolling {
public:
    // The first one that the window shows. It begins anew behind the length.
    Scrolling(const Ref<UIWindow>& window, double length);

    void scrollTo(double offset);
    // The time that a frame takes, with whatever is done with it.
    double perFrame(const std::function<void(const LayerTree&)>& show);

private:
    const Ref<UIWindow> window;
    const Ref<UICollectionView> list;
    const double length;
    double offset = 0;
};
