#pragma once

#include "Vantile/items/ItemIdentifiable.h"
#include "platform/graphics/PKDrawing.h"

using namespace Qt::StringLiterals;

// What a hand drew on the page. It is stored with the page and needs no file.
class Drawing final : public ItemIdentifiable {
public:
    explicit Drawing(const PKDrawing& drawing = {})
        : drawing(drawing) {}

    static constexpr auto usualID = "drawing"_L1;
    QString id = usualID;
    Published<PKDrawing> drawing;

    EditorItemType itemType() const override { return EditorItemType::drawing; }
    Ref<ItemModel> itemModel() const override;

    // The same strokes, but not the id.
    Ref<Drawing> copy() const;
    Ref<ItemIdentifiable> duplicate() override { return copy(); }
    Ref<ItemIdentifiable> snapshot() override;

protected:
    void members(Coder& c) override;
};
