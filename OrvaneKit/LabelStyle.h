/*
 * Lets a label be styled in a chain of calls. A step hands a `UILabel` setter, or a free function
 * that takes the label first, to `with` together with its value, and returns a `Style` for the
 * next step. Strikethrough and spacing rework what the label holds at that moment, so the text
 * must be set before them, and the alignment before line spacing.
 */
#pragma once

#include "OrvaneKit/ViewStyle.h"
#include "platform/foundation/Localized.h"
#include "platform/ui/UILabel.h"

using namespace Qt::StringLiterals;

namespace styling {

UIFont systemFont(double size, UIFont::Weight weight, bool isRounded);
void strikeThrough(UILabel& label, NSUnderlineStyle style, const UIColor& color);
void setLetterSpacing(UILabel& label, double spacing);
void setLineSpacing(UILabel& label, double spacing);

// `Style` is what the steps return, so a chain keeps the methods of the final class. As the base
// depends on it, inherited members need `this->` to be found.
template <class Style>
class LabelStyle : public ViewStyle<Style> {
public:
    // The text of a key in the person's language.
    Style text(const QString& key, bool isUppercase = false) const {
        // The key is looked up as it is and only the result is put in capitals; a key in capitals
        // would be another key.
        return plainText(isUppercase ? localized(key).toUpper() : localized(key));
    }
    Style plainText(const QString& text) const { return this->with(&UILabel::setText, text); }
    Style attributedText(const NSAttributedString& text) const { return this->with(&UILabel::setAttributedText, text); }

    Style font(const UIFont& font) const { return this->with(&UILabel::setFont, font); }
    Style systemFont(double size, UIFont::Weight weight, bool isRounded = false) const {
        // Qualified, because the bare name would find this method and not the free function.
        return font(styling::systemFont(size, weight, isRounded));
    }
    Style textColor(const UIColor& color) const { return this->with(&UILabel::setTextColor, color); }
    Style highlightedTextColor(const UIColor& color) const {
        return this->with(&UILabel::setHighlightedTextColor, color);
    }
    Style shadowColor(const UIColor& color) const { return this->with(&UILabel::setShadowColor, color); }
    Style shadowOffset(CGSize offset) const { return this->with(&UILabel::setShadowOffset, offset); }
    Style textColorNamed(const QString& name) const { return textColor(UIColor::named(name)); }
    Style textAlignment(NSTextAlignment alignment) const { return this->with(&UILabel::setTextAlignment, alignment); }

    // 0 stands for as many as it takes.
    Style numberOfLines(int count) const { return this->with(&UILabel::setNumberOfLines, count); }
    Style lineBreakMode(NSLineBreakMode mode) const { return this->with(&UILabel::setLineBreakMode, mode); }
    Style adjustsFontSizeToFitWidth(bool adjusts) const {
        return this->with(&UILabel::setAdjustsFontSizeToFitWidth, adjusts);
    }
    // A share of the font size: 0.5 lets a font of 20 shrink to 10. It matters only when the size
    // may adjust.
    Style minimumScaleFactor(double scale) const { return this->with(&UILabel::setMinimumScaleFactor, scale); }
    // Where letters stand that had to get smaller.
    Style baselineAdjustment(UIBaselineAdjustment adjustment) const {
        return this->with(&UILabel::setBaselineAdjustment, adjustment);
    }
    Style preferredMaxLayoutWidth(double width) const {
        return this->with(&UILabel::setPreferredMaxLayoutWidth, width);
    }
    Style allowsDefaultTighteningForTruncation(bool allows) const {
        return this->with(&UILabel::setAllowsDefaultTighteningForTruncation, allows);
    }

    // The following change the text that the label has by now.
    Style strikethrough(NSUnderlineStyle style = NSUnderlineStyle::single,
                        const UIColor& color = UIColor::named(u"systemRed"_s)) const {
        // Builds the text anew from its plain characters, so letter and line spacing go after it
        // in a chain.
        return this->with(&styling::strikeThrough, style, color);
    }
    Style letterSpacing(double spacing) const { return this->with(&styling::setLetterSpacing, spacing); }
    Style lineSpacing(double spacing) const { return this->with(&styling::setLineSpacing, spacing); }
};

} // namespace styling
