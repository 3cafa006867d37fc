#pragma once

#include "platform/graphics/CGPath.h"

#include <QString>

// Layouts give the outlines of their cells and lines in parts of the canvas: "M0,0 L1,0.5".
namespace CollagePath {

// In points: "M 0.00 0.00 L 200.00 50.00". Letters without numbers are left out, so outlines stay open.
QString absolutePathText(const QString& path, double width, double height);

// Empty for a text that is no path.
CGPath path(const QString& path, CGSize size);

} // namespace CollagePath
