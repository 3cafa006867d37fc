#pragma once

#include "PathText/PathImageTextLayoutManager.h"
#include "Vantile/items/TextBackgroundInfo.h"

#include <QUrl>

class CGImage;
class Font;
class FontModel;
class PathInfo;
class UIImage;

// Measures texts in one font and turns them into pictures. The measures below may change between two texts. For one
// thread at a time.
class ImageCreator : public Object {
public:
    ~ImageCreator() override;

    const Ref<Font> font;
    const Ref<FontModel> model;

    // The shape along which the text runs, and the plate behind it.
    Ref<PathInfo> pathInfo;
    TextBackgroundInfo textBackgroundInfo;
    // The measure of the whole page of text: lines break at 6.25 of it.
    double mappingLetterSize = 200;
    // In points; of letters that are pictures, the side of their squares.
    double letterSize = 200;
    // Lines go on for as long as a picture can hold them.
    bool isAutomatic = true;
    // Around the text, in place of a quarter of a line.
    std::optional<double> customTextInset;

    virtual double lineHeight() const = 0;
    double textInset() const { return customTextInset.value_or(lineHeight() / 4); }

    // As it can be drawn: without line breaks along a shape, without letters that the font lacks.
    virtual NSAttributedString prepareText(const NSAttributedString& text) const = 0;
    // On a single line.
    virtual double textWidth(const NSAttributedString& text) = 0;
    // Around what is drawn, without the inset.
    virtual CGRect textBounds(const NSAttributedString& text) = 0;
    // Around the lines as the fonts of the text set them, whatever is drawn.
    virtual CGRect usedTextRect(const NSAttributedString& text) = 0;
    // Of some letters, in that rectangle. Along a shape they may be anywhere in it.
    CGRect partRect(const NSAttributedString& text, NSRange part);
    virtual std::vector<CGRect> lineRects(const NSAttributedString& text) = 0;
    // The plate behind these lines, in the same place.
    CGPath textPlate(const std::vector<CGRect>& lines) const;

    // One pixel a point; fewer for texts so long that no picture could hold them. Nothing when there is nothing to
    // draw. Small pictures can be given a clear margin.
    virtual Ref<UIImage> makeImage(const QString& text, bool padToMinimumSize) = 0;
    virtual Ref<UIImage> makeImage(const NSAttributedString& text, bool padToMinimumSize) = 0;

    // Into the documents folder. Nothing when there is nothing to draw or the file cannot be written.
    std::optional<QUrl> saveImage(const QString& text, const QString& name, const QString& fileExtension,
                                  bool padToMinimumSize);

    // For fonts whose letters are pictures.

    virtual Ref<CGImage> letterImage(const QString& letter);
    // In the measures of the font; 0 for other fonts.
    int letterWidth(const QString& letter) const;
    // Where the picture of each letter goes, and how wide the letter itself is.
    std::vector<PathBoxLocation> layoutPathText(const NSAttributedString& text);
    // As laid out last.
    const PathImageTextLayoutManager& layoutManager() const { return letterLayout; }
    // Letters are made anew, in the colour that the font has by then.
    virtual void clearCache() {}
    // For those who make fonts: measures the letters anew, and writes the files of the font into a folder of its name
    // among the documents. Throws when they cannot be written.
    virtual void rebuildFontFiles() {}

protected:
    ImageCreator(const Ref<Font>& font, const Ref<PathInfo>& pathInfo, const TextBackgroundInfo& textBackgroundInfo);

    // Empty when nothing comes out. A PNG, unless the kind of font knows better.
    virtual QByteArray file(const QString& text, const QString& fileExtension, bool padToMinimumSize);
    // The side of a letter's picture, in which the font gives its other measures, too.
    virtual int cellSize() const { return 200; }
    // Of a picture of that size, in pixels a point.
    static double density(CGSize size);
    // The lines of a text that is prepared.
    const Ref<NSLayoutManager>& linesOf(const NSAttributedString& text);

    PathImageTextLayoutManager letterLayout;

private:
    const Ref<NSLayoutManager> textLayoutManager;
};

// A clear cell.
const Ref<CGImage>& emptyLetter();
