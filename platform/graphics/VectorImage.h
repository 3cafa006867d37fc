#pragma once

#include "platform/graphics/CGImage.h"
#include "platform/graphics/Geometry.h"

#include <functional>
#include <memory>
#include <mutex>

class QPainter;
class UIColor;
struct UIImageSymbolConfiguration;

// A drawing that is sharp at every size. It becomes pixels when they are asked for.
class VectorImage {
public:
    // `paint` fills the rectangle (0, 0, size).
    VectorImage(CGSize size, std::function<void(QPainter&)> paint);

    // In points.
    CGSize size() const { return size_; }
    // Onto pixels that are clear, since parts of a drawing may cut out others.
    void draw(QPainter& painter, const CGRect& rect) const;
    // The pixels for this size in points; those for its own size are made once.
    Ref<CGImage> rendered(CGSize size, double scale) const;
    const Ref<CGImage>& natural() const;
    std::shared_ptr<const VectorImage> tinted(const UIColor& color) const;

private:
    CGSize size_;
    std::function<void(QPainter&)> paint;
    mutable std::once_flag isMade;
    mutable Ref<CGImage> made;
};

// Nothing for an unknown name.
std::shared_ptr<const VectorImage> systemSymbol(const QString& name, const UIImageSymbolConfiguration& configuration);
std::shared_ptr<const VectorImage> svgImage(const QString& path);
