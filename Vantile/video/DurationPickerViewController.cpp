#include "Vantile/video/DurationPickerViewController.h"

#include "PellamComponents/BigSlider.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/items/VideoItem.h"

#include <algorithm>

DurationPickerViewController::DurationPickerViewController(const Ref<EditorModel>& model, int clipIndex)
    : model(model)
    , clipIndex(clipIndex)
    , slider(make<BigSlider>()) {}

DurationPickerViewController::~DurationPickerViewController() = default;

void DurationPickerViewController::viewDidLoad() {
    constexpr double shortest = 0.1, longest = 5;
    constexpr UIEdgeInsets margins{12, 16, 12, 16};
    slider->title = QStringLiteral("menu.duration");
    slider->valueDescription =
        std::function<QString(double)>([](double seconds) { return QStringLiteral("%1s").arg(seconds, 0, 'f', 1); });
    slider->minValue = shortest;
    slider->maxValue = longest;
    slider->additionalPoints = std::vector<double>{1, 2, 3, 4};
    slider->quickValues = {1, 2, 3, 5};
    slider->value =
        std::clamp(model->videoClips[std::size_t(clipIndex)]->trimmedDuration().seconds(), shortest, longest);
    slider->addTarget(this, &DurationPickerViewController::committed, UIControlEvents::editingDidEnd);
    view()->addSubview(slider);
    slider->pinToEdges(margins);
}

void DurationPickerViewController::committed() {
    model->trimClip(clipIndex, 0, slider->value);
}
