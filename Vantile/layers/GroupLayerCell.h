#pragma once

#include "Vantile/layers/LayerRow.h"

class EditorGroupModel;

// The row of a folder, which opens and shuts. Its elements may be linked: then they move together.
class GroupLayerCell final : public LayerRow {
public:
    GroupLayerCell();

    void show(const Ref<EditorGroupModel>& group);
    const Ref<EditorGroupModel>& group() const { return folder; }

    void layoutSubviews() override;

protected:
    bool isFolder() const override { return true; }
    void update() override;
    Ref<BaseAdditionalInfo> settings() const override;
    void toggleLocked() override;
    void toggleHidden() override;

private:
    const Ref<UIImageView> expandedGroupImageView;
    const Ref<UIButton> linkButton;
    Ref<EditorGroupModel> folder;
};
