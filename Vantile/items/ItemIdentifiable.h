#pragma once

#include "Vantile/items/EditorItemType.h"
#include "platform/foundation/Error.h"
#include "platform/foundation/Published.h"

#include <QUrl>

#include <optional>

class Coder;
class ItemModel;

// What an element of a page shows, whatever kind it is of. The page stores it beside the element's place and settings.
// Some kinds belong to an entry of the catalogue, which they look up as soon as they are made or read.
class ItemIdentifiable : public ObservableObject {
public:
    // The folder that holds the media files. It is never stored: the page gives it to its items.
    std::optional<QUrl> projectURL;
    // Why the catalogue's entry was not found. The item stays, and is stored and copied with the ids that it had.
    std::optional<Error> loadError;
    // A colour was chosen. Not for new items and copies, whatever colour they begin with.
    Published<bool> tintIsEnabled = false;
    Published<bool> cropIsEnabled = false;

    virtual EditorItemType itemType() const { return EditorItemType::none; }
    virtual QString identifier() const;
    // Nothing when the catalogue lacks it.
    virtual Ref<ItemModel> itemModel() const;

    // Looks the catalogue's entry up, again if need be. Throws what the catalogue throws.
    void resolveModel();

    // For a copy of the element. Media files are shared; films altogether.
    virtual Ref<ItemIdentifiable> duplicate() { return this; }
    // With everything that it has at the moment, to go back to. Films are shared.
    virtual Ref<ItemIdentifiable> snapshot() { return this; }

    void fields(Coder& c);

protected:
    // What each kind stores. The base adds nothing to it.
    virtual void members(Coder& c);
    virtual void didRead() {}
    virtual void findModel() {}

    // Keeps the error.
    void tryToResolveModel();
};
