/*
 * Lets the length of one clip be set with a slider or, where the panel stays open, also with
 * buttons for common lengths. Both ways end in committed, which reads the slider's value, marks
 * the matching button and trims the clip through the model.
 */
#include "Vantile/video/DurationPickerViewController.h"

#include "PellamComponents/BigSlider.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/items/VideoItem.h"
#include "Vantile/video/QuickValues.h"
#include "platform/foundation/NumberTexts.h"

#include <algorithm>

using namespace Qt::StringLiterals;

// The index has to be valid, as at() throws otherwise. It is used only here: the clip itself is
// kept, since its index can change later.
DurationPickerViewController::DurationPickerViewController(const Ref<EditorModel>& model, int clipIndex)
    : model(model)
    , clip(model->videoClips.at(std::size_t(clipIndex)))
    , slider(make<BigSlider>())
    , quickLengths(make<QuickValues>(
          std::vector<double>{1, 2, 3, 5}, [](double seconds) { return secondsText(seconds, 0); },
          [this](double seconds) {
              // The slider has to be set first, because committed takes the length from it.
              slider->value = seconds;
              committed();
          })) {}

DurationPickerViewController::~DurationPickerViewController() = default;

void DurationPickerViewController::viewDidLoad() {
    constexpr double shortest = 0.1, longest = 5;
    slider->title = u"menu.duration"_s;
    slider->valueDescription = std::function<QString(double)>([](double seconds) { return secondsText(seconds, 1); });
    slider->minValue = shortest;
    slider->maxValue = longest;
    slider->additionalPoints = std::vector<double>{1, 2, 3, 4};
    slider->quickValues = {1, 2, 3, 5};
    // A clip of 8 seconds shows as 5. The clip itself stays as it is until a choice is committed.
    slider->value = std::clamp(clip->trimmedDuration().seconds(), shortest, longest);
    slider->addTarget(this, &DurationPickerViewController::committed, UIControlEvents::editingDidEnd);
    view()->addSubview(slider);
    quickLengths->show(slider->value);
    if (!staysOpen) return;
    view()->setBackgroundColor(UIColor::named(u"toolbarBackgroundColor"_s));
    view()->addSubview(quickLengths);
}

void DurationPickerViewController::viewDidLayoutSubviews() {
    constexpr double side = 16, edge = 12, panelTop = 32;
    const CGSize size = view()->bounds().size;
    // Without the buttons the slider fills the view up to its margins.
    if (!staysOpen) return slider->setFrame({side, edge, size.width - 2 * side, size.height - 2 * edge});
    slider->setFrame({side, panelTop, size.width - 2 * side, slider->intrinsicContentSize().height});
    quickLengths->setFrame({side, slider->frame().maxY() + edge, size.width - 2 * side, QuickValues::height});
}

void DurationPickerViewController::committed() {
    // The place is looked up at each commit. A negative one means that the model no longer has the
    // clip, and nothing is changed.
    const int place = model->clipIndex(clip);
    if (place < 0) return;
    quickLengths->show(slider->value);
    change([&] { model->trimClip(place, 0, slider->value); });
}
