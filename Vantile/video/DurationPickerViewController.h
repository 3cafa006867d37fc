#pragma once

#include "Vantile/video/ClipPaceViewController.h"

class BigSlider;
class EditorModel;
class QuickValues;
class VideoItem;

// How long a clip is seen that was made of a photo. The choice counts when the finger leaves the slider.
class DurationPickerViewController final : public ClipPaceViewController {
public:
    DurationPickerViewController(const Ref<EditorModel>& model, int clipIndex);
    ~DurationPickerViewController() override;

    void viewDidLayoutSubviews() override;

protected:
    void viewDidLoad() override;

private:
    void committed();

    const Ref<EditorModel> model;
    const Ref<VideoItem> clip;
    const Ref<BigSlider> slider;
    const Ref<QuickValues> quickLengths;
};
