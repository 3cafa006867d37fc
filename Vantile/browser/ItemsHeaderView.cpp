#include "Vantile/browser/ItemsHeaderView.h"

#include "Vantile/toolbars/base/SegmentedCollectionView.h"

#include <algorithm>

namespace {

constexpr double rowHeight = 78, stripHeight = 44, gap = 8, margin = 16;

} // namespace

ItemsHeaderView::ItemsHeaderView(const std::vector<CreateNewEntry>& entries)
    : projectsView(make<ProjectsView>(entries))
    , segmentedView(make<SegmentedCollectionView>()) {
    addSubview(projectsView);
    addSubview(segmentedView);
    segmentedView->setHideBackground(true);
    segmentedView->itemSelected = [this](int index) {
        if (filterSelected) filterSelected(filters[std::size_t(index)]);
    };
}

void ItemsHeaderView::updateSegments(const std::vector<FilterItem>& next, const std::optional<FilterItem>& selected) {
    if (next != filters) {
        filters = next;
        QStringList titles;
        for (const FilterItem& filter : filters)
            titles.append(filter.title());
        segmentedView->setAvailableItems(titles);
        segmentedView->setHidden(filters.empty());
        invalidateIntrinsicContentSize();
    }
    if (!selected) return;
    const auto found = std::ranges::find(filters, *selected);
    if (found != filters.end()) segmentedView->selectItem(int(found - filters.begin()), false);
}

CGSize ItemsHeaderView::intrinsicContentSize() const {
    return {noIntrinsicMetric, filters.empty() ? rowHeight : rowHeight + gap + stripHeight};
}

void ItemsHeaderView::layoutSubviews() {
    const double width = bounds().width();
    projectsView->setFrame({margin, 0, width - 2 * margin, rowHeight});
    segmentedView->setFrame({0, rowHeight + gap, width, stripHeight});
}
