#pragma once

#include "PathText/PathTextLayoutManager.h"
#include "Vantile/rendering/ImageCreator.h"
#include "platform/graphics/UIFont.h"

class TextFontModel;

// Texts in fonts with outlines. What lacks its font, is set in Roboto.
class TextImageCreator : public ImageCreator {
public:
    TextImageCreator(const Ref<Font>& font, const Ref<PathInfo>& pathInfo,
                     const TextBackgroundInfo& textBackgroundInfo);

    double lineHeight() const override;
    NSAttributedString prepareText(const NSAttributedString& text) const override;
    double textWidth(const NSAttributedString& text) override;
    CGRect textBounds(const NSAttributedString& text) override { return usedTextRect(text); }
    CGRect usedTextRect(const NSAttributedString& text) override;
    // From the top left of the used rectangle.
    std::vector<CGRect> lineRects(const NSAttributedString& text) override;

    PathTextLayoutManager pathTextLayout(const NSAttributedString& text);

    Ref<UIImage> makeImage(const QString& text, bool padToMinimumSize) override;
    Ref<UIImage> makeImage(const NSAttributedString& text, bool padToMinimumSize) override;

protected:
    // Its own, or that of the system for letters that are pictures.
    const Ref<TextFontModel> textFont;

private:
    const Ref<NSLayoutManager> oneLineTextLayoutManager;
};
