#pragma once

#include "Vantile/templates/OldTemplatesModels.h"
#include "Vantile/templates/TemplateUse.h"
#include "platform/ui/UICollectionViewCell.h"
#include "platform/ui/UITableView.h"
#include "platform/ui/UIViewController.h"
#include "platform/ui/UIViewControllerTransitioning.h"

class TemplatesFullscreenViewController;

// The templates for older systems: the feed as rows of previews and tags. It is shown as it was last time, and loaded
// anew when the backend has a newer one.
class TemplatesViewController final : public UIViewController,
                                      public UITableViewDataSource,
                                      public UITableViewDelegate,
                                      public UIViewControllerTransitioningDelegate {
public:
    explicit TemplatesViewController(OpenTemplateProject openProject);
    ~TemplatesViewController() override;

    void viewWillAppear(bool animated) override;
    bool keyPressed(const UIKey& key) override;

    int numberOfRows(UITableView&, int section) override;
    Ref<UITableViewCell> cellForRow(UITableView& table, IndexPath row) override;
    double heightForRow(UITableView&, IndexPath row) override;
    void willDisplayCell(UITableView&, UITableViewCell&, IndexPath row) override;

    Ref<UIViewControllerAnimatedTransitioning> animatorForPresenting(UIViewController&) override;

protected:
    void viewDidLoad() override;

private:
    Task<> checkFeed();
    bool isStale(const FeedStatusModel& status) const;
    void loadMore();
    Task<> loadPage();
    void add(const std::vector<BaseModel>& page);
    void saveFeed() const;
    // While there is nothing else to see.
    void showProblem(const QString& message);

    void openTag(const Ref<OldTemplatesTagModel>& tag);
    void openTemplate(const BaseModel& row, const Ref<UICollectionViewCell>& cell, int item);
    void openRow(const BaseModel& row);
    void show(const Ref<TemplatesFullscreenViewController>& viewer);

    const OpenTemplateProject openProject;
    Ref<UITableView> tableView;
    Ref<UIViewController> problem;
    Ref<UICollectionViewCell> selectedCell;
    const Ref<FeedModel> feedModel;
    Ref<FeedStatusModel> feedStatus;
    bool hasAddress = false; // of a backend that answers
    bool invalidateCache = false;
    bool isUpdating = false;
    bool isAllDataDisplayed = false;
};
