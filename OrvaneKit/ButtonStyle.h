/*
 * Describes the look and behaviour of a button as a chain of calls, each of which passes one
 * change to `with` and returns a `Style` to go on from. Simple changes name a setter of the
 * button, its label or its image view, and larger ones name a function of this namespace. Several
 * calls write the same property, so their order in a chain matters. Many changes capture their
 * arguments by reference, so `with` has to run them before it returns.
 */
#pragma once

#include "OrvaneKit/BigAreaButton.h"
#include "OrvaneKit/ControlStyle.h"
#include "OrvaneKit/ImagePreview.h"
#include "OrvaneKit/LabelStyle.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UIImageView.h"

namespace styling {

// Declared ahead of the template, which takes their addresses, while the bodies stay out of the
// header.
void setImageTitleSpacing(UIButton& button, double spacing, double padding);
void setImageAnimated(UIButton& button, const Ref<UIImage>& image);
void followFinger(UIButton& button);
void followFingerClosely(UIButton& button, bool vibrates);
void refreshImageAnimated(UIButton& button);
void shimmer(UIButton& button, double duration);
void bringAboveAll(UIButton& button, bool isTopmost);

// `Style` is the type of the whole chain, not of this class, so that calls of a more special style
// can still follow one from here.
template <class Style>
class ButtonStyle : public ControlStyle<Style> {
public:
    // The text of a key in the person's language.
    Style title(const QString& key, unsigned state = UIControlState::normal) const {
        // Only this way looks the text up.
        return plainTitle(localized(key), state);
    }
    Style plainTitle(const QString& text, unsigned state = UIControlState::normal) const {
        // The text is set as it stands, so names, numbers and text that is already translated
        // belong here.
        return this->with(&UIButton::setTitle, text, state);
    }
    Style attributedTitle(const NSAttributedString& text, unsigned state = UIControlState::normal) const {
        return this->with(&UIButton::setAttributedTitle, text, state);
    }
    Style titleColor(const UIColor& color, unsigned state = UIControlState::normal) const {
        return this->with(&UIButton::setTitleColor, color, state);
    }
    Style titleShadowColor(const UIColor& color, unsigned state = UIControlState::normal) const {
        return this->with(&UIButton::setTitleShadowColor, color, state);
    }
    Style reversesTitleShadowWhenHighlighted(bool reverses) const {
        return this->with(&UIButton::setReversesTitleShadowWhenHighlighted, reverses);
    }
    Style font(const UIFont& font) const { return onLabel(&UILabel::setFont, font); }
    Style systemFont(double size, UIFont::Weight weight, bool isRounded = false) const {
        // The namespace has to be named: `systemFont` alone would find this method and not the
        // function that makes a font.
        return font(styling::systemFont(size, weight, isRounded));
    }
    Style textAlignment(NSTextAlignment alignment) const { return onLabel(&UILabel::setTextAlignment, alignment); }
    Style numberOfLines(int count) const { return onLabel(&UILabel::setNumberOfLines, count); }
    Style lineBreakMode(NSLineBreakMode mode) const { return onLabel(&UILabel::setLineBreakMode, mode); }
    // A title that has no room goes on in the next line, in the middle of a word.
    Style charWrapping() const { return lineBreakMode(NSLineBreakMode::byCharWrapping); }
    // One line, whose letters get smaller before they are cut.
    Style fitTitle() const {
        // The three belong together. A later call of `numberOfLines` or `lineBreakMode` in the
        // chain replaces its part of this.
        return onLabel(&UILabel::setAdjustsFontSizeToFitWidth, true)
            .numberOfLines(1)
            .lineBreakMode(NSLineBreakMode::byClipping);
    }

    // For the normal state only. Other states need `stateImage`.
    Style image(const Ref<UIImage>& image) const { return stateImage(image); }
    Style stateImage(const Ref<UIImage>& image, unsigned state = UIControlState::normal) const {
        return this->with(&UIButton::setImage, image, state);
    }
    Style imageNamed(const QString& name, unsigned state = UIControlState::normal,
                     const UIEdgeInsets& insets = {}) const {
        // Sets insets and content mode as well, so it replaces what `imageEdgeInsets` or
        // `imageContentMode` set earlier in the chain, even when no insets are given.
        return stateImage(UIImage::named(name), state)
            .imageEdgeInsets(insets)
            .imageContentMode(UIViewContentMode::scaleAspectFit);
    }
    Style systemImage(const QString& name, double pointSize, UIImageSymbolWeight weight,
                      UIImageSymbolScale scale) const {
        // Goes through `image`, so the symbol too is for the normal state.
        return image(UIImage::system(name, {pointSize, weight, scale}));
    }
    // The new image melts into the place of the old one.
    Style imageAnimated(const Ref<UIImage>& image) const { return this->with(&styling::setImageAnimated, image); }
    // Like `imageAnimated`, with the image that the button has now.
    Style refreshImageAnimated() const { return this->with(&styling::refreshImageAnimated); }
    // Fills the button behind image and title.
    Style backgroundImage(const Ref<UIImage>& image, unsigned state = UIControlState::normal) const {
        return this->with(&UIButton::setBackgroundImage, image, state);
    }
    Style imageContentMode(UIViewContentMode mode) const { return onImageView(&UIImageView::setContentMode, mode); }
    Style imageClipsToBounds(bool clips) const { return onImageView(&UIView::setClipsToBounds, clips); }

    Style contentEdgeInsets(const UIEdgeInsets& insets) const {
        return this->with(&UIButton::setContentEdgeInsets, insets);
    }
    Style titleEdgeInsets(const UIEdgeInsets& insets) const {
        return this->with(&UIButton::setTitleEdgeInsets, insets);
    }
    Style imageEdgeInsets(const UIEdgeInsets& insets) const {
        return this->with(&UIButton::setImageEdgeInsets, insets);
    }
    // Between both, and from there to the ends.
    Style imageTitleSpacing(double spacing, double padding = 0) const {
        // Writes the insets of content, title and image all at once. Between this and the three
        // methods above, the last call wins: a later `contentEdgeInsets` takes away the room that
        // the spacing made.
        return this->with(&styling::setImageTitleSpacing, spacing, padding);
    }

    Style action(std::function<void()> action, unsigned events = UIControlEvents::touchUpInside) const {
        // The closure is moved on to the button, so the change can run only once for each call.
        return this->with([&](UIButton& button) { button.on(events, std::move(action)); });
    }

    // A tap shows the image alone on the screen.
    Style previewImageOnTap() const {
        // The leading colons reach the global function, which this method of the same name hides.
        return this->with([](UIButton& button) { ::previewImageOnTap(button); });
    }

    // Gives way under the finger. The second way is stronger, and may be felt.
    Style pressAnimation() const { return this->with(&styling::followFinger); }
    // The touch is watched as for `pressAnimation`, but the button shrinks to 0.911 of its size.
    Style pressScale(bool vibrates) const { return this->with(&styling::followFingerClosely, vibrates); }
    // A band of light, until it is stopped.
    Style shimmer(double duration = 1.5) const { return this->with(&styling::shimmer, duration); }
    // Here too the colons pass by the method of the same name.
    Style stopShimmer() const { return this->with(&::stopShimmer); }
    // Above its siblings, whatever their order.
    Style topmost(bool isTopmost) const { return this->with(&styling::bringAboveAll, isTopmost); }
    Style adjustsImageWhenHighlighted(bool adjusts) const {
        // This is a plain field of the button with no setter to name, hence the closure.
        return this->with([adjusts](UIButton& button) { button.adjustsImageWhenHighlighted = adjusts; });
    }
    Style adjustsImageWhenDisabled(bool adjusts) const {
        return this->with(&UIButton::setAdjustsImageWhenDisabled, adjusts);
    }
    // Light around the finger.
    Style showsTouchWhenHighlighted(bool shows) const {
        return this->with([shows](UIButton& button) { button.showsTouchWhenHighlighted = shows; });
    }
    // Pins as a list: layout({{Anchor::width, 44}, {Anchor::left, 16}}).
    Style layout(std::initializer_list<std::pair<Anchor, double>> pins) const {
        // The pins are set in the order of the list. The list is only borrowed, which is enough
        // while the change runs within this call.
        return this->with([&](UIButton& button) {
            for (const auto& [anchor, constant] : pins)
                button.pin(anchor, constant);
        });
    }

private:
    // `change` is a member function pointer that `std::invoke` calls on the label. Its type is
    // deduced, so an overloaded setter cannot be passed without a cast.
    template <class Change, class Value>
    Style onLabel(Change change, const Value& value) const {
        return this->with([&](UIButton& button) { std::invoke(change, *button.titleLabel(), value); });
    }
    // The same for the image view. A setter of the base class `UIView` works too, as
    // `imageClipsToBounds` shows.
    template <class Change, class Value>
    Style onImageView(Change change, const Value& value) const {
        return this->with([&](UIButton& button) { std::invoke(change, *button.imageView(), value); });
    }
};

// Adds what only a `BigAreaButton` has. The change below asks for that type, so the style cannot
// serve a plain `UIButton`.
template <class Style>
class BigAreaButtonStyle : public ButtonStyle<Style> {
public:
    // Counted from the edges of the button, with negative values outwards: -20 reaches 20 beyond
    // an edge, and 0 ends the touch area at the edge. The values replace the default of -14 and do
    // not add to it.
    Style hitInsets(const UIEdgeInsets& insets) const {
        return this->with([&](BigAreaButton& button) { button.hitInsets = insets; });
    }
};

} // namespace styling
