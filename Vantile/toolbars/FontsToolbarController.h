#pragma once

#include "Vantile/toolbars/EditToolbarController.h"

class ColorPickerView;
class Font;
class FontModel;
class FontsView;
class FontSettingsView;

// The tools of a text: its font, how it is set, the line along which it runs and the plate behind it.
class FontsToolbarController final : public EditToolbarController {
public:
    using EditToolbarController::EditToolbarController;
    ~FontsToolbarController() override;

protected:
    void didInit() override;
    Ref<ToolbarView> makePanel(ToolbarItems item) override;

private:
    Ref<ToolbarView> makeFonts();
    Ref<ToolbarView> makeSettings();
    Ref<ToolbarView> makePath();
    Ref<ToolbarView> makeBackground();

    Ref<Font> font() const;
    void setFont(const Ref<FontModel>& chosen);
    // For a hand that is still at a slider.
    void showMeanwhile();

    Ref<FontsView> fontsView;
    Ref<FontSettingsView> settingsView;
};
