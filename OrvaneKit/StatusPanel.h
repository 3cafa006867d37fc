#pragma once

#include "platform/animations/AnimationView.h"

class UILabel;

struct StatusPanelDesign {
    // The path of the drawing that moves.
    QString animation;
    double side;
    // Of the drawing, with a caption and alone.
    double animationSide, animationSideAlone;
    AnimationLoop loop = {};
    std::optional<AnimationFrames> frames = {};
    double delay = 0;
};

// A pane of glass with a drawing that moves, and perhaps a few words below it. It comes up when it gets into a window.
class StatusPanel : public UIView {
public:
    StatusPanel(const StatusPanelDesign& design, const Ref<UILabel>& caption,
                std::function<void(bool finished)> completion = {});

    void didMoveToWindow() override;

private:
    void play();

    const StatusPanelDesign design;
    const Ref<UIView> pane;
    const Ref<AnimationView> animation;
    std::function<void(bool)> completion;
};

// For a caption, whose text may be a key; none for an empty one.
Ref<UILabel> statusCaption(const QString& text, const std::optional<UIColor>& textColor, double letterSpacing);
void styleStatusCaption(UILabel& caption, const std::optional<UIColor>& textColor);
