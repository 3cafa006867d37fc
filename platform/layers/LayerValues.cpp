#include "platform/layers/LayerValues.h"

#include <QHash>

CGRect LayerValues::frame() const {
    const double left = bounds.width() * anchorPoint.x, top = bounds.height() * anchorPoint.y;
    const CGRect flat(position.x - left, position.y - top, bounds.width(), bounds.height());
    if (transform.isIdentity()) return flat;
    const CGAffineTransform around =
        CGAffineTransform::translation(-position.x, -position.y).concatenating(transform.affine());
    return applying(flat, around).offsetBy(position.x, position.y);
}

void LayerValues::setFrame(const CGRect& frame) {
    bounds.size = frame.standardized().size;
    position = {frame.minX() + frame.width() * anchorPoint.x, frame.minY() + frame.height() * anchorPoint.y};
}

CGBlendMode blendModeNamed(const QString& filterName) {
    using Mode = CGBlendMode;
    if (filterName.isEmpty()) return Mode::normal;
    static const QHash<QString, Mode> modes{
        {QStringLiteral("additionCompositing"), Mode::plusLighter},
        {QStringLiteral("colorBlendMode"), Mode::color},
        {QStringLiteral("colorBurnBlendMode"), Mode::colorBurn},
        {QStringLiteral("colorDodgeBlendMode"), Mode::colorDodge},
        {QStringLiteral("darkenBlendMode"), Mode::darken},
        {QStringLiteral("differenceBlendMode"), Mode::difference},
        {QStringLiteral("divideBlendMode"), Mode::divide},
        {QStringLiteral("exclusionBlendMode"), Mode::exclusion},
        {QStringLiteral("hardLightBlendMode"), Mode::hardLight},
        {QStringLiteral("hueBlendMode"), Mode::hue},
        {QStringLiteral("lightenBlendMode"), Mode::lighten},
        {QStringLiteral("linearBurnBlendMode"), Mode::linearBurn},
        {QStringLiteral("linearDodgeBlendMode"), Mode::linearDodge},
        {QStringLiteral("linearLightBlendMode"), Mode::linearLight},
        {QStringLiteral("luminosityBlendMode"), Mode::luminosity},
        {QStringLiteral("maximumCompositing"), Mode::lighten},
        {QStringLiteral("minimumCompositing"), Mode::darken},
        {QStringLiteral("multiplyBlendMode"), Mode::multiply},
        {QStringLiteral("multiplyCompositing"), Mode::multiply},
        {QStringLiteral("overlayBlendMode"), Mode::overlay},
        {QStringLiteral("pinLightBlendMode"), Mode::pinLight},
        {QStringLiteral("saturationBlendMode"), Mode::saturation},
        {QStringLiteral("screenBlendMode"), Mode::screen},
        {QStringLiteral("softLightBlendMode"), Mode::softLight},
        {QStringLiteral("subtractBlendMode"), Mode::subtract},
        {QStringLiteral("vividLightBlendMode"), Mode::vividLight},
        // These two would also clear all that lies around the layer; they keep to its own shape.
        {QStringLiteral("sourceInCompositing"), Mode::sourceAtop},
        {QStringLiteral("sourceOutCompositing"), Mode::xor_},
        {QStringLiteral("sourceAtopCompositing"), Mode::sourceAtop},
    };
    return modes.value(filterName, Mode::normal);
}
