#pragma once

#include "Vantile/toolbars/EditToolbarController.h"
#include "platform/foundation/DispatchQueue.h"

class ColorPickerView;
class EditorModel;
class Font;
class FontModel;
class FontsView;
class FontSettingsView;

// The tools of a text: its font, how it is set, the line along which it runs and the plate behind it.
class FontsToolbarController final : public EditToolbarController {
public:
    // The page has a picture of its film, over which effects of subtitles are shown.
    FontsToolbarController(const Ref<PreviewView>& previewView, ToolbarItems item, bool isOverVideo,
                           const Ref<EditorModel>& page);
    ~FontsToolbarController() override;

protected:
    void didInit() override;
    Ref<ToolbarView> makePanel(ToolbarItems item) override;
    void markChosen() override;

private:
    Ref<ToolbarView> makeFonts();
    Ref<ToolbarView> makeEffect();
    Ref<ToolbarView> makeSettings();
    void followSettings();
    Ref<ToolbarView> makePath();
    Ref<ToolbarView> makeBackground();

    Ref<Font> font() const;
    void setFont(const Ref<FontModel>& chosen);
    void updateAvailableControls();
    // For a hand that is still at a slider.
    void showMeanwhile();

    Ref<FontsView> fontsView;
    Token text, anotherFont, anotherLook;
    Tokens look;
    DispatchWorkItem pendingText;
    Ref<FontSettingsView> settingsView;
};
