// The catalogue within the editor: a panel to choose from, the sheet with everything that can be added, and the small
// things beside them.

#include "Vantile/browser/ItemsListViewController.h"
#include "Vantile/catalogue/CollectionItemCell.h"
#include "Vantile/catalogue/FavoritesViewController.h"
#include "Vantile/catalogue/ItemImageCell.h"
#include "Vantile/catalogue/ItemsView.h"
#include "Vantile/catalogue/PickerViewController.h"
#include "Vantile/catalogue/SimpleItemCell.h"
#include "Vantile/catalogue/model/BackgroundPackModel.h"
#include "Vantile/catalogue/model/FavoritesManager.h"
#include "Vantile/catalogue/model/ItemType.h"
#include "Vantile/catalogue/model/ItemsManager.h"
#include "Vantile/catalogue/model/StickerPackModel.h"
#include "Vantile/toolbars/AlignmentView.h"
#include "Vantile/toolbars/base/ToolbarHeaderView.h"
#include "platform/foundation/UserDefaults.h"
#include "platform/ui/UINavigationController.h"
#include "platform/ui/UISegmentedControl.h"
#include "tests/browser/MainScreen.h"

using namespace Qt::StringLiterals;

namespace {

// Builds the panel by hand as it stands in the editor and leads a search through three filters.
// The text typed into the search stays while the filter changes, so the results go from one to
// none and back.
TEST(ItemsPanel, FilterAndSearchTogetherLeadToAFont) {
    const TemporaryHome home;
    CatalogueScreen screen;
    const auto page = make<UIViewController>();
    screen.window().setRootViewController(page);
    // The panel covers the lowest 390 of a page 844 high. Inside it the header takes 68 and the
    // items the other 322.
    const auto panel = make<UIView>(CGRect(0, 454, 390, 390));
    panel->setBackgroundColor(UIColor::named(u"toolbarBackgroundColor"_s));
    panel->setClipsToBounds(true);
    page->view()->addSubview(panel);
    const auto items = make<ItemsView>();
    const auto header = make<ToolbarHeaderView>();
    items->setFrame({0, 68, 390, 322});
    header->setFrame({0, 0, 390, 68});
    panel->addSubview(items);
    panel->addSubview(header);
    // The header is handed over before it is configured, and the items are loaded last.
    items->setHeaderView(header);
    items->configureHeader();
    items->loadItems(ItemType::text, false);
    QString chosen;
    items->itemChanged = [&](const Ref<ItemModel>& item) { chosen = item->id; };
    screen.settle();
    screen.save("panel-items");
    EXPECT_TRUE(screen.shows(u"Marck Script"_s));
    EXPECT_FALSE(screen.shows(u"Chalk"_s)) << "begins with fonts for typing";

    const auto choose = [&](const char* filter) {
        screen.tap("line.3.horizontal.decrease");
        screen.wait(0.5);
        screen.tap(filter);
        screen.wait(0.5);
    };
    // Chalk is not among the fonts shown at the start, so without this the search would find
    // nothing.
    choose("All");
    screen.tap("Search");
    // Capitals and only part of the name, to show that neither keeps "Chalk" from being found.
    screen.type(u"CHAL"_s);
    screen.settle();
    EXPECT_EQ(items->searchedItems().size(), 1u);
    choose("Handwritten");
    EXPECT_EQ(items->searchedItems().size(), 0u) << "chalk is no handwriting";
    choose("All");
    screen.tap("Chalk");
    EXPECT_EQ(chosen, u"Chalk"_s);
}

struct Editor final : Object, NodePickerViewDelegate {
    QStringList log;
    Ref<UIViewController> page = make<UIViewController>();
    // Whatever arrives while the page still presents the sheet is marked as too early. The
    // comparison at the end of the test then fails on the marked word, so order and timing are
    // checked at once.
    void note(const QString& what) { log << (page->presentedViewController() ? what + u" too early"_s : what); }
    void nodePickerDidSelectCalendar() override { note(u"calendar"_s); }
    void nodePickerDidSelectComponents(const QString& category) override { note(category); }
    // A null model stands for the backdrops as a whole, a real one for a single background.
    void nodePickerDidSelectBackgrounds(const Ref<BackgroundModel>& chosen) override {
        note(chosen ? chosen->backgroundId : u"backgrounds"_s);
    }
    void nodePickerDidSelectFonts() override { note(u"fonts"_s); }
};

TEST(PickerSheet, GoesBeforeWhatWasChosenComes) {
    const TemporaryHome home;
    CatalogueScreen screen;
    const auto editor = make<Editor>();
    screen.window().setRootViewController(editor->page);
    // Each choice closes the sheet, so every round needs a new one. The waits let it come up fully
    // and load its pictures before the next tap.
    const auto open = [&](bool all) {
        const auto sheet = make<PickerViewController>(all);
        sheet->delegate = editor;
        editor->page->present(sheet, true);
        screen.wait(1);
        screen.settle();
    };
    open(true);
    screen.save("picker-sheet");
    screen.tap("Calendar");
    screen.wait(1);
    using Place = ScreenDriver::Place;
    // The last choice goes by position, as a single background is meant: the first one of the
    // first pack, according to the expected log.
    for (const Place& choice : {Place("Text styles"), Place("Backdrops"), Place(48, 760)}) {
        open(true);
        screen.tap(choice);
        screen.wait(1);
    }
    open(false);
    screen.save("picker-sheet-short");
    EXPECT_FALSE(screen.shows(u"Calendar"_s));
    screen.tap("Text");
    screen.wait(1);
    EXPECT_EQ(editor->log,
              (QStringList{u"calendar"_s, u"fonts_styles"_s, u"backgrounds"_s,
                           ItemsManager::shared()->items->backgrounds[0]->backgrounds[0]->backgroundId, u"fonts"_s}));
}

// Plays the download by hand: the test sets the flags of the item and calls its handler, as no
// server is involved. The tap on the cloud makes the cell wait, a failure must not open anything,
// and success must open the item once, even when it is reported twice.
TEST(ItemCells, OpenOnceWhatAPersonWaitedFor) {
    const TemporaryHome home;
    CatalogueScreen screen;
    const auto item = make<StickerPackModel>(u"far"_s);
    item->nameEn = item->name = u"Far away"_s;
    item->isDownloaded = item->isInitialyDownloaded = false;
    const auto cell = make<SimpleItemCell>();
    cell->setFrame({20, 100, 176, 100});
    screen.window().addSubview(cell);
    int opened = 0;
    // The item and the handler for opening are set before the cell is configured from them.
    cell->currentItem = item;
    cell->itemPressed = [&](const Ref<ItemModel>&) { ++opened; };
    cell->configureForCurrentItem();
    screen.tap("cloud.download");
    const auto report = [&](bool isDownloading, bool isDownloaded) {
        item->isDownloading = isDownloading;
        item->isDownloaded = isDownloaded;
        item->isInitialyDownloaded = true;
        // A copy is called and not the member, so the function that runs stays alive even if the
        // cell assigns another one meanwhile.
        const auto handler = item->downloadingStateUpdateHandler;
        handler();
    };
    item->currentDownloadingProgress = 40;
    report(true, false);
    screen.wait(1);
    screen.save("item-downloading");
    report(false, false);
    EXPECT_EQ(opened, 0) << "the download has failed";
    EXPECT_TRUE(screen.shows(u"cloud.download"_s)) << "it can be tried again";
    // The second report is the same as the first and must not open the item again, so the count
    // stays at 1.
    report(false, true);
    report(false, true);
    EXPECT_EQ(opened, 1);
    EXPECT_TRUE(screen.shows(u"heart"_s));
    EXPECT_FALSE(screen.shows(u"cloud.download"_s));
}

TEST(ItemCells, TheBackgroundThatWasTappedOpensWhenItsPackIsHere) {
    const TemporaryHome home;
    CatalogueScreen screen;
    // This pack belongs to the catalogue that CatalogueScreen made and drops again, so changing
    // its flags does not reach other tests.
    const auto pack = ItemsManager::shared()->items->backgrounds.front();
    // The pack and its backgrounds carry flags of their own, which have to agree.
    const auto say = [&](bool isDownloaded) {
        pack->isDownloaded = isDownloaded;
        for (const auto& background : pack->backgrounds)
            background->isDownloaded = isDownloaded;
    };
    say(false);
    const auto cell = make<CollectionItemCell>();
    cell->setFrame({0, 100, 390, 216});
    screen.window().addSubview(cell);
    QStringList opened;
    cell->currentItem = pack;
    cell->itemPressed = [&](const Ref<ItemModel>& item) { opened << item->itemKey(); };
    cell->configureForCurrentItem();
    screen.settle();
    const QString third = pack->backgrounds[2]->itemKey();
    // The row is moved 80 to the left before the tap, so the tap also shows that the cell answers
    // where the background stands now.
    screen.drag(screen.place(third), {-80, 0});
    screen.wait(1);
    EXPECT_LT(screen.place(third).x, 200) << "the others can be looked at meanwhile";
    screen.tap(third);
    EXPECT_EQ(opened, QStringList());
    say(true);
    // It puts another one in its place.
    const auto handler = pack->downloadingStateUpdateHandler;
    handler();
    // What opens is the tapped background, not the pack and not the first of the row.
    EXPECT_EQ(opened, QStringList{third});
}

TEST(ItemCells, AHeartIsHitInItsCornerOnly) {
    const TemporaryHome home;
    CatalogueScreen screen;
    const auto cell = make<ItemImageCell>();
    cell->setFrame({100, 100, 76, 76});
    cell->show(ItemsManager::shared()->items->backgrounds[0]->backgrounds[0]);
    screen.window().addSubview(cell);
    const auto hearts = [] { return FavoritesManager::favoriteFontNames().size(); };
    const std::size_t before = hearts();
    // The cell reaches from 100 to 176 both ways. These are its middle, its lower left and its
    // upper right corner, none of which may change the favorites. The heart is hit at 172, 172,
    // just inside the lower right corner.
    for (const CGPoint beside : {CGPoint(138, 138), CGPoint(110, 166), CGPoint(166, 110)})
        screen.tap(beside);
    EXPECT_EQ(hearts(), before);
    screen.tap({172, 172});
    EXPECT_EQ(hearts(), before + 1);
}

// Needs neither a home nor the catalogue, so a plain ScreenDriver is enough.
TEST(Alignment, IsChosenBesideTheCaseOfTheLetters) {
    ScreenDriver screen;
    const auto view = make<AlignmentView>(CGRect(16, 100, 358, 44));
    screen.window().addSubview(view);
    QList<int> alignments, cases;
    view->alignmentChanged = [&](NSTextAlignment alignment) { alignments << int(alignment); };
    view->textCaseChanged = [&](TextCase textCase) { cases << int(textCase); };
    screen.save("alignment");
    for (int i = 0; i < 3; ++i)
        screen.tap("textCase");
    // The case goes round: three taps report 1, 2 and then 0 again.
    EXPECT_EQ(cases, (QList<int>{1, 2, 0}));
    view->setCurrentAlignment(NSTextAlignment::natural);
    EXPECT_EQ(view->segmented->selectedSegmentIndex(), 1) << "there is no segment for it";
    screen.tap({290, 122});
    // Only the tap is in the list. Setting the alignment from code a moment ago has moved the
    // segment without calling the handler.
    EXPECT_EQ(alignments, QList<int>{3});
}

// Leads the older list with a host that only notes, then shows the favorites on a screen of their
// own. Items and entries must reach the host just as they do from the newer screen.
TEST(OlderMainScreen, ShowsTheSameCatalogueToTheSameHost) {
    const TemporaryHome home;
    UserDefaults::standard().set(3, u"launchCount"_s);
    FavoritesManager::setFavoriteFontNames({u"Pacifico"_s});
    CatalogueScreen screen;
    const auto host = make<Host>();
    screen.window().setRootViewController(make<ItemsListViewController>(
        host, std::vector{CreateNewEntry::projects, CreateNewEntry::newProject, CreateNewEntry::captions}));
    screen.settle();
    screen.tap("Not now");
    screen.save("older-main");
    EXPECT_TRUE(screen.shows(u"Do you like Vantile?"_s));
    screen.tap("Fonts");
    screen.wait(0.5);
    screen.tap("Search");
    screen.type(u"mont"_s);
    screen.settle();
    screen.save("older-main-search");
    screen.tap("Montserrat");
    screen.tap("New project");
    screen.tap("Cancel");
    screen.wait(0.5);
    screen.drag({200, 600}, {0, -300});
    screen.wait(1);
    // What is readable after scrolling serves as the mark of the place. Going to the favorites and
    // back must give the same text, which it would not if the list began at its top again.
    const QString seen = screen.text();
    screen.tap("Favorites");
    screen.settle();
    screen.save("older-main-favorites");
    EXPECT_TRUE(screen.shows(u"Pacifico"_s));
    screen.tap("Fonts");
    screen.settle();
    EXPECT_EQ(screen.text(), seen) << "a person comes back to the same place";
    EXPECT_EQ(host->log, (QStringList{u"Montserrat"_s, u"project"_s}));

    // The same favorites once more, without the list around them.
    const auto favorites = make<FavoritesViewController>();
    screen.window().setRootViewController(make<UINavigationController>(favorites));
    screen.settle();
    screen.save("older-favorites");
    EXPECT_TRUE(screen.shows(u"Pacifico"_s));
}

} // namespace
