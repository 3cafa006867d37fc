#pragma once

#include "PathText/GlyphRun.h"
#include "platform/graphics/NSAttributedString.h"
#include "platform/graphics/NSLayoutManager.h"

#include <map>

// Places letters that are pictures in square cells: along a path, or else in the lines into which a layout manager
// breaks the same text. Widths, lifts and spacings are those of the font, whose cell is `mappingLetterSize` wide; on
// the page it is `letterSize` wide.
class PathImageTextLayoutManager {
public:
    using Measures = std::map<QString, qint64>;

    double mappingLetterSize = 200;
    double letterSize = 200;
    double letterSpacing = 0;
    double lineSpacing = 0;
    NSTextAlignment alignment = NSTextAlignment::center;
    // By letter. What is missing is as wide as a cell, and not lifted.
    std::optional<Measures> widths;
    std::optional<Measures> indent;
    // Must hold the same text, unless there is a path.
    Ref<NSLayoutManager> textLayoutManager;

    const NSAttributedString& text() const { return text_; }
    void setText(const NSAttributedString& text);
    const std::optional<CGPath>& path() const { return path_; }
    void setPath(const std::optional<CGPath>& path);

    // After a change of measures, set both.
    bool needsGlyphGeneration = false;
    bool needsLayout = false;
    void layoutIfNeeded();

    // As laid out last, around the cells. Zero without letters.
    CGRect textBounds() const;
    // One for each letter, in the order of the text; line breaks have no width.
    std::vector<PathBoxLocation> boxLocations();
    // Around the cells of each line.
    std::vector<CGRect> lineRects();

private:
    struct Line;

    void generateGlyphs();
    void addAlongPath();
    void addInLines();
    Line measured(const QStringList& letters) const;
    double widthOf(const QString& letter) const;
    double liftOf(const QString& letter) const;

    NSAttributedString text_;
    std::optional<CGPath> path_;
    QStringList letters;
    std::vector<GlyphBoxes> boxes;
    std::vector<PathTangent> places;
};

// The lines of a text, each with the line break before it: "one\ntwo" is "one" and "\ntwo".
QStringList lineStrings(const NSLayoutManager& manager);
// Of the lines that have letters.
std::vector<CGRect> usedLineRects(const NSLayoutManager& manager);
