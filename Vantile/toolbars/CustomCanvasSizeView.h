#pragma once

#include "platform/ui/UITextField.h"

class UIButton;

// Width and height of a page, to be typed in pixels. While they are locked, one follows the other.
class CustomCanvasSizeView final : public UIView, public UITextFieldDelegate {
public:
    CustomCanvasSizeView();

    static constexpr int smallest = 512, largest = 4096;

    // A person has accepted it.
    std::function<void(CGSize)> sizeChanged;

    // The one that was accepted last.
    CGSize currentCustomSize() const { return size; }
    // Shows it, and locks its shape.
    void setCurrentCustomSize(CGSize size);

    // Or tells the person why not.
    bool applyCustomSize();

    const Ref<UITextField> widthTextField, heightTextField;

    void layoutSubviews() override;
    bool textFieldShouldReturn(UITextField&) override;

private:
    void typedIn(const UITextField& field);
    void toggleAspectLock();
    void showErrors();

    const Ref<UIButton> lockButton, doneButton;
    CGSize size{1080, 1920};
    double lockedAspect = 1080.0 / 1920;
    bool aspectIsLocked = true;
};
