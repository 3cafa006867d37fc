#pragma once

#include "Vantile/video/ClipPaceViewController.h"
#include "Vantile/video/model/CurveSpeedPreset.h"

class BigSlider;
class CurvePresetCard;
class EditorModel;
class SpeedCurveEditorView;
class QuickValues;
class UIButton;
class UILabel;
class UIScrollView;
class VideoItem;

// How fast a clip plays: at one speed, or along a curve that a person chooses and bends. Each change is the page's at
// once, which then goes to the start of the clip. In a panel that stays, all of it stands below each other.
class VideoSpeedViewController final : public ClipPaceViewController {
public:
    VideoSpeedViewController(const Ref<EditorModel>& model, int clipIndex);
    ~VideoSpeedViewController() override;

    // With a steady speed, which takes less room.
    static constexpr double linearHeight = 290;

    void viewDidLayoutSubviews() override;

protected:
    void viewDidLoad() override;

private:
    // Looked up each time, since the clip may have moved.
    int clipIndex() const;
    void addSlider();
    void addPresets();
    void updateKeepPitchButton();
    void showMode(bool animated);
    void showSlope();

    void speedChanging();
    void speedCommitted();
    void toggleKeepPitch();
    void select(CurvePreset preset);
    void curveCommitted(const std::vector<SpeedCurvePoint>& points);
    void showClipStart();

    const Ref<EditorModel> model;
    const Ref<VideoItem> clip;
    bool keepPitchOn;
    CurvePreset selectedPreset = CurvePreset::linear;

    void layOutPanel();
    void setSpeed(double speed);

    const Ref<UIScrollView> contents;
    const Ref<QuickValues> quickSpeeds;
    const Ref<UIView> topSlot;
    const Ref<BigSlider> slider;
    const Ref<SpeedCurveEditorView> editor;
    const Ref<UIButton> keepPitchButton;
    // In the order of the presets.
    std::vector<Ref<CurvePresetCard>> presetCards;
    const Ref<UILabel> curveTitle;
    const Ref<UIScrollView> presets;
    // All but the slot above them.
    const Ref<UIView> lowerPart;
};
