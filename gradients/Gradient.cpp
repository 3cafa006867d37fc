/*
 * Ties the members of a gradient to their keys.
 */
#include "gradients/Gradient.h"

#include "platform/foundation/Coder.h"

void Gradient::fields(Coder& c) {
    c.required("type", type);
    c.required("blendMode", blendMode);
    c.required("color", color);
}
