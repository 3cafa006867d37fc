/*
 * Puts choices of font and colour before the usual entries of a text view's menu, and keeps the
 * view as large as its text while letters are being composed. It does not style the text itself:
 * each choice goes to caretDelegate, which is held weakly and asked for when the choice is made,
 * not when the menu is built. Another colour takes a way round through a picker, during which the
 * view gives up the keys.
 */
#include "Vantile/rendering/PasteTextView.h"

#include "Vantile/catalogue/model/FavoritesManager.h"
#include "Vantile/catalogue/model/ItemsManager.h"
#include "Vantile/catalogue/model/TextFontModel.h"
#include "gradients/Palettes.h"
#include "gradients/Tinting.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/Text.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UISheetPresentationController.h"
#include "platform/ui/UIWindow.h"

using namespace Qt::StringLiterals;

namespace {

// Those that are fonts with outlines, the newest first.
std::vector<Ref<TextFontModel>> favoriteFonts() {
    const auto& all = ItemsManager::shared()->items->textFonts;
    std::vector<Ref<TextFontModel>> found;
    // Favourites whose id is not among the text fonts are passed over, so the list may be shorter
    // than the favourites, or empty.
    for (const QString& id : FavoritesManager::favoriteFontNames()) {
        const auto font = std::ranges::find_if(all, [&](const auto& each) { return each->id == id; });
        if (font != all.end()) found.push_back(*font);
    }
    // The ids are walked in their stored order, so turning the list round puts the last one stored
    // on top.
    std::ranges::reverse(found);
    return found;
}

// A taste of the text for the entries of the menu.
QString sample(const QString& text) {
    // Counted in whole characters, so that an emoji is not cut in half: 18 stay as they are, 19
    // become the first 18 and an ellipsis.
    constexpr qsizetype longest = 18;
    const QStringList letters = characters(text);
    if (letters.isEmpty()) return u"Text"_s;
    return letters.size() > longest ? letters.first(longest).join(QString()) + u'…' : text;
}

} // namespace

Ref<UIMenu> PasteTextView::editMenu(NSRange range, const UIMenuElements& suggested) {
    // With nothing selected, or a text that has one look throughout, there is no part to style,
    // and the suggested entries stand alone.
    if (range.isEmpty() || hasOneLook) return make<UIMenu>(suggested);
    UIMenuElements all{fontMenu(range), colorMenu()};
    all.insert(all.end(), suggested.begin(), suggested.end());
    return make<UIMenu>(all);
}

bool PasteTextView::keyPressed(const UIKey& key) {
    const bool isUndo = isFirstResponder() && key.isShortcut(u'z') && !key.shift;
    // When there is nothing to undo here, the text view's own handling is passed over and the key
    // goes to that of the scroll view. With shift it is not undo and takes the usual way.
    return isUndo && !canPerformAction(UIEditAction::undo) ? UIScrollView::keyPressed(key)
                                                           : UITextView::keyPressed(key);
}

void PasteTextView::layoutSubviews() {
    const bool isComposing = textInput() && textInput()->hasMarkedText();
    // Reads the old state and stores the new in one step, so a beginning or an end of composing is
    // seen in one pass only, and the delegate is told once for each.
    const bool isOther = std::exchange(wasComposing, isComposing) != isComposing;
    // The size is fitted in each pass while composing and once more when it ends, since the text
    // may have changed with that too. It comes before the delegate is told and before the base
    // class lays out, so both find the new bounds.
    if (isOther || isComposing) setBounds({{}, sizeThatFits({widestText, 0})});
    const auto told = caretDelegate.lock();
    if (isOther && told) told->composingDidChange();
    UITextView::layoutSubviews();
}

Ref<UIAction> PasteTextView::colorAction(const std::optional<Gradient>& color, const Ref<UIImage>& image) {
    return make<UIAction>(QString(), image, weakly(this, [color](PasteTextView& self) {
                              if (const auto told = self.caretDelegate.lock()) told->applyColor(color);
                          }));
}

Ref<UIMenu> PasteTextView::colorMenu() {
    // The first entry carries no colour, which the delegate gets as nullopt; the second opens the
    // picker.
    UIMenuElements colors{
        colorAction(std::nullopt, UIImage::named(u"toolbarClear"_s)),
        make<UIAction>(QString(), UIImage::named(u"pasteColorIcon"_s),
                       weakly(this, [](PasteTextView& self) { self.chooseOtherColor(); })),
    };
    const auto drop = UIImage::named(u"pasteViewColor"_s);
    for (const Gradient& color : plainColors())
        colors.push_back(colorAction(color, drop ? tinted(drop, color) : nullptr));
    return make<UIMenu>(localized("smallToolbarColor"), UIImage::named(u"smallToolbarColor"_s), colors,
                        UIMenu::Display::palette);
}

Ref<UIAction> PasteTextView::fontAction(const Ref<TextFontModel>& font, const QString& title,
                                        const Ref<UIImage>& image) {
    return make<UIAction>(title, image, weakly(this, [font](PasteTextView& self) {
                              if (const auto told = self.caretDelegate.lock()) told->applyFont(font);
                          }));
}

Ref<UIMenu> PasteTextView::fontMenu(NSRange range) {
    const auto clear = fontAction(nullptr, localized("stickers.clear"), UIImage::named(u"toolbarClear"_s));
    UIMenuElements fonts{make<UIMenu>(QString(), nullptr, UIMenuElements{clear}, UIMenu::Display::inline_)};
    const auto favorites = favoriteFonts();
    // An entry that does nothing, so that the menu says why no fonts follow.
    if (favorites.empty()) fonts.push_back(make<UIAction>(localized("editor.empty_favorites"), nullptr, [] {}));
    // The selected words are the title of each entry, so that each font is shown on them. The
    // range must lie within the text.
    const QString title = sample(attributedText().substring(range).string());
    for (const auto& font : favorites) {
        const auto action = fontAction(font, title, nullptr);
        // A font without a name, or whose name cannot be found, shows its sample in the system
        // font but can still be chosen.
        const auto named = font->fontName ? UIFont::named(*font->fontName, 16) : std::nullopt;
        action->attributedTitle = NSAttributedString(title, {.font = named.value_or(UIFont::system(16))});
        fonts.push_back(action);
    }
    return make<UIMenu>(localized("smallToolbarFont"), UIImage::named(u"pasteViewFont"_s), fonts);
}

void PasteTextView::chooseOtherColor() {
    const auto* screen = window();
    // The picker needs a window with a controller to present it; without one nothing happens, and
    // the keys are kept.
    if (!screen || !screen->rootViewController()) return;
    resignFirstResponder();
    const auto picker = make<UIColorPickerViewController>();
    picker->delegate = this;
    picker->sheetPresentationController()->setPrefersGrabberVisible(true);
    screen->rootViewController()->present(picker, true);
}

void PasteTextView::colorPickerViewControllerDidSelectColor(UIColorPickerViewController&, const UIColor& color,
                                                            bool continuously) {
    // Each colour is a step of undo.
    if (continuously) return;
    if (const auto told = caretDelegate.lock()) told->applyColor(Gradient(color));
}

void PasteTextView::colorPickerViewControllerDidFinish(UIColorPickerViewController&) {
    // Takes back the keys that chooseOtherColor gave up, whether or not a colour was chosen.
    becomeFirstResponder();
}
