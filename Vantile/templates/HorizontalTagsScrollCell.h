#pragma once

#include "Vantile/templates/OldTemplatesModels.h"
#include "platform/ui/UICollectionView.h"
#include "platform/ui/UITableViewCell.h"

// A row of the older feed: tags in three lines, which become more while they are scrolled.
class HorizontalTagsScrollCell final : public UITableViewCell,
                                       public UICollectionViewDataSource,
                                       public UICollectionViewDelegate {
public:
    HorizontalTagsScrollCell();

    std::function<void(const Ref<OldTemplatesTagModel>&)> actionHandler;
    // New tags have come to the row.
    std::function<void()> onChange;

    void configure(const Ref<OldTemplatesTagHorizontalModel>& row);

    int numberOfItems(UICollectionView&, int section) override;
    Ref<UICollectionViewCell> cellForItem(UICollectionView& list, IndexPath item) override;
    void didSelectItem(UICollectionView&, IndexPath item) override;
    void willDisplayCell(UICollectionView&, UICollectionViewCell&, IndexPath item) override;

private:
    void loadMoreTags();
    void add(const Ref<OldTemplatesTagHorizontalModel>& to, const std::vector<Ref<OldTemplatesTagModel>>& tags);

    const Ref<UICollectionView> collectionView;
    Ref<OldTemplatesTagHorizontalModel> row;
    bool isAllDataDisplayed = false;
    bool isUpdating = false;
};
