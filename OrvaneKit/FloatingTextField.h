#pragma once

#include "platform/ui/UILabel.h"
#include "platform/ui/UITextField.h"

// A field whose title is its placeholder, and floats above the text once there is some.
class FloatingTextField final : public UITextField {
public:
    explicit FloatingTextField(const CGRect& frame = {});

    // The title of a field that must be filled in ends with a red star. The text gets the usual font.
    void setTitle(const QString& text, bool isMandatory);
    bool isMandatory() const { return isMandatory_; }
    // With the star.
    const QString& titleLableText() const { return titleText; }
    // As it floats above the text.
    NSAttributedString mandatoryTitleText() const;
    const UIFont& titleFont() const { return title->font(); }
    void setTitleFont(const UIFont& font);
    void setTitleTextColour(const UIColor& color);
    // While a text is being written.
    void setTitleActiveTextColour(const UIColor& color);

    // Room around text, title and placeholder.
    const UIEdgeInsets& textInsets() const { return insets; }
    void setTextInsets(const UIEdgeInsets& next);
    double animationDuration = 0.35;
    // Between the title and the text.
    double hintYPadding = 2;

    void setText(const QString& text) override;

    CGRect textRect(const CGRect& bounds) const override;
    CGRect editingRect(const CGRect& bounds) const override;
    CGRect placeholderRect(const CGRect& bounds) const override;
    CGRect clearButtonRect(const CGRect& bounds) const override;
    void layoutSubviews() override;

private:
    double shift(const CGRect& bounds) const;
    void alignTitle();
    void moveTitle(bool isShown);
    void colorTitle();

    const Ref<UILabel> title;
    QString titleText;
    bool isMandatory_ = false;
    UIEdgeInsets insets{0, 20, 0, 20};
    UIColor titleTextColour, titleActiveTextColour;
};
