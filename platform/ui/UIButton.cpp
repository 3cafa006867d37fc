/*
 * Shows an image and a title chosen by the control's state, and lays them out. The setters of
 * content store a value per state and end in update(), which looks up what the present state calls
 * for, hands it to the subviews and asks for layout. stateDidChange() runs the same update() and
 * then adds pressing, dimming and glow. intrinsicContentSize() and layoutSubviews() reckon with
 * the same insets and padding, so a change to one must be matched in the other. From back to front
 * lie the glass, the background image, the picture and the title.
 */
#include "platform/ui/UIButton.h"

#include "platform/graphics/UIImage.h"
#include "platform/layers/CAGradientLayer.h"
#include "platform/ui/ControlLook.h"
#include "platform/ui/MenuView.h"
#include "platform/ui/UIActivityIndicatorView.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UIScreen.h"
#include "platform/ui/UIVisualEffectView.h"

#include <algorithm>

namespace {

constexpr double spinnerSize = 20;
constexpr double glowSize = 120, glowStrength = 0.55;

// A negative measure counts as zero, so that a view without a size of its own takes nothing off
// the sums in layout.
CGSize sizeOf(const UIView& view) {
    const CGSize size = view.intrinsicContentSize();
    return {std::max(size.width, 0.0), std::max(size.height, 0.0)};
}

UIEdgeInsets operator+(const UIEdgeInsets& a, const UIEdgeInsets& b) {
    return {a.top + b.top, a.left + b.left, a.bottom + b.bottom, a.right + b.right};
}

} // namespace

UIButton::UIButton(const CGRect& frame)
    : UIControl(frame)
    , picture(make<UIImageView>())
    , label(make<UILabel>()) {
    picture->setContentMode(UIViewContentMode::scaleAspectFit);
    label->setFont(UIFont::system(17, UIFont::Weight::semibold));
    label->setTextAlignment(NSTextAlignment::center);
    addSubview(picture);
    addSubview(label);
    // Needs the picture and the label in place, as it writes to both without a check.
    update();
}

UIButton::UIButton(const Configuration& configuration, const QString& title)
    : UIButton() {
    setTitle(title);
    setConfiguration(configuration);
    // Comes last because it measures the title in the font, insets and least size of the
    // configuration.
    sizeToFit();
}

// Content

template <class T>
void UIButton::set(ByState<T>& values, unsigned state, const T& value) {
    // An equal value ends here and costs no new layout. Entries are replaced but not removed: a
    // null image or an empty title stored for a state is still found by current(), so that state
    // shows nothing instead of the normal content.
    const auto former = values.find(state);
    if (former != values.end() && former->second == value) return;
    values.insert_or_assign(state, value);
    update();
}

// The title of the present state, which may differ from the one set for the normal state.
QString UIButton::title() const {
    const auto* title = current(titles);
    return title ? title->string() : QString();
}

void UIButton::setTitle(const QString& title, unsigned state) {
    set(titles, state, NSAttributedString(title));
}

void UIButton::setAttributedTitle(const NSAttributedString& title, unsigned state) {
    set(titles, state, title);
}

void UIButton::setTitleColor(const UIColor& color, unsigned state) {
    set(titleColors, state, color);
}

void UIButton::setImage(const Ref<UIImage>& image, unsigned state) {
    set(images, state, image);
}

void UIButton::setBackgroundImage(const Ref<UIImage>& image, unsigned state) {
    set(backgrounds, state, image);
}

void UIButton::setTitleShadowColor(const UIColor& color, unsigned state) {
    set(shadowColors, state, color);
}

void UIButton::setAdjustsImageWhenDisabled(bool adjusts) {
    adjustsWhenDisabled = adjusts;
    // The whole of stateDidChange() and not just update(), because the dimming that depends on
    // this flag is applied there.
    stateDidChange();
}

void UIButton::setReversesTitleShadowWhenHighlighted(bool reverses) {
    reversesShadow = reverses;
    update();
}

// A pressed button looks like one that is not, unless told otherwise.
template <class T>
const T* UIButton::current(const ByState<T>& values) const {
    // Tries the exact state, then the same without highlighted, then normal. Selected and
    // highlighted together thus fall back to selected before normal. Selected and disabled
    // together go straight to normal, even if there is an entry for selected alone. The pointer
    // leads into the map and stays good while the entry does.
    for (const unsigned wanted : {state(), state() & ~UIControlState::highlighted, UIControlState::normal}) {
        if (const auto found = values.find(wanted); found != values.end()) return &found->second;
    }
    return nullptr;
}

// Shared by the three kinds of insets. Nothing shown changes, so layout and size are asked for
// without an update().
void UIButton::setInsets(UIEdgeInsets& insets, const UIEdgeInsets& next) {
    if (insets == next) return;
    insets = next;
    setNeedsLayout();
    invalidateIntrinsicContentSize();
}

void UIButton::setContentEdgeInsets(const UIEdgeInsets& insets) {
    setInsets(contentInsets, insets);
}

void UIButton::setTitleEdgeInsets(const UIEdgeInsets& insets) {
    setInsets(titleInsets, insets);
}

void UIButton::setImageEdgeInsets(const UIEdgeInsets& insets) {
    setInsets(imageInsets, insets);
}

// Look

void UIButton::setConfiguration(const std::optional<Configuration>& configuration) {
    if (look == configuration) return;
    look = configuration;
    // Font and corners are written only from a look; taking the look away leaves them as they were
    // last set.
    if (look) {
        label->setFont(look->font);
        layer()->setCornerRadius(look->cornerRadius);
    }
    // Only a button on glass casts a shadow; the other two values have no effect at opacity 0.
    layer()->setShadowOpacity(look && look->material ? 0.35 : 0);
    layer()->setShadowOffset({0, 8});
    layer()->setShadowRadius(12);
    // The glass is made anew for each changed look, even if its material is the same. The member
    // is emptied before the view is removed.
    if (glass) std::exchange(glass, nullptr)->removeFromSuperview();
    if (look && look->material) {
        glass = make<UIVisualEffectView>(look->material);
        // Touches must pass through the glass to the button itself.
        glass->setUserInteractionEnabled(false);
        glass->layer()->setCornerRadius(look->cornerRadius);
        glass->contentView()->layer()->setCornerRadius(look->cornerRadius);
        glass->layer()->setBorderWidth(0.5);
        glass->layer()->setBorderColor(UIColor::gray(1, 0.12));
        // At the very back. A background image that is already there moves up to index 1, the
        // place showBackground() gives it when glass comes first.
        insertSubview(glass, 0);
    }
    update();
    invalidateIntrinsicContentSize();
}

void UIButton::setShowsActivityIndicator(bool shows) {
    // Also guards the branch below: past this line, hiding means that there is a spinner to
    // remove.
    if (shows == showsActivityIndicator()) return;
    if (shows) {
        spinner = make<UIActivityIndicatorView>();
        // The size is given here, since layoutSubviews() only sets the centre.
        spinner->setFrame({0, 0, spinnerSize, spinnerSize});
        spinner->startAnimating();
        addSubview(spinner);
    } else {
        std::exchange(spinner, nullptr)->removeFromSuperview();
    }
    // Made clear and not emptied: intrinsicContentSize() still measures both, so the button keeps
    // its size while the spinner turns.
    label->setAlpha(shows ? 0 : 1);
    picture->setAlpha(shows ? 0 : 1);
    update();
}

UIColor UIButton::foregroundColor() const {
    if (!look) return UIColor::white();
    // The selected colour is optional; without one a selected button keeps the ordinary
    // foreground.
    return isSelected() && look->selectedForegroundColor ? *look->selectedForegroundColor : look->foregroundColor;
}

// Safe to repeat: it derives what is shown from the stored values and the state. Colours set for a
// state go before those of the configuration.
void UIButton::update() {
    const auto* title = current(titles);
    const auto* color = current(titleColors);
    const auto* image = current(images);
    label->setAttributedText(title ? *title : NSAttributedString());
    label->setTextColor(color ? *color : foregroundColor());
    const auto* shadow = current(shadowColors);
    label->setShadowColor(shadow ? std::optional(*shadow) : std::nullopt);
    // The offset belongs to the label and may be set there by others, so it is turned round in
    // place. The flag tells whether that has been done, so that several updates during one press
    // turn it once: (0, -1) becomes (0, 1) when pressed and (0, -1) again on release.
    if (isShadowReversed != (reversesShadow && isHighlighted())) {
        isShadowReversed = !isShadowReversed;
        const CGSize offset = label->shadowOffset();
        label->setShadowOffset({-offset.width, -offset.height});
    }
    showBackground();
    picture->setImage(image ? *image : nullptr);
    // Without a look the tint of the picture, like the background colour below, is left to whoever
    // set it.
    if (look) picture->setTintColor(foregroundColor());
    // Follows the label, whose colour has been settled above, and so takes on a title colour set
    // for the state.
    if (spinner) spinner->setColor(label->textColor());
    if (look) {
        setBackgroundColor(isSelected() && look->selectedBackgroundColor ? *look->selectedBackgroundColor
                                                                         : look->backgroundColor);
    }
    setNeedsLayout();
}

void UIButton::showBackground() {
    const auto* image = current(backgrounds);
    // The view is made when a state first has an image. From then on it stays and is merely
    // emptied for states without one.
    if (!background && !image) return;
    if (!background) {
        background = make<UIImageView>();
        // Just above the glass if there is any, and under the picture and the title.
        insertSubview(background, glass ? 1 : 0);
    }
    background->setImage(image ? *image : nullptr);
}

bool UIButton::beginTracking(const UITouch& touch) {
    // Kept for showTouch(), which centres the glow here. Returning false while the spinner shows
    // refuses the touch.
    touched = touch.locationIn(this);
    return !showsActivityIndicator();
}

void UIButton::showTouch() {
    // The state may change several times during one press; the check of glow keeps it to one
    // layer.
    if (showsTouchWhenHighlighted && isHighlighted() && !glow) {
        const auto light = make<CAGradientLayer>();
        light->setType(CAGradientLayerType::radial);
        light->setColors({UIColor::gray(1, glowStrength), UIColor::gray(1, 0)});
        light->setStartPoint({0.5, 0.5});
        // From the middle to the corner, so the light fades out at half of glowSize, 60 points
        // from the finger.
        light->setEndPoint({1, 1});
        light->setBounds({0, 0, glowSize, glowSize});
        light->setPosition(touched);
        layer()->addSublayer(glow = light);
    } else if (!isHighlighted() && glow) {
        std::exchange(glow, nullptr)->removeFromSuperlayer();
    }
}

void UIButton::stateDidChange() {
    update();
    if (adjustsImageWhenHighlighted)
        showPressed(*layer(), glass ? *glass->contentView()->layer() : *layer(), isHighlighted());
    // The title is always paler.
    showDisabled(*layer(), !isEnabled() && adjustsWhenDisabled);
    // A disabled button is dimmed by one of these two calls: on the whole layer, which takes the
    // title along, or on the title alone. Both run at each change, so that the one that no longer
    // applies is told so.
    showDisabled(*label->layer(), !isEnabled() && !adjustsWhenDisabled);
    showTouch();
}

void UIButton::sendActions(unsigned events, const UIEvent* event) {
    // A tap counts as the primary action too, and that event is added here. With a menu the tap
    // opens it instead, and none of the events in the same call are sent on.
    const bool isTap = events & UIControlEvents::touchUpInside;
    if (!list || !isTap)
        return UIControl::sendActions(isTap ? events | UIControlEvents::primaryActionTriggered : events, event);
    MenuView::open(list, *this, bounds(), weakly(this, [](UIButton& self) { self.menuWillEnd(); }));
}

// Layout

CGSize UIButton::intrinsicContentSize() const {
    // A picture of 24 by 24 and a title of 60 by 20 in the default configuration give 20 + 24 + 8
    // + 60 + 20 = 132 across. The height is 24, raised to the least of 48. Padding counts only
    // between two things that are both there. The separate insets of title and image shift them
    // and are not part of the size.
    const CGSize image = sizeOf(*picture), text = sizeOf(*label);
    const UIEdgeInsets insets = look ? contentInsets + look->contentInsets : contentInsets;
    const double padding = look && image.width > 0 && text.width > 0 ? look->imagePadding : 0;
    const CGSize least = look ? look->minimumSize : CGSize();
    return {std::max(insets.left + image.width + padding + text.width + insets.right, least.width),
            std::max(insets.top + std::max(image.height, text.height) + insets.bottom, least.height)};
}

void UIButton::layoutSubviews() {
    const UIEdgeInsets insets = look ? contentInsets + look->contentInsets : contentInsets;
    const CGRect own = bounds();
    const CGRect room(own.minX() + insets.left, own.minY() + insets.top,
                      std::max(own.width() - insets.left - insets.right, 0.0),
                      std::max(own.height() - insets.top - insets.bottom, 0.0));
    if (glass) glass->setFrame(own);
    if (background) background->setFrame(own);
    if (spinner) spinner->setCenter({own.midX(), own.midY()});

    // Insets shift an image that has room, and make one smaller that has not.
    CGSize image = sizeOf(*picture);
    // The image is served first and the title gets the rest: in a room of 80 an image of 24 with
    // padding of 8 leaves 48 for a title that wants 60.
    image.width = std::min(image.width, std::max(room.width() - imageInsets.left - imageInsets.right, 0.0));
    image.height = std::min(image.height, std::max(room.height() - imageInsets.top - imageInsets.bottom, 0.0));
    CGSize text = sizeOf(*label);
    const double padding = look && image.width > 0 && text.width > 0 ? look->imagePadding : 0;
    text.width = std::min(text.width, std::max(room.width() - image.width - padding, 0.0));
    if (contentHorizontalAlignment() == HorizontalAlignment::fill)
        text.width = std::max(room.width() - image.width - padding, 0.0);
    // Must follow the final width, since a title of several lines grows taller as it gets
    // narrower.
    text.height = std::min(label->intrinsicHeight(text.width), room.height());
    if (contentVerticalAlignment() == VerticalAlignment::fill) {
        text.height = room.height();
        // An image that is missing has no height and must not be stretched into one.
        if (image.height > 0) image.height = std::max(room.height() - imageInsets.top - imageInsets.bottom, 0.0);
    }

    // In parts of the room that is left.
    const double across = contentHorizontalAlignment() == HorizontalAlignment::left    ? 0
                          : contentHorizontalAlignment() == HorizontalAlignment::right ? 1
                                                                                       : 0.5;
    const double down = contentVerticalAlignment() == VerticalAlignment::top      ? 0
                        : contentVerticalAlignment() == VerticalAlignment::bottom ? 1
                                                                                  : 0.5;
    // In a room of 200, an image of 24, padding of 8 and a title of 60 leave 108. Centred, the
    // image starts at 54 and the title at 86. With fill nothing is left over, so the 0.5 does not
    // matter.
    const double left = room.minX() + (room.width() - image.width - padding - text.width) * across;
    const auto place = [&](UIView& view, double x, CGSize size, const UIEdgeInsets& shift) {
        // Half the difference of opposite insets: 10 on the left and 0 on the right move a view by
        // 5, as if it were centred in the smaller room.
        view.setFrame({onPixel(x + (shift.left - shift.right) / 2),
                       onPixel(room.minY() + (room.height() - size.height) * down + (shift.top - shift.bottom) / 2),
                       size.width, size.height});
    };
    place(*picture, left, image, imageInsets);
    place(*label, left + image.width + padding, text, titleInsets);
}

bool UIButton::arranges(const UIView& subview) const {
    // The views whose frames layoutSubviews() works out from the content. A background not made
    // yet is null and matches no subview.
    return &subview == label.get() || &subview == picture.get() || &subview == background.get();
}

QString UIButton::accessibilityLabel() const {
    const QString name = UIView::accessibilityLabel();
    // A name given to the view goes first; otherwise the title of the present state is read out.
    return name.isEmpty() ? title() : name;
}
