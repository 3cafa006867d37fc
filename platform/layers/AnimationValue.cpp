#include "platform/layers/AnimationValue.h"

#include "platform/layers/LayerValues.h"
#include "platform/layers/TransformParts.h"

#include <QHash>

#include <functional>

using namespace Qt::StringLiterals;

namespace {

double mix(double from, double to, double progress) {
    return progress == 1 ? to : from + (to - from) * progress;
}

CGPoint mix(CGPoint from, CGPoint to, double progress) {
    return {mix(from.x, to.x, progress), mix(from.y, to.y, progress)};
}

CGRect mix(const CGRect& from, const CGRect& to, double progress) {
    return {mix(from.origin, to.origin, progress),
            {mix(from.size.width, to.size.width, progress), mix(from.size.height, to.size.height, progress)}};
}

// Each colour counts as much as it covers; otherwise a fade from clear would pass through black.
UIColor mix(const UIColor& from, const UIColor& to, double progress) {
    if (from.isPattern() || to.isPattern()) return progress < 1 ? from : to;
    const double ofFrom = from.alpha() * (1 - progress), ofTo = to.alpha() * progress, alpha = ofFrom + ofTo;
    if (alpha <= 0) return UIColor::clear();
    const auto channel = [&](double a, double b) { return (a * ofFrom + b * ofTo) / alpha; };
    return {channel(from.red(), to.red()), channel(from.green(), to.green()), channel(from.blue(), to.blue()), alpha};
}

CGPath mix(const CGPath& from, const CGPath& to, double progress) {
    const auto &a = from.elements(), &b = to.elements();
    const auto sameKind = [](const CGPath::Element& x, const CGPath::Element& y) { return x.kind == y.kind; };
    if (!std::equal(a.begin(), a.end(), b.begin(), b.end(), sameKind)) return progress < 1 ? from : to;
    CGPath result;
    for (std::size_t i = 0; i < a.size(); ++i) {
        const auto point = [&](int n) { return mix(a[i].points[n], b[i].points[n], progress); };
        switch (a[i].kind) {
        case CGPath::Element::move:
            result.move(point(0));
            break;
        case CGPath::Element::line:
            result.addLine(point(0));
            break;
        case CGPath::Element::quadCurve:
            result.addQuadCurve(point(1), point(0));
            break;
        case CGPath::Element::curve:
            result.addCurve(point(2), point(0), point(1));
            break;
        case CGPath::Element::close:
            result.closeSubpath();
            break;
        }
    }
    return result;
}

template <class T>
std::vector<T> mix(const std::vector<T>& from, const std::vector<T>& to, double progress) {
    if (from.size() != to.size()) return progress < 1 ? from : to;
    std::vector<T> result;
    result.reserve(from.size());
    for (std::size_t i = 0; i < from.size(); ++i)
        result.push_back(mix(from[i], to[i], progress));
    return result;
}

CATransform3D mix(const CATransform3D& from, const CATransform3D& to, double progress) {
    return interpolated(from, to, progress);
}

// Adds or takes away what has a sum; transforms are chained.
template <class Operation>
AnimationValue combined(const AnimationValue& a, const AnimationValue& b, Operation operation, bool isInverse) {
    if (a.index() != b.index()) return b.isAbsent() ? a : b;
    return std::visit(
        [&]<class T>(const T& first) -> AnimationValue {
            const T& second = *std::get_if<T>(&b);
            if constexpr (std::is_same_v<T, double>) {
                return operation(first, second);
            } else if constexpr (std::is_same_v<T, CGPoint>) {
                return CGPoint{operation(first.x, second.x), operation(first.y, second.y)};
            } else if constexpr (std::is_same_v<T, CGRect>) {
                return CGRect(operation(first.origin.x, second.origin.x), operation(first.origin.y, second.origin.y),
                              operation(first.size.width, second.size.width),
                              operation(first.size.height, second.size.height));
            } else if constexpr (std::is_same_v<T, CATransform3D>) {
                return (isInverse ? second.inverted() : second).concatenating(first);
            } else {
                return second;
            }
        },
        static_cast<const AnimationValueBase&>(a));
}

} // namespace

AnimationValue interpolated(const AnimationValue& from, const AnimationValue& to, double progress) {
    if (from.index() != to.index()) return progress < 1 ? from : to;
    return std::visit(
        [&]<class T>(const T& start) -> AnimationValue {
            const T& end = *std::get_if<T>(&to);
            if constexpr (std::is_same_v<T, std::monostate> || std::is_same_v<T, Ref<CGImage>>) {
                return progress < 1 ? start : end;
            } else {
                return mix(start, end, progress);
            }
        },
        static_cast<const AnimationValueBase&>(from));
}

AnimationValue operator+(const AnimationValue& a, const AnimationValue& b) {
    return combined(a, b, std::plus<>(), false);
}

AnimationValue operator-(const AnimationValue& a, const AnimationValue& b) {
    return combined(a, b, std::minus<>(), true);
}

AnimatedProperty::AnimatedProperty(const QString& keyPath) {
    static const QHash<QString, Key> keys{
        {u"opacity"_s, Key::opacity},
        {u"position"_s, Key::position},
        {u"position.x"_s, Key::positionX},
        {u"position.y"_s, Key::positionY},
        {u"frame"_s, Key::frame},
        {u"bounds"_s, Key::bounds},
        {u"transform"_s, Key::transform},
        {u"transform.rotation"_s, Key::rotationZ},
        {u"transform.rotation.x"_s, Key::rotationX},
        {u"transform.rotation.y"_s, Key::rotationY},
        {u"transform.rotation.z"_s, Key::rotationZ},
        {u"transform.scale"_s, Key::scale},
        {u"transform.scale.x"_s, Key::scaleX},
        {u"transform.scale.y"_s, Key::scaleY},
        {u"transform.scale.xy"_s, Key::scale},
        {u"transform.translation.x"_s, Key::translationX},
        {u"transform.translation.y"_s, Key::translationY},
        {u"backgroundColor"_s, Key::backgroundColor},
        {u"contents"_s, Key::contents},
        {u"shadowOpacity"_s, Key::shadowOpacity},
        {u"shadowRadius"_s, Key::shadowRadius},
        {u"shadowPath"_s, Key::shadowPath},
        {u"path"_s, Key::path},
        {u"fillColor"_s, Key::fillColor},
        {u"strokeEnd"_s, Key::strokeEnd},
        {u"colors"_s, Key::colors},
        {u"locations"_s, Key::locations},
    };
    key = keys.value(keyPath, Key::none);
}

// Calls `visit` with the member of the layer that bears the property, if it has one.
template <class Values, class Visitor>
void AnimatedProperty::visitMember(Values& values, Visitor visit) const {
    const auto inShape = [&](auto member) {
        if (auto* shape = std::get_if<ShapeValues>(&values.kind)) visit(shape->*member);
    };
    const auto inGradient = [&](auto member) {
        if (auto* gradient = std::get_if<GradientValues>(&values.kind)) visit(gradient->*member);
    };
    switch (key) {
    case Key::opacity:
        return visit(values.opacity);
    case Key::position:
        return visit(values.position);
    case Key::positionX:
        return visit(values.position.x);
    case Key::positionY:
        return visit(values.position.y);
    case Key::bounds:
        return visit(values.bounds);
    case Key::transform:
        return visit(values.transform);
    case Key::translationX:
        return visit(values.transform.m41);
    case Key::translationY:
        return visit(values.transform.m42);
    case Key::backgroundColor:
        return visit(values.backgroundColor);
    case Key::contents:
        return visit(values.contents);
    case Key::shadowOpacity:
        return visit(values.shadowOpacity);
    case Key::shadowRadius:
        return visit(values.shadowRadius);
    case Key::shadowPath:
        return visit(values.shadowPath);
    case Key::path:
        return inShape(&ShapeValues::path);
    case Key::fillColor:
        return inShape(&ShapeValues::fillColor);
    case Key::strokeEnd:
        return inShape(&ShapeValues::strokeEnd);
    case Key::colors:
        return inGradient(&GradientValues::colors);
    case Key::locations:
        return inGradient(&GradientValues::locations);
    default:
        return;
    }
}

// The number within the parts of the transform that bears the property.
double* AnimatedProperty::part(TransformParts& parts) const {
    switch (key) {
    case Key::rotationX:
        return &parts.rotation[0];
    case Key::rotationY:
        return &parts.rotation[1];
    case Key::rotationZ:
        return &parts.rotation[2];
    case Key::scale:
    case Key::scaleX:
        return &parts.scale[0];
    case Key::scaleY:
        return &parts.scale[1];
    default:
        return nullptr;
    }
}

AnimationValue AnimatedProperty::read(const LayerValues& values) const {
    if (key == Key::frame) return values.frame();
    if (isPartOfTransform()) {
        TransformParts parts(values.transform);
        return *part(parts);
    }
    AnimationValue result;
    visitMember(values, [&]<class T>(const T& member) {
        if constexpr (std::is_same_v<T, std::optional<CGPath>>) {
            if (member) result = *member;
        } else {
            result = member;
        }
    });
    return result;
}

void AnimatedProperty::write(LayerValues& values, const AnimationValue& value) const {
    if (isPartOfTransform()) {
        const double* number = std::get_if<double>(&value);
        if (!number) return;
        TransformParts parts(values.transform);
        *part(parts) = *number;
        if (key == Key::scale) parts.scale[1] = *number;
        values.transform = parts.composed();
        return;
    }
    if (key == Key::frame) {
        if (const CGRect* frame = std::get_if<CGRect>(&value)) values.setFrame(*frame);
        return;
    }
    visitMember(values, [&]<class T>(T& member) {
        if constexpr (std::is_same_v<T, std::optional<CGPath>>) {
            if (const CGPath* path = std::get_if<CGPath>(&value)) member = *path;
        } else {
            if (const T* given = std::get_if<T>(&value)) member = *given;
        }
    });
}
