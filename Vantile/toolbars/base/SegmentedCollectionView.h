#pragma once

#include "platform/ui/ChoiceRow.h"
#include "platform/ui/UIControl.h"
#include "platform/ui/WheelTarget.h"

using namespace Qt::StringLiterals;

class CADisplayLink;
class UILabel;
class UIPanGestureRecognizer;
class UIVisualEffectView;

// Titles that slide under a ring in the middle, like a wheel: a finger drags them, or taps on one. The chosen title
// always comes to the middle; the ring gives a little while it is held and beyond the ends. On a wide screen the ring
// moves instead, and the titles only as far as they have no room.
class SegmentedCollectionView final : public UIControl, public WheelTarget, public ChoiceRow {
public:
    explicit SegmentedCollectionView(const CGRect& frame = {});
    ~SegmentedCollectionView() override;

    const QStringList& availableItems() const { return titles; }
    void setAvailableItems(const QStringList& titles);
    // A person has chosen another one.
    std::function<void(int index)> itemSelected;

    int selectedIndex() const { return selected; }
    // Tells nobody. Nothing happens for an index that is not there.
    void selectItem(int index, bool animated);

    void setHideBackground(bool hides);
    double itemSpacing = 34;
    UIColor normalTextColor = UIColor::named(u"secondaryLabel"_s);
    UIColor selectedTextColor = UIColor::named(u"label"_s);
    // Of the finger's way for each item; without it the nearest title is chosen.
    std::optional<double> itemSwitchDistance = 50;

    void goOn(int entries) override;
    void layoutSubviews() override;
    bool yieldsToScrolling() const override { return false; }

    std::vector<Ref<UIView>> accessibilityChoices() const override;
    int accessibilityChosen() const override { return selected; }
    void chooseByName(int index) override { goOn(index - selected); }

private:
    // Where the middle of a title lies in the strip.
    double middleOf(int index) const;
    double wholeWidth() const;
    // Whether all of them have room.
    bool isStill() const;
    double placeInMiddle() const;
    double first() const { return middleOf(0); }
    double last() const { return middleOf(int(labels.size()) - 1); }

    void layOutStrip();
    void colorLabels();
    void sizeRing(bool animated);
    void place();

    void choose(int index);
    int indexFor(double strip) const;
    double beyondEnds(double inside, double finger) const;
    void panned(UIPanGestureRecognizer& recognizer);
    void releaseRing();
    void run();
    void step(const CADisplayLink& link);

    QStringList titles;
    std::vector<Ref<UILabel>> labels;
    std::vector<double> middles;
    const Ref<UIVisualEffectView> blurView;
    const Ref<UIView> selectionView, strip;

    int selected = 0;
    // The place of the strip that stands in the middle, and where it is going.
    double displayed = 0, target = 0;
    bool isCentred = false;
    CGSize known;
    Ref<CADisplayLink> link;
    double lastTime = 0;

    // While a finger holds the ring.
    double panBase = 0, anchor = 0;
    int panStart = 0, grabbed = 0;
    bool isGrabbing = false;
    // How far the ring still is from the middle, and which part of that is left.
    double releaseOffset = 0, releaseStrength = 0;
};
