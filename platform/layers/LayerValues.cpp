#include "platform/layers/LayerValues.h"

#include <QHash>

using namespace Qt::StringLiterals;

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
        {u"additionCompositing"_s, Mode::plusLighter},
        {u"colorBlendMode"_s, Mode::color},
        {u"colorBurnBlendMode"_s, Mode::colorBurn},
        {u"colorDodgeBlendMode"_s, Mode::colorDodge},
        {u"darkenBlendMode"_s, Mode::darken},
        {u"differenceBlendMode"_s, Mode::difference},
        {u"divideBlendMode"_s, Mode::divide},
        {u"exclusionBlendMode"_s, Mode::exclusion},
        {u"hardLightBlendMode"_s, Mode::hardLight},
        {u"hueBlendMode"_s, Mode::hue},
        {u"lightenBlendMode"_s, Mode::lighten},
        {u"linearBurnBlendMode"_s, Mode::linearBurn},
        {u"linearDodgeBlendMode"_s, Mode::linearDodge},
        {u"linearLightBlendMode"_s, Mode::linearLight},
        {u"luminosityBlendMode"_s, Mode::luminosity},
        {u"maximumCompositing"_s, Mode::lighten},
        {u"minimumCompositing"_s, Mode::darken},
        {u"multiplyBlendMode"_s, Mode::multiply},
        {u"multiplyCompositing"_s, Mode::multiply},
        {u"overlayBlendMode"_s, Mode::overlay},
        {u"pinLightBlendMode"_s, Mode::pinLight},
        {u"saturationBlendMode"_s, Mode::saturation},
        {u"screenBlendMode"_s, Mode::screen},
        {u"softLightBlendMode"_s, Mode::softLight},
        {u"subtractBlendMode"_s, Mode::subtract},
        {u"vividLightBlendMode"_s, Mode::vividLight},
        // These two would also clear all that lies around the layer; they keep to its own shape.
        {u"sourceInCompositing"_s, Mode::sourceAtop},
        {u"sourceOutCompositing"_s, Mode::xor_},
        {u"sourceAtopCompositing"_s, Mode::sourceAtop},
    };
    return modes.value(filterName, Mode::normal);
}
