/*
 * Builds a context menu from a fixed table of actions, in its order, leaving out those that are
 * not allowed, and gives null when none is left.
 */
#include "OrvaneKit/EditMenu.h"

#include "OrvaneKit/Callback.h"
#include "OrvaneKit/MenuEntries.h"

Ref<UIContextMenuConfiguration> editMenu(IndexPath item, const std::function<bool(UIEditAction, IndexPath)>& allows,
                                         const std::function<void(UIEditAction, IndexPath)>& perform) {
    const struct {
        UIEditAction action;
        const char *title, *symbol;
    } all[] = {{UIEditAction::cut, "Cut", "scissors"},
               {UIEditAction::copy, "Copy", "doc.on.doc"},
               {UIEditAction::paste, "Paste", "doc.on.clipboard"}};
    UIMenuElements entries;
    for (const auto& [action, title, symbol] : all) {
        // The entry copies perform, action and item, since it is chosen after this call has
        // returned.
        if (ask(allows, false, action, item))
            entries.push_back(menuEntry(title, symbol, [=] { tell(perform, action, item); }));
    }
    if (entries.empty()) return nullptr;
    return make<UIContextMenuConfiguration>([entries] { return make<UIMenu>(entries); });
}
