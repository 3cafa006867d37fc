#pragma once

#include "platform/ui/UIViewController.h"

class BigSlider;
class EditorModel;

// How long a clip is seen that was made of a photo. The choice counts when the finger leaves the slider.
class DurationPickerViewController final : public UIViewController {
public:
    DurationPickerViewController(const Ref<EditorModel>& model, int clipIndex);
    ~DurationPickerViewController() override;

protected:
    void viewDidLoad() override;

private:
    void committed();

    const Ref<EditorModel> model;
    const int clipIndex;
    const Ref<BigSlider> slider;
};
