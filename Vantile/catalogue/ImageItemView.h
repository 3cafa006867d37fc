#pragma once

#include "platform/foundation/DispatchQueue.h"
#include "platform/ui/UIView.h"

class ItemModel;
class UIActivityIndicatorView;
class UIImage;
class UIImageView;
class ZqAnimatedImageView;

// Where the picture of an item lies in the height of its view.
enum class ItemPosition { top, center, bottom, full };

// Shows an item of the catalogue by its picture, which may move.
class ImageItemView final : public UIView {
public:
    explicit ImageItemView(const CGRect& frame = {});
    ~ImageItemView() override;

    const Ref<ZqAnimatedImageView> imageView;

    // Whose fonts come first.
    bool isInToolbar = false;
    void setPosition(ItemPosition position);
    // Written in a font in place of its name.
    void setCustomText(const std::optional<QString>& text);
    const Ref<ItemModel>& currentItem() const { return item; }
    void setCurrentItem(const Ref<ItemModel>& item);

    void layoutSubviews() override;

private:
    void load();
    void show(const Ref<UIImage>& image);
    void showBackImage();

    const Ref<UIActivityIndicatorView> activityIndicator;
    DispatchWorkItem waiting;
    // Only where items have a background of their own.
    Ref<UIImageView> backImageView;
    Ref<ItemModel> item;
    std::optional<QString> customText;
    ItemPosition position = ItemPosition::center;
};

// Whether items lie on pictures of their own, in colours that suit these.
bool showsItemBackgrounds();
