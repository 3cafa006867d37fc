#pragma once

#include "Vantile/layers/LayerRow.h"

class EditorPreviewModel;

// The row of an element. Backdrops can neither be locked nor hidden, the background not be hidden.
class LayerCell final : public LayerRow {
public:
    enum class LayerCellType { backdrop, asset, layer };

    // Level 1 is in a folder.
    void show(const Ref<EditorPreviewModel>& element, int level);
    const Ref<EditorPreviewModel>& model() const { return element; }

protected:
    void update() override;
    Ref<BaseAdditionalInfo> settings() const override;
    void toggleLocked() override;
    void toggleHidden() override;

private:
    LayerCellType cellType() const;

    Ref<EditorPreviewModel> element;
};
