#pragma once

#include "Vantile/catalogue/model/ItemModel.h"

// What all fonts share, whether their letters are outlines or pictures.
class FontModel : public ItemModel {
public:
    using ItemModel::ItemModel;

    QString letters;
    bool animated = false;
    std::optional<qint64> letterBackColor;
    double lineSpacing = 0;
    bool testPNG = false; // the letters of a still image font are in a PNG file

    void fields(Coder& c) override;

    // A picture that is drawn behind each letter.
    std::optional<QUrl> letterBackURL() const;
    virtual bool isImageFont() const { return false; }
    QString promoImageName() const override;
};
