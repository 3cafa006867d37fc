#pragma once

#include "Vantile/toolbars/BaseEditToolbarController.h"

class FontModel;
class ItemModel;
enum class ItemType;

class SelectItemsToolbarDelegate {
public:
    virtual void selectItemsToolbarDidSelectFont(const Ref<FontModel>& font) = 0;

protected:
    ~SelectItemsToolbarDelegate() = default;
};

// A list of the catalogue, from which a new element begins.
class SelectItemsToolbarController final : public BaseEditToolbarController {
public:
    SelectItemsToolbarController(ItemType type, bool showAnimated);
    ~SelectItemsToolbarController() override;

    Weak<SelectItemsToolbarDelegate> selectionDelegate;

protected:
    void setupControls() override;

private:
    void select(const Ref<ItemModel>& item);
    void search(bool isActive);

    const ItemType type;
    const bool showAnimated;
};
