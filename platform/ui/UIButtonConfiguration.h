#pragma once

#include "platform/graphics/UIColor.h"
#include "platform/graphics/UIFont.h"
#include "platform/ui/UIBlurEffect.h"

#include <optional>

// How a button looks, apart from what it says. Each of its parts may be changed.
struct UIButtonConfiguration {
    // With a text: the next step of a screen, of which there is one; any other step; one without a surface; one that
    // deletes.
    static UIButtonConfiguration nextStep();
    static UIButtonConfiguration quiet();
    static UIButtonConfiguration plain();
    static UIButtonConfiguration danger();
    // One of several words to choose from. The chosen one is white.
    static UIButtonConfiguration chip();

    // With a symbol, which is yellow while it is on: round on glass, over pictures; beside the fields of a panel; in
    // bars.
    static UIButtonConfiguration floatingIcon();
    static UIButtonConfiguration panelIcon();
    static UIButtonConfiguration barIcon();

    // The same for the corner of a panel.
    UIButtonConfiguration small() const;

    UIFont font = UIFont::system(17, UIFont::Weight::semibold);
    UIColor foregroundColor = UIColor::white();
    UIColor backgroundColor;
    // While the button is selected; none stands for the usual ones.
    std::optional<UIColor> selectedForegroundColor;
    std::optional<UIColor> selectedBackgroundColor;
    // Takes the place of the background.
    std::optional<UIBlurEffect> material;
    double cornerRadius = 12;

    UIEdgeInsets contentInsets{0, 20, 0, 20};
    double imagePadding = 8;
    CGSize minimumSize{0, 48};

    bool operator==(const UIButtonConfiguration&) const = default;
};
