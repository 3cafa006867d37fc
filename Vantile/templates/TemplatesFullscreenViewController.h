#pragma once

#include "Vantile/templates/OldTemplatesModels.h"
#include "Vantile/templates/TemplateUse.h"
#include "platform/ui/UICollectionView.h"
#include "platform/ui/UIViewController.h"

class GradientView;
class ToastView;
class UILabel;

// The templates of a tag or gallery of the older feed: one after the other in large, or as a grid. A tap changes from
// one to the other.
class TemplatesFullscreenViewController final : public UIViewController,
                                                public UICollectionViewDataSource,
                                                public UICollectionViewDelegate {
public:
    TemplatesFullscreenViewController(const BaseModel& row, std::optional<int> selected,
                                      OpenTemplateProject openProject);
    ~TemplatesFullscreenViewController() override;

    bool isFullscreen = true;

    void viewDidLayoutSubviews() override;
    bool keyPressed(const UIKey& key) override;

    int numberOfItems(UICollectionView&, int section) override;
    Ref<UICollectionViewCell> cellForItem(UICollectionView& list, IndexPath item) override;
    void didSelectItem(UICollectionView&, IndexPath item) override;
    void willDisplayCell(UICollectionView&, UICollectionViewCell&, IndexPath item) override;
    CGPoint targetContentOffset(UICollectionView&, CGPoint proposed) override;
    void scrollViewWillEndDragging(UIScrollView&, CGPoint velocity, CGPoint& target) override;

protected:
    void viewDidLoad() override;

private:
    void addBars();
    void updateFullscreenMode();
    void select(std::optional<int> item);
    double offsetOf(int item) const;

    void loadMoreProjects();
    void add(const std::vector<Ref<ProjectModel>>& page);

    void useSelectedTemplate();
    void download(const QUrl& address, const QUrl& file);
    Task<> open(QUrl file);

    BaseModel row;
    std::optional<int> selected;
    const OpenTemplateProject openProject;
    const Ref<UICollectionViewFlowLayout> layout;
    Ref<UICollectionView> collectionView;
    Ref<GradientView> editProjectView;
    bool isAllDataDisplayed = false;
    bool isUpdating = false;
    bool isOpening = false;
};
