#pragma once

#include "platform/graphics/NSAttributedString.h"
#include "platform/ui/UIButtonConfiguration.h"
#include "platform/ui/UIControl.h"

#include <map>

class UIActivityIndicatorView;
class UIImage;
class UIImageView;
class UILabel;
class UIMenu;
class UIVisualEffectView;

// An image, a title or both. What it shows may differ by state; what a state lacks is taken from the normal one.
class UIButton : public UIControl {
public:
    using Configuration = UIButtonConfiguration;

    explicit UIButton(const CGRect& frame = {});
    // In one of the looks that the screens share.
    explicit UIButton(const Configuration& configuration, const QString& title = {});

    QString title() const;
    void setTitle(const QString& title, unsigned state = UIControlState::normal);
    void setAttributedTitle(const NSAttributedString& title, unsigned state = UIControlState::normal);
    void setTitleColor(const UIColor& color, unsigned state = UIControlState::normal);
    void setImage(const Ref<UIImage>& image, unsigned state = UIControlState::normal);
    // Fills the button behind both. Cap insets keep its corners as they are.
    void setBackgroundImage(const Ref<UIImage>& image, unsigned state = UIControlState::normal);
    // How far it falls says the label.
    void setTitleShadowColor(const UIColor& color, unsigned state = UIControlState::normal);

    // For their fonts, lines and modes; what they show comes from the button.
    const Ref<UILabel>& titleLabel() const { return label; }
    const Ref<UIImageView>& imageView() const { return picture; }

    // Room around both together, and shifts of each.
    const UIEdgeInsets& contentEdgeInsets() const { return contentInsets; }
    void setContentEdgeInsets(const UIEdgeInsets& insets);
    void setTitleEdgeInsets(const UIEdgeInsets& insets);
    void setImageEdgeInsets(const UIEdgeInsets& insets);

    const std::optional<Configuration>& configuration() const { return look; }
    void setConfiguration(const std::optional<Configuration>& configuration);
    // A spinner takes the place of the title, and nobody can press.
    bool showsActivityIndicator() const { return spinner != nullptr; }
    void setShowsActivityIndicator(bool shows);
    // Off for buttons that show in their own way that they are pressed.
    bool adjustsImageWhenHighlighted = true;
    // Without it the pictures of a disabled button keep their strength.
    void setAdjustsImageWhenDisabled(bool adjusts);
    // As if the title were pressed in.
    void setReversesTitleShadowWhenHighlighted(bool reverses);
    // Light around the finger.
    bool showsTouchWhenHighlighted = false;

    // Opens at a tap, in place of the action.
    const Ref<UIMenu>& menu() const { return list; }
    void setMenu(const Ref<UIMenu>& menu) { list = menu; }
    virtual void menuWillEnd() {}

    // What a tap does, done by program. It is the primary action, too.
    void performPrimaryAction() { sendActions(UIControlEvents::touchUpInside); }

    void sendActions(unsigned events, const UIEvent* event = nullptr) override;
    CGSize intrinsicContentSize() const override;
    CGSize sizeThatFits(CGSize) const override { return intrinsicContentSize(); }
    void layoutSubviews() override;
    bool arranges(const UIView& subview) const override;
    QString accessibilityLabel() const override;

protected:
    void stateDidChange() override;
    bool beginTracking(const UITouch& touch) override;

private:
    template <class T>
    using ByState = std::map<unsigned, T>;

    template <class T>
    void set(ByState<T>& values, unsigned state, const T& value);
    void setInsets(UIEdgeInsets& insets, const UIEdgeInsets& next);
    template <class T>
    const T* current(const ByState<T>& values) const;
    UIColor foregroundColor() const;
    void update();
    void showBackground();
    void showTouch();

    ByState<NSAttributedString> titles;
    ByState<UIColor> titleColors, shadowColors;
    ByState<Ref<UIImage>> images, backgrounds;
    Ref<UIImageView> background;
    const Ref<UIImageView> picture;
    const Ref<UILabel> label;
    UIEdgeInsets contentInsets, titleInsets, imageInsets;
    std::optional<Configuration> look;
    Ref<UIVisualEffectView> glass;
    Ref<UIActivityIndicatorView> spinner;
    Ref<UIMenu> list;
    bool adjustsWhenDisabled = true;
    bool reversesShadow = false, isShadowReversed = false;
    CGPoint touched;
    Ref<CALayer> glow;
};
