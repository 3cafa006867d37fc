#pragma once

#include "MaskableView/MaskableView.h"
#include "PellamComponents/FadingView.h"
#include "platform/ui/UICollectionView.h"
#include "platform/ui/UIViewController.h"

class BigSlider;
class UICollectionViewFlowLayout;

// The brush of the cut-out screen: its kind, its size and how much it does at once. It only reports; whoever opens it
// keeps the values. It stands in a bubble or in a panel.
class CutoutBrushSettingsViewController final : public UIViewController,
                                                public UICollectionViewDataSource,
                                                public UICollectionViewDelegate {
public:
    using BrushKind = MaskableView::BrushKind;

    CutoutBrushSettingsViewController(BrushKind kind, const UIColor& color, double size, double flow);

    void show(BrushKind kind, const UIColor& color, double size, double flow);

    std::function<void(BrushKind)> onBrushKind;
    std::function<void()> onRequestColorPicker;
    std::function<void(double)> onSize, onFlow;
    // The finger has let go of the size.
    std::function<void()> onSizeChosen;

    int numberOfItems(UICollectionView&, int section) override;
    Ref<UICollectionViewCell> cellForItem(UICollectionView& list, IndexPath item) override;
    void didSelectItem(UICollectionView& list, IndexPath item) override;
    void viewDidLayoutSubviews() override;

protected:
    void viewDidLoad() override;

private:
    Ref<BigSlider> slider(const char* title, double lowest, double highest, double value, double multiplier,
                          std::function<void(double)>& report);

    Ref<components::FadingCollectionView> strip;
    Ref<UICollectionViewFlowLayout> row;
    BrushKind kind;
    UIColor color;
    const double initialSize, initialFlow;
    Ref<BigSlider> sizeSlider, flowSlider;
};
