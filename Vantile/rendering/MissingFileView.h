#pragma once

#include "platform/ui/UIView.h"

class ItemIdentifiable;
class UIImageView;
class UILabel;

// Stands for a photo or a film whose file has gone from the project's folder.
class MissingFileView final : public UIView {
public:
    explicit MissingFileView(bool isFilm);

    // Whether the item shows a file that is not there.
    static bool isNeeded(ItemIdentifiable& item);

    void layoutSubviews() override;

private:
    const Ref<UIImageView> icon;
    const Ref<UILabel> words;
};
