#pragma once

#include "platform/ui/UICollectionView.h"

class CAGradientLayer;

namespace components {

// What a fade passes on its way: how opaque the contents are at a part of its length. Only the alpha counts.
struct FadeStop {
    double fraction = 0.2;
    UIColor color = UIColor::gray(0, 0.1);

    bool operator==(const FadeStop&) const = default;
};

// Two opposite edges at which contents fade out.
struct EdgeFade {
    double top = 30, bottom = 30;
    bool leftToRight = false;
    FadeStop topStop, bottomStop;
    Ref<CAGradientLayer> mask;

    void apply(const UIView& view);
};

// A view whose contents fade out at the edges, also while they scroll. With `leftToRight`, top stands for left and
// bottom for right.
template <class Base>
class Fading : public Base {
public:
    using Base::Base;

    double fadeTop() const { return fade.top; }
    void setFadeTop(double length) { set(fade.top, length); }
    double fadeBottom() const { return fade.bottom; }
    void setFadeBottom(double length) { set(fade.bottom, length); }
    bool isLeftToRight() const { return fade.leftToRight; }
    void setLeftToRight(bool leftToRight) { set(fade.leftToRight, leftToRight); }
    // Without a second one, for both edges.
    void setCustomHalfValue(const FadeStop& both) { setCustomHalfValue(both, both); }
    void setCustomHalfValue(const FadeStop& top, const FadeStop& bottom) {
        fade.topStop = top;
        set(fade.bottomStop, bottom);
    }

    void layoutSubviews() override {
        Base::layoutSubviews();
        fade.apply(*this);
    }

private:
    template <class T>
    void set(T& member, const T& next) {
        member = next;
        fade.apply(*this);
    }

    EdgeFade fade;
};

using FadingView = Fading<UIView>;
using FadingCollectionView = Fading<UICollectionView>;

} // namespace components
