/*
 * Lists the tutorials as square cards in two columns and plays the film of the one that is
 * pressed. The collection view gets its items from TutorialsManager and its behaviour from three
 * functions: one fills a cell, one answers a press, one gives the size. playTutorial needs no
 * instance of this screen, so the settings use it for their cards as well.
 */
#include "Vantile/onboarding/TutorialsViewController.h"

#include "OrvaneKit/MyCollectionView.h"
#include "Vantile/app/AnalyticsProvider.h"
#include "Vantile/app/SheetHeader.h"
#include "Vantile/onboarding/TutorialCell.h"
#include "Vantile/onboarding/TutorialsManager.h"
#include "platform/screens/AVPlayerViewController.h"
#include "platform/ui/UINavigationController.h"

using namespace Qt::StringLiterals;

namespace {

constexpr double margin = 16, gap = 12, top = 104;

} // namespace

void TutorialsViewController::viewDidLoad() {
    view()->setBackgroundColor(UIColor::named(u"toolbarBackgroundColor"_s));
    addPushedSheetHeader(*this, "Tutorials", "tutorials.length",
                         weakly(this, [](TutorialsViewController& self) { self.goBack(); }));
    using Item = Ref<TutorialInfo>;
    const auto collectionView = make<MyCollectionView<Item, TutorialCell>>(
        TutorialsManager::shared()->tutorials,
        CollectionArrangement{.minimumLineSpacing = gap, .minimumItemSpacing = gap},
        [](const Item& item, TutorialCell& cell, IndexPath) { cell.setCurrentItem(item); },
        [self = Weak<TutorialsViewController>(this)](const Item& item, IndexPath) {
            // A press is reported even if there is no film to play.
            if (const auto screen = self.lock()) playTutorial(*screen, item->url);
            AnalyticsProvider::reportEvent("Tutorial", "Item Pressed", item->id);
        },
        [screen = Weak<UIView>(view())](const Item&) {
            // Two cards, the gap and both margins fill the width exactly: 400 gives (400 - 32 -
            // 12) / 2 = 178. The margins here have to match the content inset below, or two cards
            // no longer fit side by side.
            const double side = (screen.lock()->bounds().width() - 2 * margin - gap) / 2;
            return CGSize{side, side};
        });
    // No inset at the top, since the view itself begins 104 down, below the header.
    collectionView->setContentInset({0, margin, margin, margin});
    collectionView->pin(Anchor::left);
    collectionView->pin(Anchor::right);
    collectionView->pin(Anchor::top, top);
    collectionView->pin(Anchor::bottom);
    view()->addSubview(collectionView);
}

void TutorialsViewController::goBack() {
    // Within a stack this page is popped; standing alone it is dismissed instead.
    if (const auto stack = navigationController()) return stack->popViewController(true);
    dismiss(true);
}

void TutorialsViewController::playTutorial(UIViewController& from, const std::optional<QUrl>& url) {
    // A tutorial whose film is not there has no address, and the press then does nothing.
    if (!url) return;
    const auto screen = make<AVPlayerViewController>();
    screen->setPlayer(make<AVPlayer>(make<AVPlayerItem>(Ref<AVAsset>(make<AVURLAsset>(*url)))));
    // Playing starts when the player has finished appearing, so the beginning of the film is not
    // lost. The lambda holds the screen until then.
    from.present(screen, true, [screen] { screen->player()->play(); });
}
