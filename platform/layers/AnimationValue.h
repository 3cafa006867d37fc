#pragma once

#include "platform/graphics/CGImage.h"
#include "platform/graphics/CGPath.h"
#include "platform/graphics/Geometry.h"
#include "platform/graphics/UIColor.h"

#include <QString>

#include <variant>
#include <vector>

struct LayerValues;
struct TransformParts;

using AnimationValueBase = std::variant<std::monostate, double, CGPoint, CGRect, CATransform3D, UIColor, Ref<CGImage>,
                                        CGPath, std::vector<UIColor>, std::vector<double>>;

// What an animation can set: a value of any property that moves. Nothing stands for "as it is".
struct AnimationValue : AnimationValueBase {
    using AnimationValueBase::variant;
    AnimationValue() = default;
    AnimationValue(int number)
        : AnimationValueBase(double(number)) {}

    bool isAbsent() const { return index() == 0; }
};

// Values of different structure do not mix: the later one takes over at the end.
AnimationValue interpolated(const AnimationValue& from, const AnimationValue& to, double progress);
AnimationValue operator+(const AnimationValue& a, const AnimationValue& b);
AnimationValue operator-(const AnimationValue& a, const AnimationValue& b);

// One thing about a layer that an animation changes, named as in "transform.rotation.z".
class AnimatedProperty {
public:
    // An unknown name changes nothing.
    explicit AnimatedProperty(const QString& keyPath);

    AnimationValue read(const LayerValues& values) const;
    // A value of the wrong kind changes nothing.
    void write(LayerValues& values, const AnimationValue& value) const;

    // Pictures are shown one after the other.
    bool isContents() const { return key == Key::contents; }

private:
    enum class Key {
        none,
        opacity,
        position,
        positionX,
        positionY,
        frame,
        bounds,
        transform,
        rotationX,
        rotationY,
        rotationZ,
        scale,
        scaleX,
        scaleY,
        translationX,
        translationY,
        backgroundColor,
        contents,
        shadowOpacity,
        shadowRadius,
        shadowPath,
        path,
        fillColor,
        strokeEnd,
        colors,
        locations
    };

    bool isPartOfTransform() const { return key >= Key::rotationX && key <= Key::scaleY; }
    double* part(TransformParts& parts) const;
    template <class Values, class Visitor>
    void visitMember(Values& values, Visitor visit) const;

    Key key = Key::none;
};
