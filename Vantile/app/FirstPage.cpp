/*
 * Builds one still tree of layers and hangs the animations on it, so that no later call is needed
 * to keep it moving. At the back lie blurred spots that drift without end; above them two pages
 * swing open from an upright start, and then a lamp fades in where they overlap. The lamp is made
 * of two more pages from the same helper, so that its edges follow the visible pages while they
 * turn.
 */
#include "Vantile/app/FirstPage.h"

#include "PellamFoundation/HexColors.h"
#include "platform/layers/CAShapeLayer.h"

#include <numbers>

namespace {

constexpr CGRect screen{0, 0, 390, 844};
// 20 degrees in radians, about 0.349.
constexpr double lean = 20 * std::numbers::pi / 180;
// In seconds. The spring and the wait of the lamp both use it, so a change here keeps the two in
// step.
constexpr double opening = 0.8;

Ref<CAShapeLayer> shape(const CGPath& path, unsigned color) {
    auto layer = make<CAShapeLayer>();
    layer->setPath(path);
    layer->setFillColor(rgb(color));
    return layer;
}

// Wide spots of colour that melt into one another and never stand still.
Ref<CALayer> light() {
    struct Spot {
        CGRect frame;
        unsigned color;
    };
    constexpr Spot spots[] = {
        {{-150, -100, 380, 350}, 0x4E3410}, {{170, -120, 360, 290}, 0x2E2019}, {{240, 250, 300, 330}, 0x231D24},
        {{-140, 380, 300, 330}, 0x2B1C18},  {{170, 600, 360, 330}, 0x1A2028},  {{-60, 780, 300, 200}, 0x2A1D10},
    };
    auto light = make<CALayer>();
    light->setFrame(screen);
    // The blur belongs to the parent, not to each spot, so neighbouring colours are blurred
    // together.
    light->setFilters({CAFilter::gaussianBlur(60)});
    double phase = 0;
    for (const Spot& spot : spots) {
        auto layer = shape(CGPath::oval({{}, spot.frame.size}), spot.color);
        layer->setFrame(spot.frame);
        // The quarter turn between x and y makes a sine and a cosine, so a spot goes round an
        // ellipse that reaches 15 to each side and 10 up and down.
        for (const auto& [path, reach, quarter] :
             {std::tuple("position.x", 15.0, 0.0), std::tuple("position.y", 10.0, 0.25)}) {
            auto drift = make<CAKeyframeAnimation>(QString::fromLatin1(path));
            constexpr int steps = 24;
            // Step 24 is a whole turn after step 0 and gives the same value, so the endless repeat
            // shows no jump.
            for (int step = 0; step <= steps; ++step) {
                drift->values.emplace_back(reach *
                                           std::sin(2 * std::numbers::pi * (double(step) / steps + phase + quarter)));
            }
            // The values are offsets between -15 and 15, added to the place that the frame gave
            // the spot. Taken as positions they would pull all spots to the corner.
            drift->isAdditive = true;
            drift->duration = 40;
            // At its fastest a spot moves about 2.4 points a second, or 0.4 a frame, so few frames
            // are enough.
            drift->preferredFrameRate = 6;
            drift->repeatCount = std::numeric_limits<double>::infinity();
            layer->add(*drift, QString::fromLatin1(path));
        }
        // Each spot starts 0.17 of a turn after the one before, so they do not sway as one.
        phase += 0.17;
        light->addSublayer(layer);
    }
    return light;
}

// A page that leans to one side, with the shadow that it throws and, inside it, what lies on it.
Ref<CALayer> page(double side, unsigned color) {
    // The path ends at y = 0 with x from -25 to 25, so the origin is the middle of the lower edge,
    // and the page turns about its foot.
    auto page = shape(CGPath::roundedRect({-25, -114, 50, 114}, 16), color);
    page->setPosition({side * 6, 0});
    page->setTransform(CATransform3D::rotation(side * lean, 0, 0, 1));
    auto open = make<CASpringAnimation>(QStringLiteral("transform.rotation.z"));
    // With no end value given, the spring runs to the rotation already set on the layer.
    open->fromValue = 0;
    open->damping = 13.6;
    open->duration = opening;
    page->add(*open, QStringLiteral("open"));
    return page;
}

} // namespace

Ref<CALayer> firstPage() {
    auto root = make<CALayer>();
    root->setFrame(screen);
    root->setMasksToBounds(true);
    root->setCornerRadius(20);
    root->setBorderWidth(0.5);
    root->setBorderColor(UIColor::gray(1, 0.12));
    root->setBackgroundColor(rgb(0x13110F));
    root->addSublayer(light());

    auto sign = make<CALayer>();
    // 57 is half of a page's 114, so an upright page would stand centred: its foot at 422 + 57 =
    // 479, its top at 365.
    sign->setPosition({screen.midX(), screen.midY() + 57});
    const auto left = page(-1, 0x57514A);
    const auto right = page(1, 0x7A7369);
    // What both pages share: the right one once more, seen through the left one.
    const auto lamp = make<CALayer>();
    lamp->addSublayer(page(1, 0xFFDE54));
    // A mask works by its opacity and not by its colour, so the 0 is never seen.
    lamp->setMask(page(-1, 0));
    auto goOn = make<CAKeyframeAnimation>(QStringLiteral("opacity"));
    goOn->values = {0, 0, 1};
    // 0.8 / 1.3 is about 0.615: the lamp stays dark until the pages' time is up and brightens
    // during the last 0.5 seconds.
    goOn->keyTimes = {0, opening / (opening + 0.5), 1};
    goOn->duration = opening + 0.5;
    lamp->add(*goOn, QStringLiteral("light"));
    sign->addSublayer(left);
    sign->addSublayer(right);
    sign->addSublayer(lamp);
    root->addSublayer(sign);
    return root;
}
