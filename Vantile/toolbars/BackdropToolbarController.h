#pragma once

#include "Vantile/toolbars/EditToolbarController.h"

class Backdrop;
class BackdropsView;
class ColorPickerView;
class EditorModel;
struct Gradient;

// What lies behind a page, and how that looks. The page need not have a backdrop yet.
class BackdropToolbarController final : public EditToolbarController {
public:
    BackdropToolbarController(const Ref<EditorModel>& page, ToolbarItems item);
    ~BackdropToolbarController() override;

    Ref<EditorPreviewModel> model() const override;
    // The panel stays while another page is shown, and is about that from now on.
    void setPage(const Ref<EditorModel>& next);
    // None takes it away.
    void setBackdrop(const Ref<Backdrop>& next);

protected:
    void didInit() override;
    void setupControls() override;
    Ref<ToolbarView> makePanel(ToolbarItems item) override;

private:
    Ref<ToolbarView> makeBackdrops();
    Ref<ToolbarView> makeColor();

    Ref<Backdrop> backdrop() const;
    void setTint(const std::optional<Gradient>& tint);

    // The page has another element behind it, or that shows something else.
    void elementChanged();
    void backdropChanged();

    Ref<EditorModel> page;
    Ref<BackdropsView> backdropsView;
    Ref<ColorPickerView> colorView;
    Token elements, items;
};
