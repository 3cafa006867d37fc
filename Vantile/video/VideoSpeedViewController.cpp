#include "Vantile/video/VideoSpeedViewController.h"

#include "PellamComponents/BigSlider.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/items/VideoItem.h"
#include "Vantile/video/CurvePresetCard.h"
#include "Vantile/video/SpeedCurveEditorView.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/RawValue.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UIFeedbackGenerator.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UIScrollView.h"
#include "platform/ui/UIWindow.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

constexpr double topPad = 12, linearTopHeight = 96, curveTopHeight = 160, belowBlockHeight = 182;
constexpr double margin = 18, buttonHeight = 36, cardGap = 10;

// The slider's way from a tenth of the speed to ten times as much; the middle is as it was filmed.
constexpr double slowest = 0.1, range = 100;

double speedAt(double position) {
    return slowest * std::pow(range, std::clamp(position, 0.0, 1.0));
}

double positionOf(double speed) {
    return std::clamp(std::log(std::max(speed, slowest) / slowest) / std::log(range), 0.0, 1.0);
}

std::vector<double> positions(std::initializer_list<double> speeds) {
    std::vector<double> all;
    std::ranges::transform(speeds, std::back_inserter(all), positionOf);
    return all;
}

} // namespace

VideoSpeedViewController::VideoSpeedViewController(const Ref<EditorModel>& model, int clipIndex)
    : model(model)
    , clipIndex(clipIndex)
    , keepPitchOn(clip().keepPitch)
    , topSlot(make<UIView>())
    , slider(make<BigSlider>())
    , editor(make<SpeedCurveEditorView>())
    , keepPitchButton(make<UIButton>())
    , lowerPart(make<UIView>()) {
    if (clip().speedCurve)
        selectedPreset =
            fromRawValue<CurvePreset>(clip().speedCurvePresetID.value_or(QString())).value_or(CurvePreset::custom);
}

VideoSpeedViewController::~VideoSpeedViewController() = default;

VideoItem& VideoSpeedViewController::clip() const {
    return *model->videoClips[std::size_t(clipIndex)];
}

void VideoSpeedViewController::viewDidLoad() {
    view()->addSubview(topSlot);
    view()->addSubview(lowerPart);
    addSlider();
    editor->setSourceDuration(clip().trimmedDuration().seconds());
    editor->onCommit = weakly(this, [](VideoSpeedViewController& self, const std::vector<SpeedCurvePoint>& points) {
        self.curveCommitted(points);
    });
    topSlot->addSubview(editor);
    keepPitchButton->addTarget(this, &VideoSpeedViewController::toggleKeepPitch, UIControlEvents::touchUpInside);
    lowerPart->addSubview(keepPitchButton);
    addPresets();
    updateKeepPitchButton();
    showMode(false);
    showSlope();
    showClipStart();
}

void VideoSpeedViewController::addSlider() {
    slider->title = QStringLiteral("menu.speed");
    slider->valueDescription = std::function<QString(double)>(
        [](double position) { return QStringLiteral("x%1").arg(speedAt(position), 0, 'f', 2); });
    slider->additionalPoints = positions({0.25, 0.5, 1, 2, 4});
    slider->quickValues = positions({0.5, 1, 2, 4});
    // Typed in percent of the speed, since numbers are whole.
    slider->scale = {speedAt, positionOf};
    slider->valueMultiplier = 100;
    slider->value = positionOf(clip().speed);
    slider->addTarget(this, &VideoSpeedViewController::speedChanging, UIControlEvents::valueChanged);
    slider->addTarget(this, &VideoSpeedViewController::speedCommitted, UIControlEvents::editingDidEnd);
    topSlot->addSubview(slider);
}

void VideoSpeedViewController::addPresets() {
    constexpr double titleTop = buttonHeight + 18, titleHeight = 16, scrollTop = titleTop + titleHeight + 8;
    const auto curveTitle = make<UILabel>(CGRect(margin, titleTop, 300, titleHeight));
    curveTitle->setText(localized(QStringLiteral("speed.curve")));
    curveTitle->setFont(UIFont::system(13, UIFont::Weight::semibold));
    curveTitle->setTextColor(UIColor::gray(1, 0.7));
    lowerPart->addSubview(curveTitle);

    const auto scroll = make<UIScrollView>(CGRect(0, scrollTop, 0, 80));
    scroll->setAutoresizingMask(UIViewAutoresizing::flexibleWidth);
    scroll->showsHorizontalScrollIndicator = false;
    lowerPart->addSubview(scroll);
    double x = margin;
    for (std::size_t i = 0; i < rawTextsOf<CurvePreset>.size(); ++i) {
        const auto card = make<CurvePresetCard>(CurvePreset(i));
        const CGSize size = card->intrinsicContentSize();
        card->setFrame({x, 0, size.width, size.height});
        card->setSelected(CurvePreset(i) == selectedPreset);
        card->on(UIControlEvents::touchUpInside,
                 weakly(this, [i](VideoSpeedViewController& self) { self.select(CurvePreset(i)); }));
        scroll->addSubview(card);
        presetCards.push_back(card);
        x += size.width + cardGap;
    }
    scroll->setContentSize({x - cardGap + margin, 80});
}

void VideoSpeedViewController::viewDidLayoutSubviews() {
    const double width = view()->bounds().width();
    const bool isCurve = selectedPreset != CurvePreset::linear;
    const double slotHeight = isCurve ? curveTopHeight : linearTopHeight;
    topSlot->setFrame({topPad, topPad, width - 2 * topPad, slotHeight});
    slider->setFrame({4, 0, width - 2 * topPad - 8, linearTopHeight});
    editor->setFrame({0, 0, width - 2 * topPad, curveTopHeight});
    lowerPart->setFrame({0, topPad + slotHeight, width, belowBlockHeight});
    keepPitchButton->setFrame({margin, 0, keepPitchButton->intrinsicContentSize().width, buttonHeight});
}

void VideoSpeedViewController::showMode(bool animated) {
    const bool isCurve = selectedPreset != CurvePreset::linear;
    slider->setHidden(isCurve);
    editor->setHidden(!isCurve);
    if (isCurve) editor->setPoints(clip().speedCurve.value_or(curvePoints(selectedPreset)));
    const auto resize = [&] {
        setPreferredContentSize(
            {preferredContentSize().width, topPad + (isCurve ? curveTopHeight : linearTopHeight) + belowBlockHeight});
    };
    if (!animated) return resize();
    UIView::animate(0.22, [&] {
        resize();
        if (view()->window()) view()->window()->layoutIfNeeded();
    });
}

void VideoSpeedViewController::showSlope() {
    presetCards.front()->setSlope((slider->value - 0.5) * -std::numbers::pi / 2);
}

void VideoSpeedViewController::updateKeepPitchButton() {
    const UIColor accent = UIColor::named(QStringLiteral("pellamAccent"));
    const UIColor color = keepPitchOn ? accent : UIColor::white();
    UIButtonConfiguration look = UIButtonConfiguration::plain();
    look.font = UIFont::system(12, UIFont::Weight::medium);
    look.foregroundColor = color;
    look.backgroundColor = color.withAlphaComponent(keepPitchOn ? 0.18 : 0.08);
    look.cornerRadius = 10;
    look.contentInsets = {7, 12, 7, 12};
    look.imagePadding = 7;
    look.minimumSize = {0, buttonHeight};
    keepPitchButton->setConfiguration(look);
    keepPitchButton->setTitle(localized(QStringLiteral("speed.keep_pitch.on")));
    keepPitchButton->setImage(
        UIImage::system(keepPitchOn ? QStringLiteral("waveform") : QStringLiteral("waveform.slash")));
    keepPitchButton->layer()->setBorderWidth(1);
    keepPitchButton->layer()->setBorderColor(keepPitchOn ? accent : UIColor::gray(1, 0.18));
}

// What a person does

void VideoSpeedViewController::speedChanging() {
    UIView::animate(0.12, [&] { showSlope(); });
}

void VideoSpeedViewController::speedCommitted() {
    model->setClipSpeed(clipIndex, speedAt(slider->value), keepPitchOn);
    showClipStart();
}

void VideoSpeedViewController::toggleKeepPitch() {
    keepPitchOn = !keepPitchOn;
    updateKeepPitchButton();
    UISelectionFeedbackGenerator().selectionChanged();
    model->setClipSpeed(clipIndex, speedAt(slider->value), keepPitchOn);
}

void VideoSpeedViewController::select(CurvePreset preset) {
    UISelectionFeedbackGenerator().selectionChanged();
    const CurvePreset former = std::exchange(selectedPreset, preset);
    presetCards[std::size_t(former)]->setSelected(false);
    presetCards[std::size_t(preset)]->setSelected(true);
    // The chosen curve once more: it is as it was offered.
    if (preset != CurvePreset::linear)
        model->setClipSpeedCurve(clipIndex, curvePoints(preset), rawValue(preset));
    else if (former != CurvePreset::linear)
        model->setClipSpeedCurve(clipIndex, {}, {});
    showMode(true);
    showClipStart();
}

void VideoSpeedViewController::curveCommitted(const std::vector<SpeedCurvePoint>& points) {
    model->setClipSpeedCurve(clipIndex, points, rawValue(selectedPreset));
    showClipStart();
}

void VideoSpeedViewController::showClipStart() {
    model->currentTime = std::max(model->clipStartTimes()[std::size_t(clipIndex)], CMTime(1, 1000));
}
