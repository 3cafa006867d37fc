#pragma once

#include "Vantile/video/ComponentsViewDelegate.h"
#include "Vantile/video/KeyStop.h"
#include "platform/ui/UIImageView.h"

class UILabel;

// The frame around the marked clip of a timeline, with an end to hold at each side. What is between them gets the
// touches itself.
class ClipMarkView final : public UIView {
public:
    ClipMarkView();

    PullViewPosition endAt(CGPoint point) const;
    // Which the Tab key has reached.
    PullViewPosition endWithKeys() const;
    // The end in somebody's hand, and how long the clip is meanwhile.
    void setPulled(PullViewPosition end, double seconds = 0);

    bool pointInside(CGPoint point) const override { return endAt(point) != PullViewPosition::none; }
    void layoutSubviews() override;

private:
    // A short clip has them outside, so that there is still something of it to be seen and held.
    bool hasRoom() const;

    const Ref<UIView> frameView;
    const Ref<KeyStop<UIImageView>> startView, endView;
    const Ref<UILabel> lengthLabel;
};
