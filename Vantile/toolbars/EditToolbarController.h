#pragma once

#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/toolbars/BaseEditToolbarController.h"

class BaseAdditionalInfo;
class EditorModel;
class ItemAdditionalInfo;
class PreviewCalligraphyTextView;
class Sticker;
enum class EffectFamily;
struct StickerURL;

// The tools that change how an element looks, whatever it shows. Those of texts, stickers and backdrops add their own
// to these.
class EditToolbarController : public BaseEditToolbarController {
public:
    // `makeEditToolbar` finds the right class. Glass that needs a still ground is left out over a film.
    EditToolbarController(const Ref<PreviewView>& previewView, ToolbarItems item, bool isOverVideo,
                          const Ref<EditorModel>& page = nullptr);
    ~EditToolbarController() override;

    // Lets the person pick another photo for the whole page. That closes the toolbar.
    std::function<void()> replaceBackground;
    // The text that is being typed. Colours and fonts are for the part of it that is selected, if there is one.
    std::function<Ref<PreviewCalligraphyTextView>()> typedText;

    // What an element has a panel for.
    static std::vector<ToolbarItems> controls(const PreviewView& view);
    static bool hasControl(const PreviewView& view, ToolbarItems control);
    static std::vector<ToolbarItems> backdropControls();

    // After undo: panels show what the element has now.
    void reloadPanels();
    // Lists mark the colour and the font of the selected part, where they are.
    void markTyped();

protected:
    void didInit() override;
    void setupControls() override;
    void showControl(ToolbarItems item) override;
    // The panel of an item, when it is first shown.
    virtual Ref<ToolbarView> makePanel(ToolbarItems item);

    // The panel is made anew when it is shown next.
    void forgetPanel(ToolbarItems item) { controlViewsMap.erase(item); }
    // In the lists to choose from, which stay as they are after undo.
    virtual void markChosen() {}
    // A sticker with a picture of its own, in the project of the element. Nothing when there is no picture.
    Ref<Sticker> made(const StickerURL& picture) const;
    static void tellOfUnreadablePicture(const QString& name);

    const bool isOverVideo;
    // On which the element lies. Without it, as in a room, there is nothing to be played or to be seen through glass.
    const Ref<EditorModel> page;
    // Of the element. Only what is no group has them.
    Ref<ItemAdditionalInfo> itemSettings() const;
    Ref<PreviewCalligraphyTextView> textWithSelectedPart() const;
    // One step of undo, unless a hand is at it already.
    void change(const std::function<void()>& settings);

private:
    static std::vector<ToolbarItems> controlsOf(const PreviewView& view);
    EditorPreviewModel::LookScale lookScale() const;
    void preparePanel(ToolbarItems item);
    Ref<ToolbarView> makeColor();
    Ref<ToolbarView> makeCorners();
    Ref<ToolbarView> makeMask();
    Ref<ToolbarView> makeShadow();
    Ref<ToolbarView> makeOutline();
    Ref<ToolbarView> makeAlpha();
    Ref<ToolbarView> makeGlass();

    void setMask(const Ref<Sticker>& mask);
    Ref<ToolbarView> makeEffects(EffectFamily family);
    Ref<UIImage> sample() const;
};
