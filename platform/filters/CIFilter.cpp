/*
 * Finds a filter's function in a table by its name and calls it with arguments read from the
 * stored parameters. Setting a value only stores it; nothing is looked up or checked until the
 * output image is asked for, and every such call reads the parameters anew. The table's entries
 * read through a small helper that puts a default in place of an absent value or one of another
 * type. A required picture has no default: its absence ends the entry by an exception, which
 * becomes a null result.
 */
#include "platform/filters/CIFilter.h"

#include "platform/filters/Blurs.h"
#include "platform/filters/ColorFilters.h"
#include "platform/filters/Compositing.h"
#include "platform/filters/DetailFilters.h"
#include "platform/filters/Generators.h"
#include "platform/filters/Mosaics.h"
#include "platform/filters/Placement.h"
#include "platform/filters/Transitions.h"

#include <QHash>

#include <algorithm>

using namespace filters;

namespace {

// What the entries of the table read of a filter.
class Inputs {
public:
    // Keeps a reference to the filter, so it must not outlive it; outputImage makes one just for
    // the length of a call.
    explicit Inputs(const CIFilter& filter)
        : filter(filter) {}

    // Thrown by the entries, since without the picture nothing else matters.
    struct Missing {};

    // An absent key, a value of another type and a null picture all count as missing. Arguments
    // are worked out before a call, so the throw ends an entry before its filter function runs,
    // and entries may use the result without checking it.
    Ref<CIImage> image(const char* key = "inputImage") const {
        if (Ref<CIImage> found = optionalImage(key)) return found;
        throw Missing();
    }
    Ref<CIImage> target() const { return image("inputTargetImage"); }
    // May be null. Unlike the target, a missing background does not end the entry but is handed on
    // to the compositing function.
    Ref<CIImage> background() const { return optionalImage("inputBackgroundImage"); }
    Ref<CIImage> optionalImage(const char* key) const { return value<Ref<CIImage>>(key, nullptr); }

    double number(const char* key, double otherwise) const { return value(key, otherwise); }
    double radius(double otherwise) const { return number("inputRadius", otherwise); }
    double intensity(double otherwise) const { return number("inputIntensity", otherwise); }
    double time() const { return number("inputTime", 0); }
    double angle() const { return number("inputAngle", 0); }
    double width(double otherwise) const { return number("inputWidth", otherwise); }
    double sharpness(double otherwise) const { return number("inputSharpness", otherwise); }
    CGPoint point(const char* key, CGPoint otherwise) const { return value(key, otherwise); }
    CGPoint center() const { return point("inputCenter", {150, 150}); }
    // The default is worked out even when the key has a value, so this throws without an input
    // image in either case.
    CGRect extent() const { return value("inputExtent", image()->extent()); }
    UIColor color(const char* key, const UIColor& otherwise) const { return value(key, otherwise); }
    CGAffineTransform transform() const { return value("inputTransform", CGAffineTransform()); }
    // x, y, z and w become the elements 0 to 3, which a colour matrix takes as the shares of red,
    // green, blue and alpha.
    ColorMatrix::Vector vector(const char* key, const CIVector& otherwise) const {
        const CIVector v = value(key, otherwise);
        return {float(v.x), float(v.y), float(v.z), float(v.w)};
    }

private:
    // T comes from the default and has to be exactly one of the types a Value can hold, because
    // nothing is converted on reading. A whole number still works for a double, since Value turns
    // an int into one when it is stored. The result is a copy and stays good when the filter
    // changes later.
    template <class T>
    T value(const char* key, const T& otherwise) const {
        const T* found = filter.value<T>(QLatin1String(key));
        return found ? *found : otherwise;
    }

    const CIFilter& filter;
};

using Make = std::function<Ref<CIImage>(const Inputs&)>;

// The mode is captured by value, since the function stays in the table long after this call has
// returned.
Make blend(CGBlendMode mode) {
    return [mode](const Inputs& in) { return blended(mode, in.image(), in.background()); };
}
Make effect(PhotoEffect effect) {
    return [effect](const Inputs& in) { return photoEffect(in.image(), effect); };
}

const QHash<QString, Make>& table() {
    using In = const Inputs&;
    using Mode = CGBlendMode;
    // Built on the first call, while other threads that arrive wait for it, and only read after
    // that. Entries must therefore keep no state between calls. Names may share a function:
    // CIMultiplyBlendMode and CIMultiplyCompositing both blend by multiply, and
    // CIMinimumCompositing is the same as CIDarkenBlendMode. CIMaximumCompositing does not go
    // through the blend mode that CILightenBlendMode uses.
    static const QHash<QString, Make> filters{
        // From one picture to another
        {"CIDissolveTransition", [](In in) { return dissolveTransition(in.image(), in.target(), in.time()); }},
        {"CISwipeTransition",
         [](In in) {
             // Both pictures are required here, while the extent falls back to that of the input
             // image. The time falls back to 0.
             return swipeTransition(in.image(), in.target(), in.extent(), in.angle(), in.width(300), in.time());
         }},
        {"CIBarsSwipeTransition",
         [](In in) {
             return barsSwipeTransition(in.image(), in.target(), in.angle(), in.width(30),
                                        in.number("inputBarOffset", 10), in.time());
         }},
        {"CIFlashTransition",
         [](In in) {
             return flashTransition(in.image(), in.target(), in.center(), in.extent(),
                                    in.color("inputColor", UIColor::white()), in.time());
         }},
        {"CIRippleTransition",
         [](In in) {
             return rippleTransition(in.image(), in.target(), in.center(), in.extent(), in.width(100),
                                     in.number("inputScale", 50), in.time());
         }},
        {"CIPageCurlTransition",
         [](In in) {
             // The backside is optional: without one, null is passed on and the entry still runs.
             return pageCurlTransition(in.image(), in.target(), in.optionalImage("inputBacksideImage"), in.extent(),
                                       in.angle(), in.radius(100), in.time());
         }},

        // Two pictures in one
        {"CIBlendWithMask",
         [](In in) { return blendWithMask(in.image(), in.background(), in.image("inputMaskImage")); }},
        {"CIAdditionCompositing", blend(Mode::plusLighter)},
        {"CIColorBlendMode", blend(Mode::color)},
        {"CIColorBurnBlendMode", blend(Mode::colorBurn)},
        {"CIColorDodgeBlendMode", blend(Mode::colorDodge)},
        {"CIDarkenBlendMode", blend(Mode::darken)},
        {"CIDifferenceBlendMode", blend(Mode::difference)},
        {"CIDivideBlendMode", blend(Mode::divide)},
        {"CIExclusionBlendMode", blend(Mode::exclusion)},
        {"CIHardLightBlendMode", blend(Mode::hardLight)},
        {"CIHueBlendMode", blend(Mode::hue)},
        {"CILightenBlendMode", blend(Mode::lighten)},
        {"CILinearBurnBlendMode", blend(Mode::linearBurn)},
        {"CILinearDodgeBlendMode", blend(Mode::linearDodge)},
        {"CILinearLightBlendMode", blend(Mode::linearLight)},
        {"CILuminosityBlendMode", blend(Mode::luminosity)},
        {"CIMinimumCompositing", blend(Mode::darken)},
        {"CIMaximumCompositing", [](In in) { return maximumCompositing(in.image(), in.background()); }},
        {"CIMultiplyBlendMode", blend(Mode::multiply)},
        {"CIMultiplyCompositing", blend(Mode::multiply)},
        {"CIOverlayBlendMode", blend(Mode::overlay)},
        {"CIPinLightBlendMode", blend(Mode::pinLight)},
        {"CISaturationBlendMode", blend(Mode::saturation)},
        {"CIScreenBlendMode", blend(Mode::screen)},
        {"CISoftLightBlendMode", blend(Mode::softLight)},
        {"CISourceAtopCompositing", blend(Mode::sourceAtop)},
        {"CISourceInCompositing", blend(Mode::sourceIn)},
        {"CISourceOutCompositing", blend(Mode::sourceOut)},
        {"CISourceOverCompositing", blend(Mode::normal)},
        {"CISubtractBlendMode", blend(Mode::subtract)},
        {"CIVividLightBlendMode", blend(Mode::vividLight)},

        // Made from nothing
        {"CIRadialGradient",
         [](In in) {
             // Reads no picture, so this entry cannot end for want of one and gives a gradient
             // even with no parameters at all.
             return radialGradient(in.center(), in.number("inputRadius0", 5), in.number("inputRadius1", 100),
                                   in.color("inputColor0", UIColor::white()),
                                   in.color("inputColor1", UIColor::black()));
         }},
        {"CISmoothLinearGradient",
         [](In in) {
             return smoothLinearGradient(in.point("inputPoint0", {0, 0}), in.point("inputPoint1", {200, 200}),
                                         in.color("inputColor0", UIColor::white()),
                                         in.color("inputColor1", UIColor::black()));
         }},
        {"CIRandomGenerator", [](In) { return randomGenerator(); }},

        // Surroundings
        {"CIGaussianBlur", [](In in) { return gaussianBlur(in.image(), in.radius(10)); }},
        {"CIBoxBlur", [](In in) { return boxBlur(in.image(), in.radius(10)); }},
        {"CIBokehBlur", [](In in) { return bokehBlur(in.image(), in.radius(20)); }},
        {"CIMotionBlur", [](In in) { return motionBlur(in.image(), in.radius(20)); }},
        {"CIMorphologyMaximum", [](In in) { return morphologyMaximum(in.image(), in.radius(0)); }},
        {"CISharpenLuminance", [](In in) { return sharpenLuminance(in.image(), in.sharpness(0.4)); }},
        {"CIUnsharpMask", [](In in) { return unsharpMask(in.image(), in.radius(2.5), in.intensity(0.5)); }},
        {"CINoiseReduction",
         [](In in) { return noiseReduction(in.image(), in.number("inputNoiseLevel", 0.02), in.sharpness(0.4)); }},
        {"CIBloom", [](In in) { return bloom(in.image(), in.radius(10), in.intensity(0.5)); }},
        {"CIGloom", [](In in) { return gloom(in.image(), in.radius(10), in.intensity(0.5)); }},
        {"CIEdges", [](In in) { return edges(in.image(), in.intensity(1)); }},

        // Colours
        {"CIColorMatrix",
         [](In in) {
             // By default each channel takes the whole of itself and nothing is added. Setting
             // only inputRVector thus leaves green, blue and alpha alone. The default alpha vector
             // and a bias of zero are also what withMatrix looks for to tell that alpha stays.
             return colorMatrix(in.image(),
                                {in.vector("inputRVector", {1, 0, 0, 0}), in.vector("inputGVector", {0, 1, 0, 0}),
                                 in.vector("inputBVector", {0, 0, 1, 0}), in.vector("inputAVector", {0, 0, 0, 1}),
                                 in.vector("inputBiasVector", {})});
         }},
        {"CIExposureAdjust", [](In in) { return exposureAdjust(in.image(), in.number("inputEV", 0)); }},
        {"CIToneCurve",
         [](In in) {
             // The default points lie on the diagonal, where the curve gives back what it gets.
             // Each may be set alone: moving only inputPoint2 to (0.5, 0.6) lifts the middle,
             // while the curve still passes through the other four.
             return toneCurve(in.image(), {in.point("inputPoint0", {0, 0}), in.point("inputPoint1", {0.25, 0.25}),
                                           in.point("inputPoint2", {0.5, 0.5}), in.point("inputPoint3", {0.75, 0.75}),
                                           in.point("inputPoint4", {1, 1})});
         }},
        {"CIHighlightShadowAdjust",
         [](In in) {
             // The neutral values differ: 1 for highlights and 0 for shadows. The function
             // subtracts 1 from the first, so these defaults change nothing.
             return highlightShadowAdjust(in.image(), in.number("inputHighlightAmount", 1),
                                          in.number("inputShadowAmount", 0));
         }},
        {"CIVibrance", [](In in) { return vibrance(in.image(), in.number("inputAmount", 0)); }},
        {"CIVignette", [](In in) { return vignette(in.image(), in.intensity(0), in.radius(1)); }},
        {"CIPhotoEffectMono", effect(PhotoEffect::mono)},
        {"CIPhotoEffectNoir", effect(PhotoEffect::noir)},
        {"CIPhotoEffectTransfer", effect(PhotoEffect::transfer)},
        {"CIPhotoEffectInstant", effect(PhotoEffect::instant)},
        {"CIPhotoEffectProcess", effect(PhotoEffect::process)},
        {"CISepiaTone", [](In in) { return sepiaTone(in.image(), in.intensity(1)); }},
        {"CIColorPosterize", [](In in) { return colorPosterize(in.image(), in.number("inputLevels", 6)); }},
        {"CIMinimumComponent", [](In in) { return minimumComponent(in.image()); }},
        {"CIMaskToAlpha", [](In in) { return maskToAlpha(in.image()); }},

        // Patterns
        {"CIPixellate", [](In in) { return pixellate(in.image(), in.center(), in.number("inputScale", 8)); }},
        {"CIHexagonalPixellate",
         [](In in) { return hexagonalPixellate(in.image(), in.center(), in.number("inputScale", 8)); }},
        {"CICrystallize", [](In in) { return crystallize(in.image(), in.center(), in.radius(20)); }},
        {"CIDither", [](In in) { return dither(in.image(), in.intensity(0.1)); }},
        {"CIDotScreen",
         [](In in) { return dotScreen(in.image(), in.center(), in.width(6), in.angle(), in.sharpness(0.7)); }},

        // Places
        {"CIAffineTransform", [](In in) { return in.image()->transformed(in.transform()); }},
        {"CIAffineClamp", [](In in) { return in.image()->transformed(in.transform())->clampedToExtent(); }},
        {"CILanczosScaleTransform",
         [](In in) {
             return lanczosScaleTransform(in.image(), in.number("inputScale", 1), in.number("inputAspectRatio", 1));
         }},
        {"CIPerspectiveCorrection",
         [](In in) {
             // A copy, since extent() returns a reference into an image that is held here only by
             // a temporary. Corners that are not set fall back to those of the extent, with the
             // smaller y at the top. With none set, the four points are the image's own rectangle.
             const CGRect all = in.image()->extent();
             return perspectiveCorrection(in.image(), in.point("inputTopLeft", {all.minX(), all.minY()}),
                                          in.point("inputTopRight", {all.maxX(), all.minY()}),
                                          in.point("inputBottomRight", {all.maxX(), all.maxY()}),
                                          in.point("inputBottomLeft", {all.minX(), all.maxY()}));
         }},
    };
    return filters;
}

} // namespace

// Parameters are taken over in their order, without a look for repeated keys. If a key comes
// twice, the first one counts, both for reading and for setValue.
CIFilter::CIFilter(const QString& name, std::initializer_list<Parameter> parameters)
    : name_(name)
    , parameters(parameters) {}

// Replaces the value in place or adds the key at the end, so it never makes a second entry for a
// key. The new value may be of another type than the old one. Adding may move the whole vector, so
// pointers got from value() do not outlast this call.
void CIFilter::setValue(const QString& key, Value value) {
    const auto known = std::find_if(parameters.begin(), parameters.end(), [&](auto& each) { return each.key == key; });
    if (known == parameters.end()) {
        parameters.push_back({key, std::move(value)});
    } else {
        known->value = std::move(value);
    }
}

// A walk from the front, comparing keys exactly. The pointer leads into the vector and holds until
// the parameters change.
const CIFilter::Value* CIFilter::find(const QString& key) const {
    const auto found = std::find_if(parameters.begin(), parameters.end(), [&](auto& each) { return each.key == key; });
    return found == parameters.end() ? nullptr : &found->value;
}

Ref<CIImage> CIFilter::outputImage() const {
    // The name is compared exactly, including its case. A name that is not in the table is no
    // error but gives null.
    const auto make = table().constFind(name_);
    if (make == table().constEnd()) return nullptr;
    try {
        // The temporary Inputs lasts until the entry returns. Entries pass on copies of the
        // values, so the image made does not depend on it.
        return (*make)(Inputs(*this));
    } catch (const Inputs::Missing&) {
        // Only a missing picture is turned into null here; other exceptions go on to the caller.
        return nullptr;
    }
}
