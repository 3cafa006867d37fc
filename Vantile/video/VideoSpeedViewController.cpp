#include "Vantile/video/VideoSpeedViewController.h"

#include "PellamComponents/BigSlider.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/items/VideoItem.h"
#include "Vantile/video/CurvePresetCard.h"
#include "Vantile/video/QuickValues.h"
#include "Vantile/video/SpeedCurveEditorView.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/NumberTexts.h"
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

using namespace Qt::StringLiterals;

namespace {

constexpr double topPad = 12, panelTop = 32, linearTopHeight = 96, curveTopHeight = 160, belowBlockHeight = 182;
constexpr double margin = 18, buttonHeight = 36, cardGap = 10;

// The slider's way from a tenth of the speed to ten times as much; the middle is as it was filmed.
constexpr double slowest = 0.1, range = 100;

double speedAt(double position) {
    return slowest * std::pow(range, std::clamp(position, 0.0, 1.0));
}

double positionOf(double speed) {
    return std::clamp(std::log(std::max(speed, slowest) / slowest) / std::log(range), 0.0, 1.0);
}

QString speedText(double speed) {
    return u'x' + decimalText(speed, speed < 1 ? 1 : 0);
}

std::vector<double> positions(std::initializer_list<double> speeds) {
    std::vector<double> all;
    std::ranges::transform(speeds, std::back_inserter(all), positionOf);
    return all;
}

} // namespace

VideoSpeedViewController::VideoSpeedViewController(const Ref<EditorModel>& model, int clipIndex)
    : model(model)
    , clip(model->videoClips.at(std::size_t(clipIndex)))
    , keepPitchOn(clip->keepPitch)
    , contents(make<UIScrollView>())
    , quickSpeeds(
          make<QuickValues>(std::vector<double>{0.5, 1, 2, 4}, speedText, [this](double speed) { setSpeed(speed); }))
    , topSlot(make<UIView>())
    , slider(make<BigSlider>())
    , editor(make<SpeedCurveEditorView>())
    , keepPitchButton(make<UIButton>())
    , curveTitle(make<UILabel>())
    , presets(make<UIScrollView>())
    , lowerPart(make<UIView>()) {
    if (clip->speedCurve)
        selectedPreset =
            fromRawValue<CurvePreset>(clip->speedCurvePresetID.value_or(QString())).value_or(CurvePreset::custom);
}

VideoSpeedViewController::~VideoSpeedViewController() = default;

int VideoSpeedViewController::clipIndex() const {
    return model->clipIndex(clip);
}

void VideoSpeedViewController::viewDidLoad() {
    const Ref<UIView> host = staysOpen ? Ref<UIView>(contents) : view();
    if (staysOpen) {
        view()->setBackgroundColor(UIColor::named(u"toolbarBackgroundColor"_s));
        view()->addSubview(contents);
        host->addSubview(quickSpeeds);
    }
    host->addSubview(topSlot);
    host->addSubview(lowerPart);
    addSlider();
    editor->setSourceDuration(clip->trimmedDuration().seconds());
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
    // In the panel it only follows the mark.
    if (!staysOpen) showClipStart();
}

void VideoSpeedViewController::addSlider() {
    slider->title = u"menu.speed"_s;
    slider->valueDescription =
        std::function<QString(double)>([](double position) { return u'x' + decimalText(speedAt(position), 2); });
    slider->additionalPoints = positions({0.25, 0.5, 1, 2, 4});
    slider->quickValues = positions({0.5, 1, 2, 4});
    // Typed in percent of the speed, since numbers are whole.
    slider->scale = {speedAt, positionOf};
    slider->valueMultiplier = 100;
    slider->value = positionOf(clip->speed);
    slider->addTarget(this, &VideoSpeedViewController::speedChanging, UIControlEvents::valueChanged);
    slider->addTarget(this, &VideoSpeedViewController::speedCommitted, UIControlEvents::editingDidEnd);
    topSlot->addSubview(slider);
}

void VideoSpeedViewController::addPresets() {
    curveTitle->setText(localized("speed.curve"));
    curveTitle->setFont(UIFont::system(13, UIFont::Weight::semibold));
    curveTitle->setTextColor(UIColor::gray(1, 0.7));
    lowerPart->addSubview(curveTitle);
    presets->showsHorizontalScrollIndicator = false;
    lowerPart->addSubview(presets);
    for (std::size_t i = 0; i < rawTextsOf<CurvePreset>.size(); ++i) {
        const auto card = make<CurvePresetCard>(CurvePreset(i));
        card->setSelected(CurvePreset(i) == selectedPreset);
        card->on(UIControlEvents::touchUpInside,
                 weakly(this, [i](VideoSpeedViewController& self) { self.select(CurvePreset(i)); }));
        presets->addSubview(card);
        presetCards.push_back(card);
    }
}

void VideoSpeedViewController::viewDidLayoutSubviews() {
    const double width = view()->bounds().width();
    const bool isCurve = selectedPreset != CurvePreset::linear;
    const double slotHeight = isCurve ? curveTopHeight : linearTopHeight;
    const double top = staysOpen ? panelTop : topPad;
    constexpr double titleTop = buttonHeight + 18, titleHeight = 16, cardsTop = titleTop + titleHeight + 8, cards = 80;
    topSlot->setFrame({topPad, top, width - 2 * topPad, slotHeight});
    slider->setFrame({4, 0, width - 2 * topPad - 8, linearTopHeight});
    editor->setFrame({0, 0, width - 2 * topPad, curveTopHeight});
    lowerPart->setFrame({0, top + slotHeight, width, belowBlockHeight});
    keepPitchButton->setFrame({margin, 0, keepPitchButton->intrinsicContentSize().width, buttonHeight});
    curveTitle->setFrame({margin, titleTop, 300, titleHeight});
    presets->setFrame({0, cardsTop, width, cards});
    if (staysOpen) return layOutPanel();
    double x = margin;
    for (const auto& card : presetCards) {
        const CGSize size = card->intrinsicContentSize();
        card->setFrame({x, 0, size.width, size.height});
        x += size.width + cardGap;
    }
    presets->setContentSize({x - cardGap + margin, cards});
}

// Four speeds below the slider, and the curves in rows of three.
void VideoSpeedViewController::layOutPanel() {
    constexpr int columns = 3;
    constexpr double quickGap = 18, rowGap = 14;
    const double width = view()->bounds().width(), column = (width - 2 * margin) / columns;
    const bool isCurve = selectedPreset != CurvePreset::linear;
    quickSpeeds->setHidden(isCurve);
    quickSpeeds->setFrame({margin, topSlot->frame().maxY(), width - 2 * margin, QuickValues::height});
    CGRect lower = lowerPart->frame();
    if (!isCurve) lower.origin.y = quickSpeeds->frame().maxY() + quickGap;
    double bottom = 0;
    for (std::size_t i = 0; i < presetCards.size(); ++i) {
        const double height = presetCards[i]->intrinsicContentSize().height;
        const CGRect place(margin + double(i % columns) * column, double(i / columns) * (height + rowGap), column,
                           height);
        presetCards[i]->setFrame(place);
        bottom = place.maxY();
    }
    presets->setFrame({0, presets->frame().minY(), width, bottom});
    presets->setContentSize({width, bottom});
    lower.size.height = presets->frame().maxY();
    lowerPart->setFrame(lower);
    contents->setFrame(view()->bounds());
    contents->setContentSize({width, lower.maxY() + margin});
}

void VideoSpeedViewController::showMode(bool animated) {
    const bool isCurve = selectedPreset != CurvePreset::linear;
    slider->setHidden(isCurve);
    editor->setHidden(!isCurve);
    if (isCurve) editor->setPoints(clip->speedCurve.value_or(curvePoints(selectedPreset)));
    quickSpeeds->show(isCurve ? 0 : clip->speed);
    const auto resize = [&] {
        if (staysOpen) return view()->setNeedsLayout();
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
    const UIColor accent = UIColor::named(u"pellamAccent"_s);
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
    keepPitchButton->setTitle(localized("speed.keep_pitch.on"));
    keepPitchButton->setImage(UIImage::system(keepPitchOn ? u"waveform"_s : u"waveform.slash"_s));
    keepPitchButton->layer()->setBorderWidth(1);
    keepPitchButton->layer()->setBorderColor(keepPitchOn ? accent : UIColor::gray(1, 0.18));
}

// What a person does

void VideoSpeedViewController::speedChanging() {
    UIView::animate(0.12, [&] { showSlope(); });
}

void VideoSpeedViewController::speedCommitted() {
    setSpeed(speedAt(slider->value));
}

void VideoSpeedViewController::setSpeed(double speed) {
    slider->value = positionOf(speed);
    showSlope();
    quickSpeeds->show(speed);
    change([&] { model->setClipSpeed(clipIndex(), speed, keepPitchOn); });
    showClipStart();
}

void VideoSpeedViewController::toggleKeepPitch() {
    keepPitchOn = !keepPitchOn;
    updateKeepPitchButton();
    // Its other picture may be wider.
    view()->setNeedsLayout();
    UISelectionFeedbackGenerator().selectionChanged();
    change([&] { model->setClipSpeed(clipIndex(), speedAt(slider->value), keepPitchOn); });
}

void VideoSpeedViewController::select(CurvePreset preset) {
    UISelectionFeedbackGenerator().selectionChanged();
    const CurvePreset former = std::exchange(selectedPreset, preset);
    presetCards[std::size_t(former)]->setSelected(false);
    presetCards[std::size_t(preset)]->setSelected(true);
    // The chosen curve once more: it is as it was offered.
    change([&] {
        if (preset != CurvePreset::linear)
            model->setClipSpeedCurve(clipIndex(), curvePoints(preset), rawValue(preset));
        else if (former != CurvePreset::linear)
            model->setClipSpeedCurve(clipIndex(), {}, {});
    });
    showMode(true);
    showClipStart();
}

void VideoSpeedViewController::curveCommitted(const std::vector<SpeedCurvePoint>& points) {
    change([&] { model->setClipSpeedCurve(clipIndex(), points, rawValue(selectedPreset)); });
    showClipStart();
}

void VideoSpeedViewController::showClipStart() {
    if (const auto range = model->clipTimeRange(clipIndex()))
        model->currentTime = std::max(CMTime::fromSeconds(range->start, 1000), CMTime(1, 1000));
}
