#include "Vantile/items/Drawing.h"

#include "Vantile/catalogue/model/ItemModel.h"
#include "platform/foundation/Coder.h"

Ref<ItemModel> Drawing::itemModel() const {
    return make<ItemModel>(id);
}

Ref<Drawing> Drawing::copy() const {
    return make<Drawing>(drawing.get());
}

Ref<ItemIdentifiable> Drawing::snapshot() {
    return make<Drawing>(*this);
}

void Drawing::members(Coder& c) {
    c.required("id", id);
    c.required("drawing", drawing);
}
