#pragma once

#include "Vantile/rendering/StaticImageCreator.h"

class AnimatedImageFontModel;
class ZqImage;

// Texts whose letters are pictures that move, each from a file of its own.
class AnimatedImageCreator final : public StaticImageCreator {
public:
    // The font must be an animated image font.
    AnimatedImageCreator(const Ref<Font>& font, const Ref<PathInfo>& pathInfo,
                         const TextBackgroundInfo& textBackgroundInfo);

    // From the middle of its movement.
    Ref<CGImage> letterImage(const QString& letter) override;
    // In the colour of the text. Nothing for spaces and unreadable files.
    Ref<ZqImage> animatedLetterImage(const QString& letter) const;
    void clearCache() override;
    // With clean edges, and all letters as long as the longest one.
    void rebuildFontFiles() override;

    using StaticImageCreator::makeImage;
    // Moves, too. No plate and no margins.
    Ref<UIImage> makeImage(const NSAttributedString& text, bool padToMinimumSize) override;
    // For pages: a picture with plate and margins that looks like the middle of the movement, and draws its frames when
    // they are asked for.
    Ref<UIImage> makeMovingImage(const NSAttributedString& text);

protected:
    int cellSize() const override { return 256; }
    // "gif" and "webp".
    QByteArray file(const QString& text, const QString& fileExtension, bool padToMinimumSize) override;

private:
    struct Scene;
    class MovingImage;
    Scene scene(const NSAttributedString& text, double inset, double longestSide);

    const Ref<AnimatedImageFontModel> animatedImageFont;
    QHash<QString, Ref<CGImage>> middleFrames;
    mutable QHash<QString, Ref<ZqImage>> films;
};
