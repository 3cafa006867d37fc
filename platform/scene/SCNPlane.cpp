#include "platform/scene/SCNPlane.h"

#include "platform/layers/CAGradientLayer.h"
#include "platform/layers/CALayer.h"

using namespace Qt::StringLiterals;

namespace {

// A plain colour has no points of its own.
constexpr double pointsOfColor = 100;

} // namespace

SCNPlane::SCNPlane(double width, double height, const Ref<CGImage>& picture)
    : ownWidth(width)
    , ownHeight(height)
    , surface(make<CALayer>())
    , shown{surface} {
    surface->setContents(picture);
    surface->setBounds({0, 0, double(picture->width()), double(picture->height())});
}

SCNPlane::SCNPlane(double width, double height, const UIColor& color)
    : ownWidth(width)
    , ownHeight(height)
    , surface(make<CALayer>())
    , shown{surface} {
    surface->setBackgroundColor(color);
    surface->setBounds({0, 0, pointsOfColor, pointsOfColor});
}

SCNPlane::~SCNPlane() {
    for (const auto& layer : shown)
        layer->removeFromSuperlayer();
}

void SCNPlane::setWidth(double width) {
    if (ownWidth.set(width)) tell();
}

void SCNPlane::setHeight(double height) {
    if (ownHeight.set(height)) tell();
}

void SCNPlane::setColor(const UIColor& color) {
    surface->setBackgroundColor(color);
}

void SCNPlane::setTransparency(double transparency) {
    if (alpha == transparency) return;
    alpha = transparency;
    tell();
}

void SCNPlane::setCompositingFilter(const QString& name) {
    surface->setCompositingFilter(name);
}

double SCNPlane::value(const QString& name) const {
    const auto found = values.find(name);
    return found == values.end() ? 0 : found->second;
}

void SCNPlane::setValue(const QString& name, double value) {
    if (this->value(name) == value) return;
    values[name] = value;
    updateLight();
    tell();
}

// The light lies over the picture, cut out by it.
void SCNPlane::updateLight() {
    if (!light) return;
    constexpr int steps = 48;
    std::vector<UIColor> colors;
    bool isLit = false;
    for (int i = 0; i <= steps; ++i) {
        const double gain = light(double(i) / steps, *this);
        isLit |= gain > 0;
        colors.push_back(UIColor::gray(1, gain));
    }
    if (!brightness) {
        if (!isLit) return;
        brightness = make<CAGradientLayer>();
        brightness->setBounds(surface->bounds());
        brightness->setCompositingFilter(u"additionCompositing"_s);
        const auto mask = make<CALayer>();
        mask->setContents(surface->contents());
        mask->setFrame(surface->bounds());
        brightness->setMask(mask);
        shown.push_back(brightness);
    }
    brightness->setColors(colors);
    brightness->setHidden(!isLit);
}

CATransform3D SCNPlane::transformFromLayer(double time) const {
    const CGSize size = surface->bounds().size;
    // Layers count downwards.
    return CATransform3D::scale(ownWidth.at(time) / size.width, -ownHeight.at(time) / size.height, 1);
}

void SCNPlane::tell() const {
    if (didChange) didChange();
}
