/*
 * Puts a title and a round button at the top of a screen, in one form for the sheet itself and one
 * for screens pushed inside it. Both share the helpers for the title and the button; the helpers
 * add the views, and everything is pinned to the top, so it keeps its place when the sheet changes
 * size.
 */
#include "Vantile/app/SheetHeader.h"

#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UIViewController.h"

namespace {

constexpr double margin = 16;

void addTitle(UIViewController& sheet, const char* text, CGPoint place) {
    const auto title = make<UILabel>();
    title->setAttributedText(
        NSAttributedString(localized(text), {.font = UIFont::system(34, UIFont::Weight::medium), .kern = -0.8}));
    title->pin(Anchor::left, place.x);
    title->pin(Anchor::top, place.y);
    sheet.view()->addSubview(title);
}

// Adds the button but does not place it: each caller has to pin it to its own corner.
Ref<UIButton> addRoundButton(UIViewController& sheet, const char* symbol, const char* name,
                             std::function<void()> action) {
    UIButtonConfiguration look = UIButtonConfiguration::floatingIcon();
    // Without the material, the plain background colour is what fills the button.
    look.material.reset();
    look.backgroundColor = UIColor::named("toolbarItemBackgroundColor");
    const auto button = make<UIButton>(look);
    button->setImage(UIImage::system(symbol));
    // The button shows just a symbol, so this name is what a screen reader can say.
    button->setAccessibilityLabel(localized(name));
    button->on(UIControlEvents::touchUpInside, std::move(action));
    sheet.view()->addSubview(button);
    return button;
}

} // namespace

void addSheetHeader(UIViewController& sheet, const char* text) {
    addTitle(sheet, text, {margin, 26});
    // The sheet holds the button and the button holds this action, so the sheet is bound weakly to
    // avoid a ring of owners.
    const auto close = addRoundButton(sheet, "xmark", "common.close_button",
                                      weakly(&sheet, [](UIViewController& self) { self.dismiss(true); }));
    close->pin(Anchor::right, -margin);
    close->pin(Anchor::top, 24);
}

// The button keeps goBack, so a caller should not capture the screen strongly in it.
void addPushedSheetHeader(UIViewController& screen, const char* title, const char* subtitle,
                          std::function<void()> goBack) {
    // Title and subtitle share this left edge. The button starts at 16, which leaves 56 for it and
    // the gap.
    constexpr double besideButton = 72;
    const auto back = addRoundButton(screen, "chevron.left", "Back", std::move(goBack));
    back->pin(Anchor::left, margin);
    back->pin(Anchor::top, 27);
    addTitle(screen, title, {besideButton, 20});
    const auto below = make<UILabel>();
    below->setText(localized(subtitle));
    below->setFont(UIFont::system(13));
    below->setTextColor(UIColor::named("secondaryLabel"));
    below->pin(Anchor::left, besideButton);
    // Fixed at 61, not tied to the title that begins at 20, so a larger title font needs a new
    // number here.
    below->pin(Anchor::top, 61);
    screen.view()->addSubview(below);
}
