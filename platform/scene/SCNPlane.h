#pragma once

#include "platform/foundation/Object.h"
#include "platform/graphics/UIColor.h"
#include "platform/scene/SCNAnimated.h"

#include <QString>

#include <functional>
#include <map>
#include <vector>

class CAGradientLayer;
class CALayer;
class CGImage;

// A rectangle that stands upright around the middle of its node: a picture, or a colour. It is seen from both sides,
// and needs no light.
class SCNPlane final : public Object {
public:
    SCNPlane(double width, double height, const Ref<CGImage>& picture);
    SCNPlane(double width, double height, const UIColor& color);
    ~SCNPlane() override;

    double width() const { return ownWidth.get(); }
    void setWidth(double width);
    double height() const { return ownHeight.get(); }
    void setHeight(double height);
    void setColor(const UIColor& color);
    double transparency() const { return alpha; }
    void setTransparency(double transparency);
    // How it mixes with what lies behind it: a name as for layers.
    void setCompositingFilter(const QString& name);

    // Numbers on which `light` depends.
    double value(const QString& name) const;
    void setValue(const QString& name, double value);
    // By how much each colour of the surface gains, at `v` from its top (0) to its foot (1).
    std::function<double(double v, const SCNPlane& plane)> light;

    // For whoever shows it: what it looks like, from back to front, and how it lies in the room of its node.

    const std::vector<Ref<CALayer>>& layers() const { return shown; }
    CATransform3D transformFromLayer(double time) const;
    bool isMoving(double time) const { return ownWidth.isMoving(time) || ownHeight.isMoving(time); }
    std::function<void()> didChange;

private:
    void tell() const;
    void updateLight();

    SCNAnimated<double> ownWidth, ownHeight;
    double alpha = 1;
    std::map<QString, double> values;
    const Ref<CALayer> surface;
    Ref<CAGradientLayer> brightness;
    std::vector<Ref<CALayer>> shown;
};
