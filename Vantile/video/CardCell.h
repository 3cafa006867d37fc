#pragma once

#include "platform/ui/UIView.h"

class UIImageView;
class UILabel;
class VideoItem;

// A clip as a card: its first picture, and how long it is seen.
class CardCell final : public UIView {
public:
    explicit CardCell(const Ref<VideoItem>& clip);

    const Ref<VideoItem> clip;

    // In seconds.
    void setDuration(double seconds);
    // The clip that the page shows has a ring, a marked one a white ring.
    void setHighlighted(bool isHighlighted);
    void setMarked(bool isMarked);
    // Carried by a finger.
    void setLifted(bool isLifted);
    // Ready to be carried. Neighbours are out of step.
    void setJiggling(bool isJiggling, int place);

    // Whether it shows how the clip begins now.
    bool hasPicture() const;
    // Reads one film at a time for all cards. `completion` is called in any case.
    void loadPicture(std::function<void()> completion);

    void layoutSubviews() override;

private:
    const Ref<UIImageView> imageView;
    const Ref<UILabel> durationLabel;
    // Where in the film the picture was taken.
    std::optional<double> shownStart;
    void showRing();
    bool highlighted = false, marked = false;
};
