#pragma once

#include "Vantile/items/FilterBasicInfo.h"
#include "Vantile/toolbars/base/ToolbarView.h"
#include "gradients/Gradient.h"

class BigSlider;
class EffectCell;
class EffectSamples;
class UIControl;
class UILabel;

// One family of effects: samples of the element's own picture, and the strength of the one that is on.
class FilterView final : public ToolbarView {
public:
    FilterView();
    ~FilterView() override;

    // A person has chosen an effect, another strength or another colour.
    std::function<void(const Ref<FilterBasicInfo>& filter, double value, const std::optional<UIColor>& color)>
        filterChanged;

    // The element wears its colour over the effects.
    void setFilters(std::vector<Ref<FilterBasicInfo>> filters, const Ref<UIImage>& contentImage,
                    const std::optional<Gradient>& tint = {});
    // Shows the element's own filter.
    void setCurrentFilter(const Ref<FilterBasicInfo>& filter);
    void layoutSubviews() override;

private:
    int indexOf(const FilterBasicInfo& filter) const;
    Ref<EffectCell> sampleOf(const Ref<FilterBasicInfo>& filter, const Ref<UIImage>& source,
                             const std::optional<Gradient>& tint) const;
    const Ref<FilterBasicInfo>& current() const;
    void configureSlider(const FilterBasicInfo& filter);
    void tell();
    void endChoosing();
    void showColorPicker();

    std::vector<Ref<FilterBasicInfo>> filters;
    // While the row moves. The effects on its way are one step of undo with the one on which it rests.
    bool isChoosing = false;
    std::optional<UIColor> color;
    const Ref<EffectSamples> samples;
    const Ref<BigSlider> slider;
    // Where there is no slider to bear the name.
    const Ref<UILabel> name;
    const Ref<UIControl> colorButton;
};
