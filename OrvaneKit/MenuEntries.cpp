/*
 * Builds the actions and groups of a menu, with localized titles and optional symbols.
 */
#include "OrvaneKit/MenuEntries.h"

#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"

Ref<UIAction> menuEntry(const QString& title, const char* symbol, std::function<void()> handler) {
    const auto image = symbol ? UIImage::system(QString::fromLatin1(symbol)) : nullptr;
    return make<UIAction>(localized(title), image, std::move(handler));
}

Ref<UIAction> destructiveEntry(const QString& title, const char* symbol, std::function<void()> handler) {
    // The title is passed on as it came, since `menuEntry` looks it up.
    const auto entry = menuEntry(title, symbol, std::move(handler));
    entry->isDestructive = true;
    return entry;
}

Ref<UIMenu> menuGroup(UIMenuElements entries) {
    // Having no title and shown inline, the group lists its entries within the surrounding menu.
    return make<UIMenu>(QString(), nullptr, std::move(entries), UIMenu::Display::inline_);
}
