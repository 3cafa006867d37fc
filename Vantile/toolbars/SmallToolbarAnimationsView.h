#pragma once

#include "Vantile/toolbars/AnimationPreview.h"
#include "Vantile/toolbars/SmallToolbarStepsView.h"
#include "platform/foundation/Token.h"

class PreviewView;
struct AnimationKind;

// Gives an element or a group its entrance, its exit and what it does in between. Each choice is played on the page.
class SmallToolbarAnimationsView final : public SmallToolbarStepsView {
public:
    SmallToolbarAnimationsView(const Ref<PreviewView>& previewView, const Ref<EditorModel>& page);
    ~SmallToolbarAnimationsView() override;

private:
    void showAnimations(const AnimationKind& kind);
    void showDurationSlider(const AnimationKind& kind);
    void play(const AnimationKind& kind);

    const Ref<PreviewView> previewView;
    AnimationPreview preview;
    Tokens subscriptions;
    // Of the row that is shown.
    Token selection;
};
