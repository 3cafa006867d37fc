#pragma once

#include "Vantile/catalogue/ItemsListType.h"
#include "platform/ui/UIView.h"

// The lists of the catalogue side by side. A line moves below the one that is shown.
class ItemsTabBar final : public UIView {
public:
    // Red in a trial, so that nobody takes it for the real thing.
    explicit ItemsTabBar(bool isTrial = false);
    ~ItemsTabBar() override;

    std::function<void(ItemsListType)> selected;
    void select(ItemsListType type, bool animated);

    void layoutSubviews() override;

private:
    class Tab;
    CGRect indicatorFrame() const;

    std::vector<Ref<Tab>> tabs;
    const Ref<UIView> indicator;
    std::size_t current = 0;
};
