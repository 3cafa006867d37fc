#pragma once

#include "Vantile/catalogue/model/FontModel.h"

#include <map>

// A font with outlines. Its file is made known to the system as soon as it is there.
class TextFontModel final : public FontModel {
public:
    using FontModel::FontModel;

    QString fontFileName;
    std::optional<QString> fontName; // the PostScript name, once the font is registered
    bool isCustom = false;           // imported by the person
    double lineHeightMultiple = 1;

    void fields(Coder& c) override;

    ItemType itemType() const override { return ItemType::text; }
    bool defaultBlendModeAvailable() const override { return false; }
    void refreshDownloadState() override;

    std::optional<QUrl> fontFileURL() const;
    // Both the description and the font file: text fonts come whole.
    std::vector<ItemFile> initialFileList() const override;
    std::vector<ItemFile> fullFileList() const override;

    void registerFont();
    // By PostScript name, so that typed text finds its way back to the catalogue.
    static const std::map<QString, Ref<TextFontModel>>& registeredFonts();
};
