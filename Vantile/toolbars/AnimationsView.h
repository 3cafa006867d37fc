#pragma once

#include "Vantile/toolbars/AnimationPreview.h"
#include "Vantile/toolbars/base/ToolbarView.h"
#include "platform/foundation/Token.h"

class BigSlider;
class EffectSamples;
class PreviewView;
class UILabel;
class UISegmentedControl;
struct AnimationKind;

// How an element comes, goes and moves in between, in a panel beside the page. Each choice is played there. On a page
// without a film nothing moves, and the panel says so.
class AnimationsView final : public ToolbarView {
public:
    AnimationsView(const Ref<PreviewView>& item, const Ref<EditorModel>& page);
    ~AnimationsView() override;

    int shownPart() const override;
    void showPart(int part) override;
    void layoutSubviews() override;

private:
    const AnimationKind& kind() const;
    void showKind();
    void showChosen();
    void choose(int index);
    void play();

    const Ref<PreviewView> item;
    const Ref<EditorModel> page;
    AnimationPreview preview;
    const Ref<UISegmentedControl> kinds;
    const Ref<BigSlider> duration;
    // Where there is no slider to bear it.
    const Ref<UILabel> name;
    const Ref<UILabel> note;
    const Ref<EffectSamples> samples;
    Token film;
};
