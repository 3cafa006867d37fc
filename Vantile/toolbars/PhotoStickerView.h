#pragma once

#include "Vantile/toolbars/base/ToolbarView.h"
#include "platform/foundation/Task.h"
#include "platform/graphics/UIViewContentMode.h"

class RoundCornerImageView;
class StickerView;
class TransformableItem;
class UIButton;
struct StickerURL;

// The photo of an element: another one in its place, and how that one is fitted in.
class PhotoStickerView final : public ToolbarView {
public:
    PhotoStickerView();
    ~PhotoStickerView() override;

    // In place of the panel's own picker.
    std::function<void()> replacement;
    // Hears of a photo that a person has picked. Its file is the caller's.
    std::function<void(const StickerURL&)> imageChanged;
    // The next photo either fills the place of this one or is shown as a whole. The photo of a page always fills it.
    std::function<void(UIViewContentMode)> modeChanged;

    void setModel(const Ref<ModelPlaceble>& model) override;
    void layoutSubviews() override;

private:
    void layOutBeside();
    void layOutBelow();
    void showPhoto();
    void showPicture(const Ref<TransformableItem>& photo);
    void refreshAspectMenu();
    void replacePhoto();
    void adjustPhoto();
    void removeBackground();

    // Looks for what the photo is about, and shows how that would come off its ground.
    void detectSubject();
    void showSubject(const Ref<UIImage>& subject);
    void hideSubject();
    void setButtonColor(const UIColor& color);

    const Ref<RoundCornerImageView> imageView;
    const Ref<UIButton> editButton, aspectButton, adjustButton, removeBGButton;
    Ref<StickerView> stickerView;
    TaskHandle search, cutting;
    Token items;
    // Edits and cut-outs from elsewhere.
    Tokens changes;
    UIViewContentMode mode = UIViewContentMode::center;
};
