#pragma once

#include "Vantile/items/ItemIdentifiable.h"
#include "gradients/Gradient.h"
#include "platform/graphics/TextAttributes.h"

#include <limits>

class FontModel;

// The font of a text, with its colour and spacing.
class Font final : public ItemIdentifiable {
public:
    // Stands for the spacing that the catalogue's font has.
    static constexpr double defaultSpacing = std::numeric_limits<double>::infinity();

    Font();
    explicit Font(const Ref<FontModel>& font, const std::optional<Gradient>& tintColor = {},
                  NSTextAlignment alignment = NSTextAlignment::center, double lineSpacing = defaultSpacing,
                  double letterSpacing = defaultSpacing);

    QString fontID;
    // Nothing when the catalogue lacks it; the id is kept all the same.
    Published<Ref<FontModel>> font;
    Published<std::optional<Gradient>> tintColor;
    Published<NSTextAlignment> alignment = NSTextAlignment::center;
    // In units of the element's own.
    Published<double> lineSpacing = defaultSpacing;
    Published<double> letterSpacing = defaultSpacing;

    EditorItemType itemType() const override { return EditorItemType::font; }
    QString identifier() const override { return fontID; }
    Ref<ItemModel> itemModel() const override;

    // Fonts of pictures are measured as the system font and have no line height.
    TextAttributes textAttributes(double size) const;
    double lineHeight(double size) const;
    double quarterLineHeight(double size) const { return lineHeight(size) / 4; }

    Ref<Font> copy() const;
    Ref<ItemIdentifiable> duplicate() override { return copy(); }
    Ref<ItemIdentifiable> snapshot() override;

protected:
    void didInit() override;
    void members(Coder& c) override;
    void didRead() override;
    void findModel() override;
};
