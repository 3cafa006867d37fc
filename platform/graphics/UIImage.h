#pragma once

#include "platform/graphics/CGBlendMode.h"
#include "platform/graphics/Geometry.h"
#include "platform/graphics/UIColor.h"

#include <memory>
#include <optional>

class CGContext;
class CGImage;
class VectorImage;
class QByteArray;
class QString;

// What must be done to the stored pixels to see them upright. The numbers are stored.
enum class UIImageOrientation { up, down, left, right, upMirrored, downMirrored, leftMirrored, rightMirrored };

// As cameras number the same; 1 and all unknown numbers are upright.
UIImageOrientation orientationFromExif(int number);

// What turns the stored pixels upright, with the unit square in place of the picture.
CGAffineTransform uprighting(UIImageOrientation orientation);

// Only template images take the tint of the view that shows them.
enum class UIImageRenderingMode { automatic, alwaysOriginal, alwaysTemplate };

// The numbers are stored.
enum class UIImageSymbolWeight {
    unspecified,
    ultraLight,
    thin,
    light,
    regular,
    medium,
    semibold,
    bold,
    heavy,
    black,
};

enum class UIImageSymbolScale { small, medium, large };

struct UIImageSymbolConfiguration {
    double pointSize = 17;
    UIImageSymbolWeight weight = UIImageSymbolWeight::unspecified;
    UIImageSymbolScale scale = UIImageSymbolScale::medium;

    bool operator==(const UIImageSymbolConfiguration&) const = default;
};

class UIImage : public Object {
public:
    using Orientation = UIImageOrientation;
    using RenderingMode = UIImageRenderingMode;

    explicit UIImage(const Ref<CGImage>& image, double scale = 1, Orientation orientation = Orientation::up);
    // Stands for a larger one, with fewer pixels than points: whatever is measured by the picture stays right.
    UIImage(const Ref<CGImage>& image, CGSize size);

    // From the asset catalogue or from the system's symbols. Nothing for an unknown name.
    static Ref<UIImage> named(const QString& name);
    static Ref<UIImage> system(const QString& name, const UIImageSymbolConfiguration& configuration = {});
    // Nothing when the picture cannot be read. What kind of file it is, its content tells. Names like "a@2x.png" give
    // the scale.
    static Ref<UIImage> fromFile(const QString& path);
    static Ref<UIImage> fromData(const QByteArray& data, double scale = 1);

    // The stored pixels, not turned upright.
    const Ref<CGImage>& cgImage() const;
    // The pixels with which to show the image at this size in points: symbols and drawings are drawn anew for it.
    Ref<CGImage> cgImage(CGSize shown, double scale) const;
    // What a symbol or another picture without pixels is made of.
    const std::shared_ptr<const VectorImage>& vectorImage() const { return drawing; }
    double scale() const { return scale_; }
    Orientation orientation() const { return orientation_; }
    // Upright, in points.
    CGSize size() const;
    // Whether it stands for one with more pixels.
    bool isReduced() const { return toldSize.has_value(); }
    // This image in other pixels, as after a filter. They lie upright.
    Ref<UIImage> withPixels(const Ref<CGImage>& pixels) const;

    RenderingMode renderingMode() const { return renderingMode_; }
    // Whether a view that shows the image fills its shape with the tint. Symbols are templates unless told otherwise.
    bool isTemplate() const;
    Ref<UIImage> withRenderingMode(RenderingMode mode) const;
    // The shape of this image in one colour.
    Ref<UIImage> withTintColor(const UIColor& color, RenderingMode mode = RenderingMode::automatic) const;

    // Within the insets the image stretches, the borders keep their size.
    const UIEdgeInsets& capInsets() const { return capInsets_; }
    Ref<UIImage> resizableImage(const UIEdgeInsets& capInsets) const;
    // Margins that do not count when the image is laid out.
    const UIEdgeInsets& alignmentRectInsets() const { return alignmentRectInsets_; }
    Ref<UIImage> withAlignmentRectInsets(const UIEdgeInsets& insets) const;

    // Upright, stretched to the rectangle.
    void draw(CGContext& context, const CGRect& rect, CGBlendMode mode = CGBlendMode::normal, double alpha = 1) const;

private:
    static Ref<UIImage> fromDrawing(std::shared_ptr<const VectorImage> drawing);
    Ref<UIImage> copy() const;
    void drawStretched(CGContext& context, const CGRect& rect) const;

    Ref<CGImage> bitmap;
    std::shared_ptr<const VectorImage> drawing;
    bool isSymbol = false;
    double scale_;
    std::optional<CGSize> toldSize;
    Orientation orientation_;
    RenderingMode renderingMode_ = RenderingMode::automatic;
    UIEdgeInsets capInsets_;
    UIEdgeInsets alignmentRectInsets_;
};

// The same picture with its pixels turned upright; the image itself when they are already.
Ref<UIImage> upright(const Ref<UIImage>& image);
