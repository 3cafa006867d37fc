#pragma once

#include "Vantile/rendering/TextImageCreator.h"

#include <QHash>

class ImageFontModel;

// Texts in letters that are pictures, cut out of the letter sheet of their font. The fonts of the text only tell where
// its lines break.
class StaticImageCreator : public TextImageCreator {
public:
    // The font must be an image font.
    StaticImageCreator(const Ref<Font>& font, const Ref<PathInfo>& pathInfo,
                       const TextBackgroundInfo& textBackgroundInfo);

    // Letters without a picture become capitals or spaces.
    NSAttributedString prepareText(const NSAttributedString& text) const override;
    double textWidth(const NSAttributedString& text) override;
    CGRect textBounds(const NSAttributedString& text) override;
    // Where the letters are.
    std::vector<CGRect> lineRects(const NSAttributedString& text) override;

    using TextImageCreator::makeImage;
    Ref<UIImage> makeImage(const NSAttributedString& text, bool padToMinimumSize) override;

    Ref<CGImage> letterImage(const QString& letter) override;
    void clearCache() override { cachedFont.clear(); }
    // With each letter in the middle of its cell.
    void rebuildFontFiles() override;
    // In the background, so that the first letter does not wait for its sheet.
    void readSheetSoon() const;

    // The letters of every sheet, ten cells a row.
    static const QString& mappingAlphabet();

protected:
    QByteArray file(const QString& text, const QString& fileExtension, bool padToMinimumSize) override;
    // Made if need be.
    QUrl authoringFolder() const;
    qint64 spaceWidth() const;

    const Ref<ImageFontModel> imageFont;

private:
    Ref<UIImage> composedLetter(const QString& letter, const Ref<CGImage>& cell) const;
    void loadSheet();

    // Of the sheet, which is read when the first letter is needed.
    bool isLoaded = false;
    Ref<CGImage> fontImage;
    Ref<UIImage> letterBackImage;
    QHash<QString, Ref<CGImage>> cachedFont;
};
