#include "OrvaneKit/EditMenu.h"

#include "OrvaneKit/Callback.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"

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
        if (ask(allows, false, action, item))
            entries.push_back(make<UIAction>(localized(QLatin1String(title)), UIImage::system(QLatin1String(symbol)),
                                             [=] { tell(perform, action, item); }));
    }
    if (entries.empty()) return nullptr;
    return make<UIContextMenuConfiguration>([entries] { return make<UIMenu>(entries); });
}
