#pragma once

#include "platform/foundation/Value.h"
#include "platform/graphics/Geometry.h"
#include "platform/graphics/UIColor.h"

#include <memory>
#include <vector>

class Coder;
class UIImage;

// A marker is flat and lets through what lies beneath, a pencil leaves grain. The numbers are stored.
enum class PKInkType { pen, marker, pencil };

struct PKInk {
    PKInkType type = PKInkType::pen;
    UIColor color = UIColor::black();

    bool operator==(const PKInk&) const = default;
};

struct PKStrokePoint {
    CGPoint location;
    double width = 0;
    double opacity = 1;

    bool operator==(const PKStrokePoint&) const = default;
};

struct PKStroke {
    PKInk ink;
    std::vector<PKStrokePoint> points;

    bool operator==(const PKStroke&) const = default;
};

// What a hand drew: a value, whose copies share their strokes.
class PKDrawing {
public:
    PKDrawing() = default;
    explicit PKDrawing(std::vector<PKStroke> strokes);

    // In the order in which they were drawn.
    const std::vector<PKStroke>& strokes() const;

    // With the whole width of the ink. All zero for an empty drawing.
    CGRect bounds() const;
    // The part of the drawing within the rectangle. Nothing when that has no area.
    Ref<UIImage> image(const CGRect& rect, double scale) const;

    // The same strokes elsewhere, larger or turned.
    PKDrawing transformed(const CGAffineTransform& transform) const;

    bool operator==(const PKDrawing& other) const;

private:
    friend void code(Coder& c, PKDrawing& drawing);

    std::shared_ptr<const std::vector<PKStroke>> shared;
    // A stored drawing that another program made. It has no strokes here, and is written back as it was.
    Value foreign;
};

void code(Coder& c, PKDrawing& drawing);
