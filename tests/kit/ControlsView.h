#pragma once

#include "platform/ui/UIStackView.h"

class UIButton;
class UIImageView;
class UILabel;
class UIPickerView;
class UISlider;
class UITextField;

// Controls and texts in looks of their own: pictures behind buttons, letters that shrink in their field, and so on.
class ControlsView final : public UIStackView {
public:
    ControlsView();

    Ref<UIButton> pictured, pale, glowing, corner;
    Ref<UILabel> highlighted;
    Ref<UITextField> shrinking, clearing;
    Ref<UISlider> pictures, patient;
    Ref<UIImageView> film;
    Ref<UIPickerView> wheel;

private:
    void addButtons();
    void addLabels();
    void addFields();
    void addSliders();
    void addFilm();
};
