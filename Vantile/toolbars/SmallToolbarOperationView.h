#pragma once

#include "Vantile/toolbars/EffectFamily.h"
#include "Vantile/toolbars/SmallToolbarStepsView.h"

class EditorPreviewModel;

// Gives an element another effect, at a tap on a sample, and its strength.
class SmallToolbarOperationView final : public SmallToolbarStepsView {
public:
    using FilterType = EffectFamily;

    SmallToolbarOperationView(const Ref<EditorPreviewModel>& element, FilterType type);
    ~SmallToolbarOperationView() override;

private:
    Ref<ItemAdditionalInfo> settings() const;
    void showValueSlider();

    const FilterType type;
    Token subscription;
};
