/*
 * Makes pictures of styled texts and finds the part of a picture that shows. The effect makers
 * change nothing themselves: they return functions that keep their arguments and write into
 * settings later. textElement applies them to fresh settings before it renders, so elements can
 * share one effect.
 */
#include "tools/resources/components/TextElement.h"

#include "PellamFoundation/HexColors.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "platform/graphics/UIImage.h"

#include <QImage>

#include <numbers>

Effects plate(std::uint32_t color, double radius, double inset) {
    return [=](ItemAdditionalInfo& settings) {
        settings.textBackgroundInfo = TextBackgroundInfo{Gradient(rgb(color)), inset, radius};
    };
}

Effects outline(std::uint32_t color, double size) {
    return [=](ItemAdditionalInfo& settings) {
        settings.outlineColor = Gradient(rgb(color));
        settings.outlineSize = size;
        settings.outlineEnabled = true;
    };
}

Effects shadow(std::uint32_t color, CGSize offset, double radius, double opacity) {
    return [=](ItemAdditionalInfo& settings) {
        settings.shadowColor = Gradient(rgb(color));
        settings.shadowOffset = offset;
        settings.shadowRadius = radius;
        settings.shadowOpacity = opacity;
        settings.shadowEnabled = true;
    };
}

// Keeps copies of both. Where they set the same field, the other one wins, as it runs last.
Effects both(const Effects& one, const Effects& other) {
    return [=](ItemAdditionalInfo& settings) {
        one(settings);
        other(settings);
    };
}

Ref<EditorPreviewModel> textElement(const QString& words, const Ref<Font>& font, const Effects& effects, double turn) {
    const auto settings = make<ItemAdditionalInfo>();
    settings->currentText = words;
    // Calling an empty function would throw, so text without effects may pass nullptr.
    if (effects) effects(*settings);
    const CATransform3D turned = CATransform3D().rotatedBy(turn * std::numbers::pi / 180, 0, 0, 1);
    const auto element = make<EditorPreviewModel>(font, settings, turned, CGRect(0, 0, 1, 1));
    // Comes last, since words and effects must be in the settings by then.
    element->regenerateImage(nullptr, false);
    return element;
}

QRect inkOf(const QImage& picture) {
    constexpr int visible = 24;
    QRect ink;
    for (int y = 0; y < picture.height(); ++y) {
        for (int x = 0; x < picture.width(); ++x) {
            // Alpha of 24 or less, such as the faint end of a shadow, does not count. A picture
            // without ink gives an empty rectangle.
            if (qAlpha(picture.pixel(x, y)) > visible) ink |= QRect(x, y, 1, 1);
        }
    }
    return ink;
}
