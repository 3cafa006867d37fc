#pragma once

#include "Vantile/catalogue/model/FontModel.h"

#include <map>

// A font whose letters are parts of one picture, the letter sheet.
class ImageFontModel : public FontModel {
public:
    using FontModel::FontModel;

    qint64 kerning = 0;
    bool reverse = false;
    bool useLetterBack = false;
    std::optional<std::map<QString, qint64>> widths; // by letter
    std::optional<std::map<QString, qint64>> indent;

    void fields(Coder& c) override;

    bool isImageFont() const override { return true; }
    Ref<ZqImage> previewImage() const override;
    std::optional<QUrl> lettersImageURL() const;
    std::vector<ItemFile> fullFileList() const override;

private:
    QString lettersImageName() const;
};

// A font with an animated picture for each letter.
class AnimatedImageFontModel final : public ImageFontModel {
public:
    using ImageFontModel::ImageFontModel;

    std::optional<qint64> frameCount;
    std::optional<qint64> timeShift;
    std::optional<double> animationDelay;

    void fields(Coder& c) override;

    ItemType itemType() const override { return ItemType::animatedImage; }
    std::vector<ItemFile> fullFileList() const override;

    // "a" → "a_low.webp": file systems may not tell "a" from "A", and have no "/".
    static QString letterFileName(const QString& letter);
};
