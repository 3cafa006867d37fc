#pragma once

#include "Vantile/templates/OldTemplatesModels.h"
#include "platform/ui/UICollectionView.h"
#include "platform/ui/UITableViewCell.h"

class RemoteImageView;
class UIButton;
class UILabel;

// The preview of a template.
class TemplateCell final : public UICollectionViewCell {
public:
    TemplateCell();
    // Without a server that has its picture, the cell stays as it is.
    void configure(const ProjectModel& project);

private:
    const Ref<RemoteImageView> imageView;
};

// A row of the older feed: the templates of a tag or gallery under its title.
class HorizontalScrollCell final : public UITableViewCell,
                                   public UICollectionViewDataSource,
                                   public UICollectionViewDelegate {
public:
    HorizontalScrollCell();

    const Ref<UICollectionView> collectionView;
    std::function<void(IndexPath item)> actionHandler;
    std::function<void()> headerActionHandler;

    void configure(const BaseModel& model);

    int numberOfItems(UICollectionView&, int section) override;
    Ref<UICollectionViewCell> cellForItem(UICollectionView& list, IndexPath item) override;
    CGSize sizeForItem(UICollectionView&, const UICollectionViewFlowLayout&, IndexPath item) override;
    void didSelectItem(UICollectionView&, IndexPath item) override;

private:
    void openAuthorPage();

    const Ref<UILabel> headerTitleLabel;
    const Ref<UIButton> authorButton;
    BaseModel model;
    std::vector<Ref<ProjectModel>> data;
};
