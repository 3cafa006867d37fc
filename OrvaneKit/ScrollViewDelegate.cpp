/*
 * Sets closures as the delegate of a scroll view and takes them away again. Both functions first
 * look whether the view is in truth a table or a collection view and leave those to their own
 * overloads; other scroll views get the wrapper named here.
 */
#include "OrvaneKit/ScrollViewDelegate.h"

#include "OrvaneKit/CollectionViewDelegate.h"
#include "OrvaneKit/DelegateWrapper.h"
#include "OrvaneKit/ScrollViewAnswers.h"
#include "OrvaneKit/TableViewDelegate.h"
#include "platform/ui/UICollectionView.h"
#include "platform/ui/UITableView.h"

namespace {

using Wrapper = DelegateWrapper<UIScrollView, ScrollViewAnswers<ScrollViewDelegate>>;

}

UIScrollView& updateWithHandler(UIScrollView& view, const std::function<void(ScrollViewDelegate&)>& handler) {
    // Lets a handler that knows just the scroll closures serve the overloads, whose delegates have
    // more.
    const auto update = [&](ScrollViewDelegate& on) { handler(on); };
    if (auto* table = dynamic_cast<UITableView*>(&view)) return updateWithHandler(*table, update);
    if (auto* collection = dynamic_cast<UICollectionView*>(&view)) return updateWithHandler(*collection, update);
    handler(Wrapper::obtain(view, [&](auto& delegate) { view.delegate = &delegate; })->on);
    return view;
}

void clearClosureDelegates(UIScrollView& view) {
    if (auto* table = dynamic_cast<UITableView*>(&view)) return clearClosureDelegates(*table);
    if (auto* collection = dynamic_cast<UICollectionView*>(&view)) return clearClosureDelegates(*collection);
    Wrapper::remove(view);
    view.delegate = nullptr;
}
