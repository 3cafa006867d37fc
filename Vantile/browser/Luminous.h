#pragma once

#include "platform/declarative/View.h"

class Shape;

// Parts in the luminous style: they take the colour of the light in which they stand.

// In which a symbol stands in a box of that size.
UIFont iconFont(double side, UIFont::Weight weight = UIFont::Weight::regular);
// A round button without its action.
View luminousSymbol(const QString& symbol);
// The veil, cut to a shape, with the view on it: both together take the colour of the light.
View onVeil(const View& view, const Shape& shape);
