#pragma once

#include "Vantile/items/EditorItemType.h"
#include "platform/foundation/Error.h"
#include "platform/foundation/Published.h"

#include <QUrl>

#include <optional>

class Coder;
class ItemModel;

// What an element of a page shows, whatever kind it is of. The page stores it beside the element's place and settings.
class ItemIdentifiable : public ObservableObject {
public:
    // Made in code, an item looks up its catalogue entry at once; so it does when it has been read. Without arguments
    // an item is only there to be read into.
    ItemIdentifiable() = default;

    // The folder that holds the media files. It is never stored: the page gives it to its items.
    std::optional<QUrl> projectURL;
    // Why the catalogue entry was not found. The item stays, and is stored as it was read.
    std::optional<Error> loadError;
    Published<bool> tintIsEnabled = false;
    Published<bool> cropIsEnabled = false;

    virtual EditorItemType itemType() const { return EditorItemType::none; }
    virtual QString identifier() const;
    // Nothing when the catalogue lacks it.
    virtual Ref<ItemModel> itemModel() const;

    // Looks up the catalogue entry, again if need be. Throws what the catalogue throws; success clears `loadError`.
    void resolveModel();

    // For a duplicated element. Media files are shared; films altogether.
    virtual Ref<ItemIdentifiable> duplicate();
    // Everything as it is now, so that an edit can be undone. Films are shared.
    virtual Ref<ItemIdentifiable> snapshot();

    void fields(Coder& c);

protected:
    // What each kind stores. Nothing of this class is part of it.
    virtual void members(Coder& c);
    // After everything was read.
    virtual void didRead() {}
    virtual void findModel() {}
    void resolveModelOrKeepError();
};
