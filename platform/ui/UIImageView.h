#pragma once

#include "platform/graphics/UIViewContentMode.h"
#include "platform/ui/UIView.h"

class UIImage;

// Shows a picture. Templates take the tint.
class UIImageView : public UIView {
public:
    using ContentMode = UIViewContentMode;

    explicit UIImageView(const Ref<UIImage>& image = nullptr);

    const Ref<UIImage>& image() const { return normal; }
    void setImage(const Ref<UIImage>& image);
    // Shown in its place while the view is highlighted.
    void setHighlightedImage(const Ref<UIImage>& image);
    bool isHighlighted() const { return highlighted; }
    void setHighlighted(bool isHighlighted);

    ContentMode contentMode() const { return mode; }
    void setContentMode(ContentMode mode);

    CGSize intrinsicContentSize() const override;
    CGSize sizeThatFits(CGSize size) const override;
    void tintColorDidChange() override { setNeedsDisplay(); }
    void display() override;
    void draw(CGContext& context, const CGRect& rect) override;

protected:
    // Called when another image is to be shown.
    virtual void imageChanged() { setNeedsDisplay(); }
    // What is on the view now. Templates still take the tint.
    virtual Ref<UIImage> shownImage() const;

private:
    // In its colours.
    Ref<UIImage> picture() const;

    Ref<UIImage> normal, whenHighlighted;
    ContentMode mode = ContentMode::scaleToFill;
    bool highlighted = false;
};
