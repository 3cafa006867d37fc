#pragma once

#include "platform/graphics/UIColor.h"
#include "platform/ui/UITextField.h"
#include "platform/ui/UIViewController.h"

class ColorPad;
class UIButton;
class UIColorPickerViewController;

class UIColorPickerViewControllerDelegate {
public:
    // Continuously while a finger is still choosing, and once more when it has let go.
    virtual void colorPickerViewControllerDidSelectColor(UIColorPickerViewController&, const UIColor&,
                                                         bool /*continuously*/) {}
    // The picker has closed, in whatever way.
    virtual void colorPickerViewControllerDidFinish(UIColorPickerViewController&) {}

protected:
    ~UIColorPickerViewControllerDelegate() = default;
};

// Lets a person choose any colour.
class UIColorPickerViewController final : public UIViewController, public UITextFieldDelegate {
public:
    UIColorPickerViewController();

    Weak<UIColorPickerViewControllerDelegate> delegate;
    bool supportsAlpha = true;

    const UIColor& selectedColor() const { return color; }
    void setSelectedColor(const UIColor& color);
    // As if a person had chosen it.
    void choose(const UIColor& color);

    void viewDidLayoutSubviews() override;
    void viewDidDisappear(bool animated) override;
    // Whoever knows the code of a colour types it.
    void textFieldDidEndEditing(UITextField&) override;
    bool textFieldShouldReturn(UITextField&) override;

protected:
    void viewDidLoad() override;

private:
    void padsChanged(bool continuously);
    // A drag was given up.
    void goBack();
    void showColor();

    // The second is that from before the drag under way.
    UIColor color = UIColor::white(), chosen = color;
    // Grey and black keep the hue from which they came.
    double hue = 0;
    const Ref<ColorPad> field, hues, alphas;
    const Ref<UIView> swatch;
    const Ref<UITextField> code;
    const Ref<UIButton> close;
};
