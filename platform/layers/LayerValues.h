#pragma once

#include "platform/graphics/CGBlendMode.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/CGPath.h"
#include "platform/graphics/Geometry.h"
#include "platform/graphics/UIColor.h"
#include "platform/layers/CAFilter.h"

#include <QString>

#include <memory>
#include <optional>
#include <variant>
#include <vector>

class LayerDrawing;

// How contents lie in the bounds. With `center` a pixel is 1 / contentsScale points.
enum class ContentsGravity { resize, center, resizeAspect, resizeAspectFill };

// Which corners are round; the bits add up.
namespace CornerMask {
constexpr unsigned topLeft = 1, topRight = 2, bottomLeft = 4, bottomRight = 8, all = 15;
}

struct ShapeValues {
    std::optional<CGPath> path;
    UIColor fillColor = UIColor::black();
    FillRule fillRule = FillRule::nonZero;
    UIColor strokeColor;
    StrokeStyle stroke;
    // The part of each line that shows, 0…1.
    double strokeEnd = 1;

    bool operator==(const ShapeValues&) const = default;
};

enum class CAGradientLayerType { axial, radial, conic };

struct GradientValues {
    CAGradientLayerType type = CAGradientLayerType::axial;
    std::vector<UIColor> colors;
    // One for each colour; none = evenly spread. They may repeat, start above 0 and pass 1.
    std::vector<double> locations;
    // In parts of the bounds.
    CGPoint startPoint{0.5, 0};
    CGPoint endPoint{0.5, 1};
    // Until it is given a size, a gradient fills the layer that holds it.
    bool fillsContainer = true;

    bool operator==(const GradientValues&) const = default;
};

struct BackdropValues {
    bool operator==(const BackdropValues&) const = default;
};

// Everything about a layer that can be seen, apart from its sublayers, mask and animations.
struct LayerValues {
    CGRect bounds;
    CGPoint position;
    CGPoint anchorPoint{0.5, 0.5};
    CATransform3D transform;
    double zPosition = 0;

    double opacity = 1;
    bool isHidden = false;
    bool masksToBounds = false;
    double cornerRadius = 0;
    unsigned maskedCorners = CornerMask::all;

    UIColor backgroundColor;
    Ref<CGImage> contents;
    ContentsGravity contentsGravity = ContentsGravity::resize;
    double contentsScale = 1;
    CGRect contentsRect{0, 0, 1, 1};
    std::shared_ptr<const LayerDrawing> drawing;
    // Whoever draws the tree may hand in other contents under this name.
    QString slot;

    double borderWidth = 0;
    UIColor borderColor = UIColor::black();

    UIColor shadowColor = UIColor::black();
    double shadowOpacity = 0;
    CGSize shadowOffset{0, -3};
    double shadowRadius = 3;
    std::optional<CGPath> shadowPath;

    QString compositingFilter;
    std::vector<CAFilter> filters;

    // Layer time = (time of the parent - beginTime) x speed + timeOffset
    double beginTime = 0;
    double speed = 1;
    double timeOffset = 0;

    std::variant<std::monostate, ShapeValues, GradientValues, BackdropValues> kind;

    CGRect frame() const;
    void setFrame(const CGRect& frame);
    double localTime(double parentTime) const { return (parentTime - beginTime) * speed + timeOffset; }
};

// The mode that a name such as "multiplyBlendMode" stands for; normal for an unknown one.
CGBlendMode blendModeNamed(const QString& filterName);
