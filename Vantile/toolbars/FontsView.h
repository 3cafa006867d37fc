#pragma once

#include "Vantile/catalogue/ItemsView.h"

class Font;
class FontModel;

// All fonts, each with the person's own text.
class FontsView final : public ItemsView {
public:
    FontsView();

    std::function<void(const Ref<FontModel>&)> fontChanged;
    // Without one, fonts show their names.
    std::optional<QString> customText;

    // Chooses the font of a text, and shows the fonts of its kind. One that is chosen already changes nothing.
    void syncSelectedFont(const Font& font);
    // Only marks it.
    void markFont(const Ref<FontModel>& font);
    void showText(const QString& text);

    void configureHeader() override;
    std::optional<IndexPath> currentItemIndexPath() const override;

protected:
    Ref<UICollectionViewCell> cellForItem(UICollectionView&, IndexPath item) override;
    CGSize sizeForItem(UICollectionView&, const UICollectionViewFlowLayout&, IndexPath) override;
    void didSelectItem(UICollectionView&, IndexPath item) override;

private:
    Ref<FontModel> selectedFont;
};
