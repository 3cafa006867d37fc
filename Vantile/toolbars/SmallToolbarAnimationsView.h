#pragma once

#include "Vantile/toolbars/SmallToolbarStepsView.h"
#include "platform/foundation/Token.h"

class PreviewView;

// Gives an element or a group its entrance, its exit and what it does in between.
class SmallToolbarAnimationsView final : public SmallToolbarStepsView {
public:
    explicit SmallToolbarAnimationsView(const Ref<PreviewView>& previewView);
    ~SmallToolbarAnimationsView() override;

private:
    struct Kind;

    void showAnimations(const Kind& kind);
    void showDurationSlider(const Kind& kind);

    const Ref<PreviewView> previewView;
    Tokens subscriptions;
    // Of the row that is shown.
    Token selection;
};
