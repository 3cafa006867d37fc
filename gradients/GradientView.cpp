/*
 * A view whose own layer is the gradient. The layer holds both colours, and the view remembers
 * only the direction. Setting one colour writes the pair anew with the other read back from the
 * layer, so the constructor has to set two before anything else asks.
 */
#include "gradients/GradientView.h"

#include "PellamFoundation/HexColors.h"
#include "platform/layers/CAGradientLayer.h"

GradientView::GradientView(const CGRect& frame)
    : UIView(frame, make<CAGradientLayer>())
    , gradient(as<CAGradientLayer>(layer())) {
    gradient->setColors({rgba(0xF36D93CC), rgba(0xA577EECC)});
    gradient->setStartPoint({0, 0});
    setLeftToRight(0);
}

const UIColor& GradientView::leftColor() const {
    return gradient->colors()[0];
}

void GradientView::setLeftColor(const UIColor& color) {
    gradient->setColors({color, rightColor()});
}

const UIColor& GradientView::rightColor() const {
    return gradient->colors()[1];
}

void GradientView::setRightColor(const UIColor& color) {
    gradient->setColors({leftColor(), color});
}

void GradientView::setLeftToRight(int way) {
    this->way = way;
    // The start stays at 0, 0: way 0 ends at 1, 0, way 1 at 0, 1, and 2 at 1, 1.
    gradient->setEndPoint({way == 1 ? 0.0 : 1.0, way == 0 ? 0.0 : 1.0});
}
