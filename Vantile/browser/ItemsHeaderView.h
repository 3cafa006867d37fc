#pragma once

#include "Vantile/browser/ProjectsView.h"
#include "Vantile/catalogue/FilterItem.h"

class SegmentedCollectionView;

// Stands above a list of the catalogue: ways to projects, and what the list can be narrowed to.
class ItemsHeaderView final : public UIView {
public:
    explicit ItemsHeaderView(const std::vector<CreateNewEntry>& entries);

    const Ref<ProjectsView> projectsView;
    const Ref<SegmentedCollectionView> segmentedView;
    std::function<void(const FilterItem&)> filterSelected;

    // Without filters the strip is gone.
    void updateSegments(const std::vector<FilterItem>& filters, const std::optional<FilterItem>& selected);

    CGSize intrinsicContentSize() const override;
    void layoutSubviews() override;

private:
    std::vector<FilterItem> filters;
};
