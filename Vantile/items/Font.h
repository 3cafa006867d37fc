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

    Font() = default; // to be read into
    explicit Font(const Ref<FontModel>& font, const std::optional<Gradient>& tintColor = {},
                  NSTextAlignment alignment = NSTextAlignment::center, double lineSpacing = defaultSpacing,
                  double letterSpacing = defaultSpacing);

    QString fontID;
    // Nothing when the catalogue lacks it; the id stays.
    Published<Ref<FontModel>> font;
    Published<std::optional<Gradient>> tintColor;
    Published<NSTextAlignment> alignment = NSTextAlignment::center;
    // 260 is one more line height, and 300 between letters.
    Published<double> lineSpacing = defaultSpacing;
    Published<double> letterSpacing = defaultSpacing;

    EditorItemType itemType() const override { return EditorItemType::font; }
    QString identifier() const override { return fontID; }
    Ref<ItemModel> itemModel() const override;

    // Font, paragraph style, kern and baseline offset. Without outlines of its own a font has those of the system.
    TextAttributes textAttributes(double size) const;
    // 0 for fonts that are made of pictures.
    double lineHeight(double size) const;
    // Where its text grows: 1 to the right, -1 to the left, 0 to both sides.
    int growingSide() const {
        return alignment == NSTextAlignment::left ? 1 : alignment == NSTextAlignment::right ? -1 : 0;
    }
    double quarterLineHeight(double size) const { return lineHeight(size) / 4; }

    Ref<Font> copy() const;
    Ref<ItemIdentifiable> duplicate() override { return copy(); }
    Ref<ItemIdentifiable> snapshot() override;

protected:
    void didInit() override;
    void members(Coder& c) override;
    void findModel() override;

private:
    UIFont systemFont(double size) const;
};
