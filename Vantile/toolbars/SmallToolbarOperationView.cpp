#include "Vantile/toolbars/SmallToolbarOperationView.h"

#include "PellamComponents/SmallSlider.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/FilterBasicInfo.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/toolbars/SmallToolbarCell.h"
#include "Vantile/toolbars/SmallToolbarCollectionView.h"
#include "Vantile/toolbars/SmallToolbarSliderView.h"
#include "Vantile/toolbars/base/SmallToolbarAction.h"
#include "Vantile/toolbars/changeInOneStep.h"

SmallToolbarOperationView::SmallToolbarOperationView(const Ref<EditorPreviewModel>& element, FilterType type)
    : type(type) {
    model = element;
    const std::vector<Ref<FilterBasicInfo>> effects = offeredEffects(type);
    const auto strip = make<SmallToolbarCollectionView>(
        std::vector<SmallToolbarCollectionView::Item>(effects.begin(), effects.end()), element->thumbnailImage());
    strip->toolbarActionCell->setAction(make<SmallToolbarAction>(
        SmallToolbarType::settings, weakly(this, [](SmallToolbarOperationView& self) { self.showValueSlider(); })));
    // The strength stays.
    strip->handler = weakly(this, [effects](SmallToolbarOperationView& self, int row) {
        const Ref<ItemAdditionalInfo> settings = self.settings();
        const Ref<FilterBasicInfo> current = currentEffect(*settings, self.type);
        const FilterBasicInfo& next = *effects[std::size_t(row)];
        if (next.isSameKind(*current)) return;
        changeInOneStep(*self.model, [&] { setEffect(*settings, next, self.type, current->value()); });
    });
    subscription = followEffect(*settings(), type,
                                weakly(this, [strip = Weak<SmallToolbarCollectionView>(strip)](
                                                 SmallToolbarOperationView& self, const Ref<FilterBasicInfo>& effect) {
                                    self.setTitle(effect->tipText());
                                    if (const auto shown = strip.lock()) shown->select(effect);
                                }));
    showStep(strip);
}

SmallToolbarOperationView::~SmallToolbarOperationView() = default;

Ref<ItemAdditionalInfo> SmallToolbarOperationView::settings() const {
    return as<EditorPreviewModel>(model)->additionalInfo;
}

void SmallToolbarOperationView::showValueSlider() {
    const auto panel = make<SmallToolbarSliderView>();
    panel->following = followEffect(
        *settings(), type,
        weakly(panel.get(), [](auto& self, const Ref<FilterBasicInfo>& effect) { self.show(effect->value()); }));
    panel->model = model;
    panel->toolbarActionCell->setAction(make<SmallToolbarAction>(SmallToolbarType::settings));
    panel->handler = weakly(this, [](SmallToolbarOperationView& self, double value) {
        const Ref<ItemAdditionalInfo> settings = self.settings();
        setEffect(*settings, *currentEffect(*settings, self.type), self.type, value);
    });
    showStep(panel);
}
