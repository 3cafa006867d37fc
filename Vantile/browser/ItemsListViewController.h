#pragma once

#include "Vantile/browser/MainView.h"
#include "Vantile/catalogue/FilterItem.h"
#include "Vantile/catalogue/ItemsListType.h"
#include "platform/foundation/Token.h"
#include "platform/ui/UISearchBar.h"
#include "platform/ui/UIViewController.h"

#include <map>

class ItemsHeaderView;
class ItemsListView;
class ItemsTabBar;
class UIButton;
class UIImageView;
class UILabel;

// The older form of the main screen: large cards of the catalogue below a row of projects. Its host opens what a person
// chooses, as for the newer one.
class ItemsListViewController final : public UIViewController, public UISearchBarDelegate {
public:
    ItemsListViewController(const Weak<MainViewDelegate>& delegate, const std::vector<CreateNewEntry>& entries);
    ~ItemsListViewController() override;

    void viewWillAppear(bool animated) override;
    void viewDidLayoutSubviews() override;

protected:
    void viewDidLoad() override;

private:
    void makeEmptyView();
    void makeButtons();
    void followList();
    void show(ItemsListType type);
    void apply(const FilterItem& filter);
    void updateEmptyView(bool isEmpty);
    // A person who likes to come back is asked for a word, or where to look further.
    void updateCard();

    void searchBarTextDidBeginEditing(UISearchBar& bar) override;
    void searchBarTextDidChange(UISearchBar& bar, const QString& text) override;
    void searchBarCancelButtonClicked(UISearchBar& bar) override;

    const Weak<MainViewDelegate> delegate;
    const std::vector<CreateNewEntry> entries;
    Ref<UILabel> titleLabel, emptyTitleLabel, emptySubtitleLabel;
    Ref<UIImageView> emptyArrowImageView;
    Ref<UIView> emptyView;
    Ref<UIButton> settingsButton, addFontButton, card;
    Ref<UISearchBar> searchBar;
    Ref<ItemsHeaderView> headerView;
    Ref<ItemsListView> list;
    Ref<ItemsTabBar> tabBar;

    ItemsListType type = ItemsListType::colorFont;
    // Where the person was in each list.
    std::map<ItemsListType, CGPoint> listTypeOffset;
    Tokens subscriptions;
};
