#pragma once

#include "platform/graphics/UIViewContentMode.h"
#include "platform/ui/UIView.h"

class Timer;
class UIImage;

// Shows a picture. Templates take the tint.
class UIImageView : public UIView {
public:
    using ContentMode = UIViewContentMode;

    explicit UIImageView(const Ref<UIImage>& image = nullptr);
    ~UIImageView() override;

    const Ref<UIImage>& image() const { return normal; }
    void setImage(const Ref<UIImage>& image);
    // Shown in its place while the view is highlighted.
    void setHighlightedImage(const Ref<UIImage>& image);
    bool isHighlighted() const { return highlighted; }
    void setHighlighted(bool isHighlighted);

    // Pictures one after the other in place of the image, from `startAnimating` on.
    void setAnimationImages(const std::vector<Ref<UIImage>>& images);
    void setHighlightedAnimationImages(const std::vector<Ref<UIImage>>& images);
    // Of one round, in seconds; 0 = a thirtieth for each picture.
    void setAnimationDuration(double duration);
    // 0 = for ever.
    void setAnimationRepeatCount(int count) { rounds = count; }
    virtual void startAnimating();
    virtual void stopAnimating();
    virtual bool isAnimating() const { return beat != nullptr; }

    ContentMode contentMode() const { return mode; }
    void setContentMode(ContentMode mode) override;

    CGSize intrinsicContentSize() const override;
    CGSize sizeThatFits(CGSize size) const override;
    void tintColorDidChange() override { setNeedsDisplay(); }
    void display() override;
    void draw(CGContext& context, const CGRect& rect) override;

protected:
    // Called when something else is to be shown.
    virtual void imageChanged() { setNeedsDisplay(); }
    // What is on the view now. Templates still take the tint.
    virtual Ref<UIImage> shownImage() const;
    // The pictures that would follow each other now.
    const std::vector<Ref<UIImage>>& frames() const;

private:
    // In its colours.
    Ref<UIImage> picture() const;
    void showNextFrame();

    Ref<UIImage> normal, whenHighlighted;
    ContentMode mode = ContentMode::scaleToFill;
    bool highlighted = false;
    std::vector<Ref<UIImage>> normalFrames, highlightedFrames;
    double duration = 0;
    int rounds = 0;
    // How many have been shown.
    std::size_t framesShown = 0;
    Ref<Timer> beat;
};
