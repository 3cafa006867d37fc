#pragma once

#include "platform/graphics/NSAttributedString.h"
#include "platform/ui/UIView.h"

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

    NSAttributedString words;
    UIFont ownFont;
    UIColor color;
    NSTextAlignment alignment = NSTextAlignment::natural;
    int mostLines = 1;
    NSLineBreakMode breaking = NSLineBreakMode::byTruncatingTail;
    bool tightens = false;
    bool shrinks = false;
    double smallestScale = 0;
};
