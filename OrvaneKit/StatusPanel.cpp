/*
 * Builds a square pane of blurred glass with an animation and perhaps a caption, and plays it once
 * the panel is in a window. The constructor lays out everything but leaves the pane transparent.
 * didMoveToWindow fades it in and lets it grow, and play follows at once or after the delay of the
 * design. The two caption functions make and style labels that fit the panel.
 */
#include "OrvaneKit/StatusPanel.h"

#include "OrvaneKit/KitResources.h"
#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/Localized.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UIVisualEffectView.h"

namespace {

constexpr double cornerRadius = 12, grownScale = 1.05, appearDuration = 0.25;
constexpr double captionMargin = 16, sideMargin = 8, liftByCaption = 15;

} // namespace

StatusPanel::StatusPanel(const StatusPanelDesign& design, const Ref<UILabel>& caption,
                         std::function<void(bool)> completion)
    : UIView({0, 0, design.side, design.side})
    , design(design)
    , pane(make<UIVisualEffectView>(UIBlurEffect{UIBlurEffect::Style::prominent}))
    , animation(make<AnimationView>(design.animation))
    , completion(std::move(completion)) {
    pane->setFrame(bounds());
    pane->layer()->setCornerRadius(cornerRadius);
    pane->setClipsToBounds(true);
    pane->setAlpha(0);
    addSubview(pane);

    const double side = caption ? design.animationSide : design.animationSideAlone;
    // With a side of 200, a caption and a drawing of 230, the drawing stands at -15 across and -30
    // down. It reaches over the pane, which clips it.
    const double top = (design.side - side) / 2 - (caption ? liftByCaption : 0);
    animation->setFrame({(design.side - side) / 2, top, side, side});
    pane->addSubview(animation);
    if (!caption) return;
    caption->pin(Anchor::left, sideMargin);
    // Right and bottom offsets are negative because they lead inwards, against the axes.
    caption->pin(Anchor::right, -sideMargin);
    caption->pin(Anchor::bottom, -captionMargin);
    pane->addSubview(caption);
}

void StatusPanel::didMoveToWindow() {
    // Leaving a window calls this too, and then there is nothing to start.
    if (!window()) return;
    animate(appearDuration, [&] {
        pane->setAlpha(1);
        pane->setTransform(CGAffineTransform::scale(grownScale, grownScale));
    });
    if (design.delay == 0) return play();
    // Held weakly, so the wait does not keep a panel alive that has been taken away.
    DispatchQueue::main().asyncAfter(design.delay, weakly(this, [](StatusPanel& self) { self.play(); }));
}

void StatusPanel::play() {
    // The exchange empties the member, so the completion goes to one animation only. A panel that
    // enters a window again plays without it.
    animation->play(design.loop, design.frames, std::exchange(completion, nullptr));
}

Ref<UILabel> statusCaption(const QString& text, const std::optional<UIColor>& textColor, double letterSpacing) {
    if (text.isEmpty()) return nullptr;
    const auto caption = make<UILabel>();
    caption->setAttributedText(NSAttributedString(localized(text), {.kern = letterSpacing}));
    styleStatusCaption(*caption, textColor);
    return caption;
}

void styleStatusCaption(UILabel& caption, const std::optional<UIColor>& textColor) {
    caption.setTextColor(textColor.value_or(textMy()));
    caption.setFont(UIFont::system(18, UIFont::Weight::medium, UIFont::Design::rounded));
    caption.setTextAlignment(NSTextAlignment::center);
    // A text too wide for the side margins is set smaller.
    caption.setAdjustsFontSizeToFitWidth(true);
}
