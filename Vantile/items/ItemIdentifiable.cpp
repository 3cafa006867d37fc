#include "Vantile/items/ItemIdentifiable.h"

#include "Vantile/catalogue/model/ItemModel.h"
#include "platform/foundation/Coder.h"

using namespace Qt::StringLiterals;

QString ItemIdentifiable::identifier() const {
    return u"item"_s;
}

Ref<ItemModel> ItemIdentifiable::itemModel() const {
    return make<ItemModel>(u"empty"_s);
}

void ItemIdentifiable::resolveModel() {
    findModel();
    loadError.reset();
}

void ItemIdentifiable::tryToResolveModel() {
    try {
        resolveModel();
    } catch (const Error& error) {
        loadError = error;
    }
}

void ItemIdentifiable::fields(Coder& c) {
    members(c);
    if (c.isWriting()) return;
    tryToResolveModel();
    didRead();
}

void ItemIdentifiable::members(Coder& c) {
    c.optional("projectURL", projectURL);
}
