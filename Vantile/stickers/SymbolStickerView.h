#pragma once

#include "Vantile/imports/StickerURL.h"
#include "Vantile/toolbars/base/ToolbarView.h"

using namespace Qt::StringLiterals;

class UIButton;
class UIImageView;

// A sticker that shows a symbol: which one, and how bold it is.
class SymbolStickerView final : public ToolbarView {
public:
    SymbolStickerView();

    // Hears of each new sticker. Its file is the caller's.
    std::function<void(const StickerURL&)> symbolChanged;

    // Tells nobody.
    void setSymbol(const QString& name, UIImageSymbolWeight weight);
    // Takes another button for the choice of weights, in place of the panel's own.
    void setWeightButton(const Ref<UIButton>& button);

    void layoutSubviews() override;

private:
    void refreshWeightMenu();
    void showSymbol();
    void showSymbolPicker();
    void regenerateSticker();

    const Ref<UIImageView> imageView;
    const Ref<UIButton> editButton;
    Ref<UIButton> weightButton;
    SymbolStickerID symbol{u"star"_s, UIImageSymbolWeight::regular};
};

// Draws the symbol into a file. Nothing when that fails.
std::optional<StickerURL> makeSymbolSticker(const SymbolStickerID& symbol);
