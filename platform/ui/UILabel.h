#pragma once

#include "platform/graphics/NSAttributedString.h"
#include "platform/ui/UIView.h"

class TextLayout;

// Where letters stand that had to get smaller: on the line on which they would have stood, in the middle, or at the
// top.
enum class UIBaselineAdjustment { baseline, middle, top };

// A few words, or many lines of them.
class UILabel : public UIView {
public:
    explicit UILabel(const CGRect& frame = {});

    QString text() const { return words.string(); }
    // Letters without attributes of their own look as the label says.
    virtual void setText(const QString& text) { setAttributedText(NSAttributedString(text)); }
    const NSAttributedString& attributedText() const { return words; }
    void setAttributedText(const NSAttributedString& text);

    const UIFont& font() const { return ownFont; }
    void setFont(const UIFont& font);
    const UIColor& textColor() const { return color; }
    void setTextColor(const UIColor& color);
    // While the label is highlighted.
    void setHighlightedTextColor(const std::optional<UIColor>& color);
    bool isHighlighted() const { return highlighted; }
    void setHighlighted(bool isHighlighted);
    // Without a colour there is none. The offset is down and to the right.
    void setShadowColor(const std::optional<UIColor>& color);
    CGSize shadowOffset() const { return shadow.offset; }
    void setShadowOffset(CGSize offset);
    NSTextAlignment textAlignment() const { return alignment; }
    void setTextAlignment(NSTextAlignment alignment);

    // 0 stands for as many as it takes.
    int numberOfLines() const { return mostLines; }
    void setNumberOfLines(int lines);
    NSLineBreakMode lineBreakMode() const { return breaking; }
    void setLineBreakMode(NSLineBreakMode mode);
    // Before the text is cut off, letters may move a little closer together, and then get smaller, down to a part of
    // their size.
    void setAllowsDefaultTighteningForTruncation(bool allows);
    void setAdjustsFontSizeToFitWidth(bool adjusts);
    void setMinimumScaleFactor(double scale);
    void setBaselineAdjustment(UIBaselineAdjustment adjustment);
    // Where the lines of a text break as long as nobody has given the label a width. 0 stands for nowhere.
    void setPreferredMaxLayoutWidth(double width);

    CGSize intrinsicContentSize() const override;
    double intrinsicHeight(double width) const override;
    CGSize sizeThatFits(CGSize size) const override;
    void display() override;
    QString accessibilityLabel() const override;

private:
    template <class T>
    void set(T& member, const T& value);
    // With the looks of the label where the text has none of its own.
    NSAttributedString styled() const;
    CGSize sizeWithin(double width) const;
    double top(const TextLayout& layout, bool isShrunk) const;

    NSAttributedString words;
    UIFont ownFont;
    UIColor color;
    NSTextAlignment alignment = NSTextAlignment::natural;
    int mostLines = 1;
    NSLineBreakMode breaking = NSLineBreakMode::byTruncatingTail;
    bool tightens = false;
    bool shrinks = false;
    double smallestScale = 0;
    UIBaselineAdjustment adjustment = UIBaselineAdjustment::middle;
    double preferredWidth = 0;
    std::optional<UIColor> highlightedColor;
    bool highlighted = false;
    NSShadow shadow = {.offset = {0, -1}};
    bool castsShadow = false;
};
