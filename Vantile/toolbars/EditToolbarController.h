#pragma once

#include "Vantile/toolbars/BaseEditToolbarController.h"

class BaseAdditionalInfo;
class EditorModel;
class FilterBasicInfo;
class FilterView;
class ItemAdditionalInfo;
class Sticker;

// The tools that change how an element looks, whatever it shows. Those of texts, stickers and backdrops add their own
// to these.
class EditToolbarController : public BaseEditToolbarController {
public:
    EditToolbarController(const Ref<PreviewView>& previewView, ToolbarItems item, const Ref<EditorModel>& page);
    ~EditToolbarController() override;

protected:
    const Weak<EditorModel> page;

    void setupControls() override;
    void showControl(ToolbarItems item) override;
    // The panel of an item, when it is first shown.
    virtual Ref<ToolbarView> makePanel(ToolbarItems item);

    // Of the element. Only what is no group has them.
    Ref<ItemAdditionalInfo> itemSettings() const;
    // One step of undo, unless a hand is at it already.
    void change(const std::function<void()>& settings);

private:
    Ref<ToolbarView> makeCorners();
    Ref<ToolbarView> makeMask();
    Ref<ToolbarView> makeShadow();
    Ref<ToolbarView> makeOutline();
    Ref<ToolbarView> makeAlpha();
    Ref<ToolbarView> makeGlass();

    void setMask(const Ref<Sticker>& mask);
    // A mask with a picture of its own.
    void setMask(const struct StickerURL& picture);
    // Effects of one kind, whose setting is replaced by the chosen one.
    template <class Info>
    Ref<ToolbarView> makeEffects(std::vector<Ref<FilterBasicInfo>> offered,
                                 Published<Ref<Info>> ItemAdditionalInfo::* setting);
    Ref<UIImage> sample() const;
};
