/*
 * Lets closures stand in for the delegate and the data source of a collection view. One object
 * plays both parts and passes each call to the closure of the same purpose in `on`. Events go
 * through `tell`, which does nothing without a closure, and questions go through `ask`, which then
 * gives the fallback written beside it. `updateWithHandler` lets the caller fill in the closures
 * and loads the view anew, and `clearClosureDelegates` undoes this.
 */
#include "OrvaneKit/CollectionViewDelegate.h"

#include "OrvaneKit/DelegateWrapper.h"
#include "OrvaneKit/EditMenu.h"
#include "OrvaneKit/ScrollViewAnswers.h"
#include "platform/ui/UICollectionView.h"

namespace {

using Layout = UICollectionViewFlowLayout;

// The second argument of `ask` is the answer when no closure is set, and what follows it goes to
// the closure. A new question needs a fallback that leaves the view usable, since callers set only
// the closures they need.
class CollectionViewAnswers : public ScrollViewAnswers<CollectionViewDelegate>,
                              public UICollectionViewDelegate,
                              public UICollectionViewDataSource {
public:
    int numberOfSections(UICollectionView&) override { return ask(on.numberOfSectionsIn, 1); }
    // Without a closure a section is empty, so no cell is asked for by mistake.
    int numberOfItems(UICollectionView&, int section) override { return ask(on.numberOfItemsInSection, 0, section); }
    Ref<UICollectionViewCell> cellForItem(UICollectionView&, IndexPath item) override {
        // Null can come from a missing closure or from the closure itself. Both end in an empty
        // cell, so the view gets a cell in any case.
        const auto cell = ask(on.cellForItemAt, nullptr, item);
        return cell ? cell : make<UICollectionViewCell>();
    }
    Ref<UIView> headerForSection(UICollectionView&, int section) override {
        // Headers and footers share one closure and differ by the kind. The item comes first in an
        // `IndexPath`, so this means item 0 of the section.
        return ask(on.viewForSupplementaryElementOfKind, nullptr, UICollectionView::elementKindSectionHeader,
                   IndexPath(0, section));
    }
    Ref<UIView> footerForSection(UICollectionView&, int section) override {
        return ask(on.viewForSupplementaryElementOfKind, nullptr, UICollectionView::elementKindSectionFooter,
                   IndexPath(0, section));
    }
    void willDisplayCell(UICollectionView&, UICollectionViewCell& cell, IndexPath item) override {
        tell(on.willDisplay, cell, item);
    }
    void didEndDisplayingCell(UICollectionView&, UICollectionViewCell& cell, IndexPath item) override {
        tell(on.didEndDisplaying, cell, item);
    }
    void willDisplaySupplementaryView(UICollectionView&, UIView&, const QString& kind, int section) override {
        // The view itself is not passed on. The closure learns only the kind and the section.
        tell(on.willDisplaySupplementaryView, kind, IndexPath(0, section));
    }
    void didEndDisplayingSupplementaryView(UICollectionView&, UIView&, const QString& kind, int section) override {
        tell(on.didEndDisplayingSupplementaryView, kind, IndexPath(0, section));
    }

    bool shouldHighlightItem(UICollectionView&, IndexPath item) override {
        // Yes by default, as for selecting and deselecting below, so that a view without these
        // closures still reacts to touch.
        return ask(on.shouldHighlightItemAt, true, item);
    }
    void didHighlightItem(UICollectionView&, IndexPath item) override { tell(on.didHighlightItemAt, item); }
    void didUnhighlightItem(UICollectionView&, IndexPath item) override { tell(on.didUnhighlightItemAt, item); }
    bool shouldSelectItem(UICollectionView&, IndexPath item) override { return ask(on.shouldSelectItemAt, true, item); }
    bool shouldDeselectItem(UICollectionView&, IndexPath item) override {
        return ask(on.shouldDeselectItemAt, true, item);
    }
    void didSelectItem(UICollectionView&, IndexPath item) override { tell(on.didSelectItemAt, item); }
    void didDeselectItem(UICollectionView&, IndexPath item) override { tell(on.didDeselectItemAt, item); }
    CGPoint targetContentOffset(UICollectionView&, CGPoint proposed) override {
        // The first `proposed` is the fallback, the second the argument of the closure.
        return ask(on.targetContentOffsetForProposedContentOffset, proposed, proposed);
    }

    Ref<UIContextMenuConfiguration> contextMenuForItem(UICollectionView&, IndexPath item, CGPoint) override {
        // No by default: a menu appears only for items that a closure allows. The other two
        // closures then decide what it offers and what it does.
        return ask(on.shouldShowMenuForItemAt, false, item) ? editMenu(item, on.canPerformAction, on.performAction)
                                                            : nullptr;
    }

    bool canFocusItem(UICollectionView&, IndexPath item) override { return ask(on.canFocusItemAt, true, item); }
    bool shouldUpdateFocus(UICollectionView&, std::optional<IndexPath> from, std::optional<IndexPath> to) override {
        // Yes by default. Either path may be empty, so a closure has to check before it reads one.
        return ask(on.shouldUpdateFocusIn, true, from, to);
    }
    void didUpdateFocus(UICollectionView&, std::optional<IndexPath> from, std::optional<IndexPath> to) override {
        tell(on.didUpdateFocusIn, from, to);
    }
    std::optional<IndexPath> indexPathForPreferredFocusedView(UICollectionView&) override {
        return ask(on.indexPathForPreferredFocusedViewIn, std::nullopt);
    }

    // No by default, unlike selection, since a move also needs `moveItemAt` to change the caller's
    // data.
    bool canMoveItem(UICollectionView&, IndexPath item) override { return ask(on.canMoveItemAt, false, item); }
    IndexPath targetForMove(UICollectionView&, IndexPath from, IndexPath proposed) override {
        // Without a closure the item goes where the view proposes. The closure gets the start as
        // well and can return it to refuse the place.
        return ask(on.targetIndexPathForMoveFromItemAt, proposed, from, proposed);
    }
    void moveItem(UICollectionView&, IndexPath from, IndexPath to) override { tell(on.moveItemAt, from, to); }

    QStringList indexTitles(UICollectionView&) override { return ask(on.indexTitlesFor, {}); }
    IndexPath indexPathForIndexTitle(UICollectionView&, const QString& title, int index) override {
        // Without a closure the third title, with index 2, leads to item 0 of section 2. This fits
        // only when there is one title for each section.
        return ask(on.indexPathForIndexTitle, IndexPath(0, index), title, index);
    }

    CGSize sizeForItem(UICollectionView&, const Layout& layout, IndexPath item) override {
        // The layout's own value is the fallback here and in the methods below, so one closure can
        // be set without the others. `ask` takes the fallback as a value, so the layout is read
        // even when a closure answers.
        return ask(on.sizeForItemAt, layout.itemSize(), item);
    }
    UIEdgeInsets insetForSection(UICollectionView&, const Layout& layout, int section) override {
        return ask(on.insetForSectionAt, layout.sectionInset(), section);
    }
    double minimumLineSpacing(UICollectionView&, const Layout& layout, int section) override {
        return ask(on.minimumLineSpacingForSectionAt, layout.minimumLineSpacing(), section);
    }
    double minimumInteritemSpacing(UICollectionView&, const Layout& layout, int section) override {
        return ask(on.minimumInteritemSpacingForSectionAt, layout.minimumInteritemSpacing(), section);
    }
    CGSize sizeForHeader(UICollectionView&, const Layout& layout, int section) override {
        return ask(on.referenceSizeForHeaderInSection, layout.headerReferenceSize(), section);
    }
    CGSize sizeForFooter(UICollectionView&, const Layout& layout, int section) override {
        return ask(on.referenceSizeForFooterInSection, layout.footerReferenceSize(), section);
    }
};

using Wrapper = DelegateWrapper<UICollectionView, CollectionViewAnswers>;

} // namespace

// Gives the handler the closures of this view to fill in, and returns the same view so that calls
// can be chained.
UICollectionView& updateWithHandler(UICollectionView& collection,
                                    const std::function<void(CollectionViewDelegate&)>& handler) {
    handler(Wrapper::obtain(collection, [&](auto& delegate) {
                // One object serves as both, so what is shown and what is answered come from the
                // same set of closures.
                collection.delegate = &delegate;
                collection.dataSource = &delegate;
            })->on);
    // Comes after the handler, because loading asks the new closures for counts and cells.
    collection.reloadData();
    return collection;
}

void clearClosureDelegates(UICollectionView& collection) {
    // The object that answers goes, and both pointers to it are cleared before the reload, which
    // would otherwise still ask it. They are cleared in any case, so a delegate or data source set
    // in another way is taken off too.
    Wrapper::remove(collection);
    collection.delegate = nullptr;
    collection.dataSource = nullptr;
    collection.reloadData();
}
