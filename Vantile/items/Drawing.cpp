/*
 * Copies and stores drawings: `copy` returns to the usual id, while `snapshot` keeps the one it
 * has.
 */
#include "Vantile/items/Drawing.h"

#include "Vantile/catalogue/model/ItemModel.h"
#include "platform/foundation/Coder.h"

Ref<ItemModel> Drawing::itemModel() const {
    return make<ItemModel>(id);
}

Ref<Drawing> Drawing::copy() const {
    auto copy = make<Drawing>(*this);
    copy->id = usualID;
    return copy;
}

Ref<ItemIdentifiable> Drawing::snapshot() {
    return make<Drawing>(*this);
}

void Drawing::members(Coder& c) {
    c.required("id", id);
    c.required("drawing", drawing);
}
