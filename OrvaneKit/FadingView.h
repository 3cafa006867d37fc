#pragma once

#include "platform/ui/UICollectionView.h"

namespace kit {

// How far the contents fade out towards two opposite edges: top and bottom, or left and right.
struct EdgeFade {
    double width = 30, height = 30;
    bool leftToRight = false;

    void apply(const UIView& view) const;
};

// A view whose contents fade out at the edges, also while they scroll.
template <class Base>
class Fading : public Base {
public:
    using Base::Base;

    double fadeWidth() const { return fade.width; }
    void setFadeWidth(double width) { set(fade.width, width); }
    double fadeHeight() const { return fade.height; }
    void setFadeHeight(double height) { set(fade.height, height); }
    bool isLeftToRight() const { return fade.leftToRight; }
    void setLeftToRight(bool leftToRight) { set(fade.leftToRight, leftToRight); }

    void layoutSubviews() override {
        Base::layoutSubviews();
        fade.apply(*this);
    }

private:
    template <class T>
    void set(T& member, T next) {
        member = next;
        fade.apply(*this);
    }

    EdgeFade fade;
};

using FadingView = Fading<UIView>;
using FadingCollectionView = Fading<UICollectionView>;

} // namespace kit
