#pragma once

#include "Vantile/toolbars/ColorPanel.h"

class UISegmentedControl;

// The colour of an element: one's own, a plain one or a gradient; and how it mixes with what the element shows.
class ColorPickerView final : public ColorPanel, public UICollectionViewDataSource, public UICollectionViewDelegate {
public:
    ColorPickerView();

    std::function<void(const std::optional<Gradient>& color)> chosen;

    void setSupportsGradients(bool supports);
    // Whether the element knows blend modes at all.
    bool fontSupportsBlendmode = false;
    // What the element looks like in a colour, for the samples of blend modes.
    std::function<Ref<UIImage>(const Gradient& color)> preview;

    // With its blend mode.
    std::optional<Gradient> currentColor() const;
    // Tells nobody.
    void setCurrentColor(const std::optional<Gradient>& color);
    // Where it is among those that are shown: the next one may be wanted again.
    void markColor(const std::optional<Gradient>& color);
    // A colour that is taken back meanwhile.
    Token following;

    bool usesHeader() const override { return true; }
    void configureHeader() override;
    int shownPart() const override;
    void showPart(int part) override;
    void layoutSubviews() override;

    void colorChanged(const std::optional<Gradient>& color) override;

    int numberOfItems(UICollectionView&, int section) override;
    Ref<UICollectionViewCell> cellForItem(UICollectionView&, IndexPath item) override;
    CGSize sizeForItem(UICollectionView&, const UICollectionViewFlowLayout& layout, IndexPath item) override;
    void didSelectItem(UICollectionView&, IndexPath item) override;

private:
    void reloadSegments();
    void selectSegment(const std::optional<Gradient>& color);
    void reloadColors();
    void showFace();
    void showBlendMode(const std::optional<Gradient>& color);
    void updateBlendButton();
    void reloadBlendModes();
    void tell();

    const Ref<SmallColorPickerView> colorPicker;
    const Ref<UISegmentedControl> colorTypeControl;
    const Ref<UICollectionView> blendCollectionView;
    CGBlendMode blendMode = CGBlendMode::multiply;
    bool supportsGradients = true;
    // In place of the colours.
    bool showsBlendModes = false;
};
