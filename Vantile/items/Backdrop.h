#pragma once

#include "Vantile/items/ItemIdentifiable.h"
#include "gradients/Gradient.h"

class BackgroundModel;
class UIImage;

// What lies behind a page: a picture of the catalogue or, in its place, a gradient.
class Backdrop final : public ItemIdentifiable {
public:
    Backdrop() = default; // to be read into
    explicit Backdrop(const Ref<BackgroundModel>& background, const std::optional<Gradient>& gradient = {},
                      const std::optional<Gradient>& tintColor = {});

    // Nothing when the catalogue lacks it; the ids stay.
    Published<Ref<BackgroundModel>> background;
    std::optional<QString> packID;
    QString backgroundID;
    Published<std::optional<Gradient>> gradient;
    Published<std::optional<Gradient>> tintColor;

    EditorItemType itemType() const override { return EditorItemType::background; }
    QString identifier() const override;
    Ref<ItemModel> itemModel() const override;

    // In that colour, or else in the backdrop's.
    Ref<UIImage> tintedImage(const std::optional<Gradient>& tint = {}, bool applyTint = true) const;
    // A picture has the colour of its pack unless another one is given.
    Ref<UIImage> thumbnailImage(const std::optional<Gradient>& tint = {}) const;

    Ref<Backdrop> copy() const;
    Ref<ItemIdentifiable> duplicate() override { return copy(); }
    Ref<ItemIdentifiable> snapshot() override;

protected:
    void didInit() override;
    void members(Coder& c) override;
    void findModel() override;
};
