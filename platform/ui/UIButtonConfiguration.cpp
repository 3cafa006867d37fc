/*
 * Builds the shared button looks as plain values: each function starts from the defaults of the
 * struct, or from another look, and changes what differs. The callers get a copy that they may
 * alter further without touching other buttons.
 */
#include "platform/ui/UIButtonConfiguration.h"

namespace {

UIColor color(const char* name) {
    return UIColor::named(QLatin1String(name));
}

UIButtonConfiguration icon(double size, double radius) {
    UIButtonConfiguration look;
    // Shared by the three icon looks; the caller adds a surface if there is to be one.
    look.selectedForegroundColor = color("systemYellow");
    look.cornerRadius = radius;
    // The default insets of 20 on either side would make a symbol of 20 points 60 wide, past the
    // square of 44 or 36.
    look.contentInsets = {};
    look.minimumSize = {size, size};
    return look;
}

} // namespace

UIButtonConfiguration UIButtonConfiguration::nextStep() {
    UIButtonConfiguration look;
    look.foregroundColor = UIColor::black();
    look.backgroundColor = color("systemYellow");
    return look;
}

UIButtonConfiguration UIButtonConfiguration::quiet() {
    UIButtonConfiguration look;
    look.backgroundColor = color("toolbarItemBackgroundColor");
    return look;
}

UIButtonConfiguration UIButtonConfiguration::plain() {
    return {};
}

UIButtonConfiguration UIButtonConfiguration::danger() {
    UIButtonConfiguration look;
    look.foregroundColor = color("systemRed");
    // Derived from the line above, so the surface follows the colour of the text.
    look.backgroundColor = look.foregroundColor.withAlphaComponent(0.16);
    return look;
}

UIButtonConfiguration UIButtonConfiguration::chip() {
    UIButtonConfiguration look = quiet();
    look.font = UIFont::system(13, UIFont::Weight::medium);
    look.selectedForegroundColor = UIColor::black();
    look.selectedBackgroundColor = color("label");
    // Half the least height of 32, which makes the ends round. A taller chip would need a larger
    // radius.
    look.cornerRadius = 16;
    look.contentInsets = {0, 14, 0, 14};
    look.minimumSize = {0, 32};
    return look;
}

UIButtonConfiguration UIButtonConfiguration::floatingIcon() {
    // A radius of half the side makes a circle; barIcon() has the same measure without glass.
    UIButtonConfiguration look = icon(44, 22);
    look.material = UIBlurEffect{UIBlurEffect::Style::systemUltraThinMaterialDark};
    return look;
}

UIButtonConfiguration UIButtonConfiguration::panelIcon() {
    UIButtonConfiguration look = icon(36, 12);
    look.backgroundColor = color("toolbarItemBackgroundColor");
    return look;
}

UIButtonConfiguration UIButtonConfiguration::barIcon() {
    return icon(44, 22);
}

UIButtonConfiguration UIButtonConfiguration::small() const {
    // Works on a copy. Colours, material and image padding are kept, while font, corners, insets
    // and least size are replaced, even those of an icon.
    UIButtonConfiguration look = *this;
    look.font = UIFont::system(13, UIFont::Weight::semibold);
    look.cornerRadius = 10;
    look.contentInsets = {0, 12, 0, 12};
    look.minimumSize = {0, 32};
    return look;
}
