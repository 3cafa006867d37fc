#include "Vantile/browser/ItemsListViewController.h"

#include "PellamFoundation/Setting.h"
#include "Vantile/app/ReviewPrompt.h"
#include "Vantile/browser/ItemsHeaderView.h"
#include "Vantile/browser/ItemsTabBar.h"
#include "Vantile/catalogue/ItemsListView.h"
#include "Vantile/onboarding/Reminders.h"
#include "platform/foundation/Analytics.h"
#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/OpenURL.h"
#include "platform/foundation/UserDefaults.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UIFeedbackGenerator.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UILabel.h"

#include <QUrl>

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr double margin = 16, titleHeight = 60, searchHeight = 36, cardHeight = 52, tabBarHeight = 68;
const QString rateUsCellPressed = u"rateUsCellPressed"_s;
const QString followUsCellPressed = u"followUsCellPressed"_s;

Ref<UILabel> centred(double size, UIFont::Weight weight) {
    const auto label = make<UILabel>();
    label->setFont(UIFont::system(size, weight));
    label->setTextAlignment(NSTextAlignment::center);
    label->setNumberOfLines(0);
    return label;
}

FilterItem startingFilter(ItemsListType type) {
    const bool hasBothKinds = type == ItemsListType::colorFont || type == ItemsListType::sticker;
    return hasBothKinds ? FilterItem::staticItems : FilterItem::all;
}

enum class Card { none, rate, follow };

Card cardToShow() {
    const UserDefaults& defaults = UserDefaults::standard();
    const qint64 launches = defaults.integer(u"launchCount"_s);
    const bool isAsked = defaults.bool_(u"dontLikeApp"_s) || defaults.integer(u"rateAppState"_s) != 0 ||
                         defaults.bool_(rateUsCellPressed);
    if (!isAsked) return launches > 2 ? Card::rate : Card::none;
    const bool hasPage = canOpenURL(QUrl(setting("VANTILE_SOCIAL")));
    return hasPage && launches >= 6 && !defaults.bool_(followUsCellPressed) ? Card::follow : Card::none;
}

} // namespace

ItemsListViewController::ItemsListViewController(const Weak<MainViewDelegate>& delegate,
                                                 const std::vector<CreateNewEntry>& entries)
    : delegate(delegate)
    , entries(entries) {}

ItemsListViewController::~ItemsListViewController() = default;

void ItemsListViewController::viewDidLoad() {
    view()->setBackgroundColor(UIColor::named(u"systemBackground"_s));
    titleLabel = make<UILabel>();
    titleLabel->setFont(UIFont::system(34, UIFont::Weight::medium));
    makeEmptyView();
    makeButtons();
    searchBar = make<UISearchBar>();
    searchBar->setPlaceholder(localized("fontList.search"));
    searchBar->delegate = this;
    headerView = make<ItemsHeaderView>(entries);
    headerView->projectsView->delegate = delegate;
    headerView->filterSelected = [this](const FilterItem& filter) {
        reportEvent(u"Search"_s, {{"Filter Used", filter.filterName().value_or(QString())}});
        apply(filter);
    };
    list = make<ItemsListView>(ItemsListLayout{
        .columns = 1, .itemHeight = 186, .packHeight = 266, .header = 8, .wideHeader = 8, .wideFooter = 90});
    list->delegate = delegate;
    tabBar = make<ItemsTabBar>(setting("VANTILE_TRIAL") == u"yes");
    tabBar->selected = [this](ItemsListType next) {
        UISelectionFeedbackGenerator().selectionChanged();
        show(next);
    };
    for (const Ref<UIView>& part : std::vector<Ref<UIView>>{list, emptyView, titleLabel, settingsButton, searchBar,
                                                            headerView, card, tabBar, addFontButton})
        view()->addSubview(part);
    followList();
    show(type);
    promptForPushPermission();
}

void ItemsListViewController::makeEmptyView() {
    emptyTitleLabel = centred(22, UIFont::Weight::semibold);
    emptySubtitleLabel = centred(15, UIFont::Weight::regular);
    emptySubtitleLabel->setTextColor(UIColor::named(u"secondaryLabel"_s));
    // Leads to the button that adds fonts.
    emptyArrowImageView = make<UIImageView>(UIImage::system(u"arrow.down.right"_s));
    emptyArrowImageView->setContentMode(UIViewContentMode::center);
    emptyArrowImageView->setTintColor(UIColor::named(u"secondaryLabel"_s));
    emptyView = make<UIView>();
    emptyView->addSubview(emptyArrowImageView);
    emptyView->addSubview(emptyTitleLabel);
    emptyView->addSubview(emptySubtitleLabel);
    emptyView->setUserInteractionEnabled(false);
}

void ItemsListViewController::makeButtons() {
    settingsButton = make<UIButton>(UIButtonConfiguration::barIcon());
    settingsButton->setImage(UIImage::named(u"settingsIcon"_s));
    settingsButton->setAccessibilityLabel(u"gear"_s);
    settingsButton->on(UIControlEvents::touchUpInside, [this] {
        if (const auto host = delegate.lock()) host->openSettings();
    });
    auto round = UIButtonConfiguration::floatingIcon();
    round.cornerRadius = 30;
    addFontButton = make<UIButton>(round);
    addFontButton->setImage(UIImage::named(u"listAddFont"_s));
    addFontButton->setAccessibilityLabel(u"mainview.add_font"_s);
    addFontButton->on(UIControlEvents::touchUpInside, [this] {
        if (const auto host = delegate.lock()) host->importFont();
    });
    card = make<UIButton>(UIButtonConfiguration::quiet());
}

// Heard before the list has stored it.
void ItemsListViewController::followList() {
    subscriptions.add(list->searchedItems.sink(
        weakly(this, [](ItemsListViewController& self, const auto& items) { self.updateEmptyView(items.empty()); })));
    subscriptions.add(
        list->availableFilters.sink(weakly(this, [](ItemsListViewController& self, const FilterItems& next) {
            std::vector<FilterItem> all = next.mainItems;
            all.insert(all.end(), next.otherItems.begin(), next.otherItems.end());
            self.headerView->updateSegments(all, startingFilter(self.list->type()));
        })));
}

void ItemsListViewController::viewWillAppear(bool) {
    list->reloadItems();
    updateCard();
}

void ItemsListViewController::show(ItemsListType next) {
    listTypeOffset[type] = list->contentOffset();
    type = next;
    list->setType(type);
    apply(startingFilter(type));
    titleLabel->setText(::title(type));
    tabBar->select(type, true);
    addFontButton->setHidden(type != ItemsListType::textFont);
    if (const auto former = listTypeOffset.find(type); former != listTypeOffset.end())
        list->setContentOffset(former->second);
}

void ItemsListViewController::apply(const FilterItem& filter) {
    list->setCurrentFilter(filter);
}

void ItemsListViewController::updateEmptyView(bool isEmpty) {
    const bool isFavorites = list->type() == ItemsListType::favorites,
               isFonts = list->type() == ItemsListType::textFont;
    const auto [title, subtitle] =
        isFavorites ? std::pair("fontList.empty_favorites_title", "fontList.empty_favorites_subtitle")
        : isFonts   ? std::pair("fontList.empty_myfonts_title", "fontList.empty_myfonts_subtitle")
                    : std::pair("fontList.empty_title", "fontList.empty_subtitle");
    emptyView->setHidden(!isEmpty);
    emptyArrowImageView->setHidden(!isFonts);
    emptyTitleLabel->setText(localized(QString::fromLatin1(title)));
    emptySubtitleLabel->setText(localized(QString::fromLatin1(subtitle)));
}

void ItemsListViewController::updateCard() {
    const Card kind = cardToShow();
    card->setHidden(kind == Card::none);
    view()->setNeedsLayout();
    if (kind == Card::none) return;
    const bool asks = kind == Card::rate;
    card->setImage(UIImage::system(asks ? u"heart"_s : u"person.2"_s));
    card->setTitle(localized(asks ? u"review.title"_s : u"main.follow"_s));
    card->on(UIControlEvents::touchUpInside, [this, asks] {
        UserDefaults::standard().set(true, asks ? rateUsCellPressed : followUsCellPressed);
        if (asks) {
            ReviewPrompt::ask();
        } else {
            openURL(QUrl(setting("VANTILE_SOCIAL")));
        }
        updateCard();
    });
}

void ItemsListViewController::searchBarTextDidBeginEditing(UISearchBar&) {
    reportEvent(u"Search"_s, {{"Used", "Items"}});
    searchBar->setShowsCancelButton(true, true);
}

void ItemsListViewController::searchBarTextDidChange(UISearchBar&, const QString& text) {
    list->setSearchText(text);
}

void ItemsListViewController::searchBarCancelButtonClicked(UISearchBar& bar) {
    bar.setText({});
    list->setSearchText({});
    bar.setShowsCancelButton(false, true);
    bar.resignFirstResponder();
}

void ItemsListViewController::viewDidLayoutSubviews() {
    const CGSize size = view()->bounds().size;
    const double inner = size.width - 2 * margin;
    titleLabel->setFrame({margin, 0, inner - 52, titleHeight});
    settingsButton->setFrame({size.width - margin - 44, 8, 44, 44});
    searchBar->setFrame({margin, titleHeight, inner, searchHeight});
    double y = titleHeight + searchHeight + 12;
    if (!card->isHidden()) {
        card->setFrame({margin, y, inner, cardHeight});
        y += cardHeight + 12;
    }
    const double header = headerView->intrinsicContentSize().height;
    headerView->setFrame({0, y, size.width, header});
    y += header;
    list->setFrame({0, y, size.width, size.height - y});
    emptyView->setFrame({margin, y + 60, inner, 160});
    emptyTitleLabel->setFrame({0, 0, inner, 64});
    emptySubtitleLabel->setFrame({24, 64, inner - 48, 60});
    emptyArrowImageView->setFrame({24, 132, inner - 48, 28});
    tabBar->setFrame({15, size.height - 15 - tabBarHeight, size.width - 30, tabBarHeight});
    addFontButton->setFrame({size.width - margin - 60, size.height - 15 - tabBarHeight - 8 - 60, 60, 60});
}
