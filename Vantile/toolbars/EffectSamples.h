#pragma once

#include "platform/ui/ChoiceRow.h"
#include "platform/ui/UIControl.h"

class CenteredSelectionScroller;
class EffectCell;
class UIScrollView;

// Samples of effects, of which one is chosen: in a sheet a row that moves under a frame, in a panel beside the page as
// many as there is room for.
class EffectSamples final : public UIControl, public ChoiceRow {
public:
    EffectSamples();
    ~EffectSamples() override;

    // By a hand or a key. A row that moves chooses each sample on its way; `isMoving` until it `rests`.
    std::function<void(int index, bool isMoving)> chosen;
    std::function<void()> rests;

    void setSamples(std::vector<Ref<EffectCell>> samples);
    int selected() const { return index; }
    // Tells nobody.
    void select(int index);

    // Takes its place in the panel, so far below the usual one. Tells where the name of the chosen sample and its
    // strength stand.
    double placeIn(const UIView& panel, double below = 0);
    static constexpr double side = 114;

    void layoutSubviews() override;
    bool canBecomeFirstResponder() const override;
    bool keyPressed(const UIKey& key) override;

    std::vector<Ref<UIView>> accessibilityChoices() const override;
    int accessibilityChosen() const override { return index; }
    void chooseByName(int next) override { choose(next); }

private:
    void choose(int next);
    void layOutGrid();

    std::vector<Ref<EffectCell>> cells;
    int index = 0, columns = 1;
    const Ref<CenteredSelectionScroller> row;
    const Ref<UIScrollView> grid;
    const Ref<UIView> ring;
};
