/*
 * Keeps views in step with the page that the project shows. `reloadModel` drops the subscriptions
 * to the former page and makes new ones, whose reactions rebuild the views, set the time, move the
 * focus or plan a save. Views are cached by model, so a page that comes back finds its own again.
 * The focus lives in `focusedPreview`, and `focusWillChange` carries each change of it over to the
 * outlines and to the selection of the page. While a tool is open, `cancelView` takes the touches,
 * and the gesture methods at the end pass them on according to the gestures mode.
 */
#include "Vantile/canvas/BaseEditorView.h"

#include "PellamComponents/PassThroughView.h"
#include "Vantile/canvas/BaseEditorViewDelegate.h"
#include "Vantile/canvas/MaskAndShadowGestures.h"
#include "Vantile/canvas/PreviewGroupView.h"
#include "Vantile/canvas/SpotlightView.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/ImageItem.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/VideoItem.h"
#include "Vantile/rendering/PreviewVideoView.h"
#include "Vantile/store/Project.h"
#include "Vantile/subtitles/pictures/PreviewSubtitlesView.h"
#include "platform/foundation/Clock.h"
#include "platform/foundation/Logging.h"
#include "platform/foundation/UndoManager.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UIPanGestureRecognizer.h"
#include "platform/ui/UIPinchGestureRecognizer.h"
#include "platform/ui/UIRotationGestureRecognizer.h"
#include "platform/ui/UITapGestureRecognizer.h"

#include <algorithm>
#include <cmath>
#include <set>

using namespace Qt::StringLiterals;

BaseEditorView::BaseEditorView(const CGRect& frame)
    : UIView(frame)
    , spotlightView(make<SpotlightView>(bounds()))
    , overviewView(make<PassThroughView>(bounds()))
    , hintLabel(make<UILabel>())
    , ownUndoManager(make<UndoManager>()) {}

BaseEditorView::~BaseEditorView() = default;

// Called by `didInit` and not by the constructor, because it calls the virtual `setOverviewMode`,
// whose override in a subclass can't be reached while the base is still being constructed.
void BaseEditorView::setupViews() {
    for (const Ref<UIView>& view : {cancelView, Ref<UIView>(overviewView), Ref<UIView>(spotlightView)}) {
        view->setFrame(bounds());
        view->setAutoresizingMask(UIViewAutoresizing::flexibleSize);
    }
    setClipsToBounds(true);
    setOverviewMode(OverviewMode::off);

    const auto pan = make<UIPanGestureRecognizer>(this, &BaseEditorView::overviewPanGesture);
    pan->maximumNumberOfTouches = 2;
    for (const Ref<UIGestureRecognizer>& gesture : std::vector<Ref<UIGestureRecognizer>>{
             make<UITapGestureRecognizer>(this, &BaseEditorView::overviewTapGesture),
             make<UIPinchGestureRecognizer>(this, &BaseEditorView::overviewPinchGesture),
             make<UIRotationGestureRecognizer>(this, &BaseEditorView::overviewRotationGesture), pan}) {
        // As delegate, this view lets gestures run at the same time, so two fingers can turn and
        // pinch a mask in one movement.
        gesture->delegate = this;
        cancelView->addGestureRecognizer(gesture);
    }
}

void BaseEditorView::addHint() {
    constexpr double height = 36;
    hintLabel->setFrame({0, 0, bounds().width(), height});
    hintLabel->setAutoresizingMask(UIViewAutoresizing::flexibleWidth | UIViewAutoresizing::flexibleBottomMargin);
    hintLabel->setFont(UIFont::system(13, UIFont::Weight::bold));
    hintLabel->setNumberOfLines(2);
    hintLabel->setTextColor(UIColor::white());
    hintLabel->setTextAlignment(NSTextAlignment::center);
    hintLabel->setBackgroundColor(UIColor::named(u"editorVCBackgroundColor"_s).withAlphaComponent(0.7));
    hintLabel->setHidden(true);
    addSubview(hintLabel);
}

// Null without a project. The reactions that `reloadModel` subscribes use the page without a
// check, since they are set up after its own; whoever calls such a method from elsewhere must make
// sure of a page first.
Ref<EditorModel> BaseEditorView::page() const {
    return project ? project->currentModel.get() : nullptr;
}

void BaseEditorView::reloadModel() {
    // Goes first, so that the former page can't call back while the views of the next one are put
    // in place. Without a page it stays at that, and `isLoaded` sends nothing.
    subscriptions.clear();
    pruneViewCaches();
    const auto page = this->page();
    if (!page) return;
    isReloadingModel = true;
    project->setUndoManager(ownUndoManager);

    // Hands the reaction the value that the property sends. The reactions hold the view weakly,
    // since the view itself owns the tokens and would otherwise keep itself alive.
    const auto follow = [this](const auto& property, auto reaction) {
        subscriptions.add(property.sink(weakly(this, std::move(reaction))));
    };
    follow(focusedPreview,
           [](BaseEditorView& self, const EditorFocusPreviewInfo& next) { self.focusWillChange(next); });
    for (const AnyProperty& property : std::initializer_list<std::reference_wrapper<const AnyProperty>>{
             page->canvasType, page->originalRatio, page->customCanvasSize}) {
        subscriptions.add(property.afterChange(weakly(this, [](BaseEditorView& self) { self.updateCanvasRatio(); })));
    }
    // The subscriptions above tell of later changes, so the present ratio is taken over by a
    // direct call.
    updateCanvasRatio();
    follow(page->backdropModel, [](BaseEditorView& self, const Ref<EditorPreviewModel>& model) {
        self.setBackdropView(model ? self.itemView(model) : nullptr);
    });
    follow(page->backgroundModel,
           [](BaseEditorView& self, const Ref<EditorPreviewModel>& model) { self.showBackground(model); });
    // Another root group brings other properties to watch, hence `followTree` and not just a
    // rebuild.
    subscriptions.add(page->rootGroup.afterChange(weakly(this, [](BaseEditorView& self) { self.followTree(); })));
    followTree();
    follow(page->isModified, [](BaseEditorView& self, bool) { self.saveSoon(); });
    // The same id twice in a row reaches `focusModel` once.
    follow(page->focusedModelID.publisher().removeDuplicates(),
           [](BaseEditorView& self, const std::optional<QString>& id) { self.focusModel(id); });
    follow(page->currentTime, [](BaseEditorView& self, CMTime time) { self.showTime(time); });
    // `showTime` reads the film from the page itself, so it has to run after the change, when the
    // new value is in place.
    subscriptions.add(page->videoAsset.afterChange(
        weakly(this, [](BaseEditorView& self) { self.showTime(self.page()->currentTime); })));
    // Lowered before `isLoaded` is sent, so whoever hears of it finds the reload finished.
    isReloadingModel = false;
    isLoaded.send(true);
}

// Saving

// A change is saved even if another page is shown by then.
void BaseEditorView::saveSoon() {
    constexpr double pause = 0.5, longestWait = 3;
    const double now = Clock::current().mediaTime();
    if (!unsavedSince) unsavedSince = now;
    pendingSave.cancel();
    // Each change puts the save off by half a second, but not beyond three seconds after the first
    // unsaved one. With the first change at 10.0, one at 10.4 waits the full 0.5 and would save at
    // 10.9; one at 12.8 waits 0.2, until 13.0.
    pendingSave = DispatchQueue::main().asyncAfter(std::clamp(*unsavedSince + longestWait - now, 0.0, pause),
                                                   weakly(this, [](BaseEditorView& self) { self.saveProject(); }));
}

// Needs a project. Clearing `unsavedSince` lets the next change begin a new span of three seconds.
void BaseEditorView::saveProject() {
    unsavedSince.reset();
    project->modificationDate = Clock::current().now();
    // The task has its own references to the project and the delegate, so it goes on with the
    // right project even if this view shows another one or is gone.
    Task<>::start([project = project, delegate = delegate]() -> Task<> {
        try {
            co_await project->save();
        } catch (const Error& error) {
            print(u"The project cannot be saved: "_s + error.localizedDescription());
            if (const auto told = delegate.lock()) told->projectWasNotSaved(error);
        }
    });
}

// Views

std::vector<Ref<PreviewRenderView>> BaseEditorView::allPreviews() const {
    std::vector<Ref<PreviewRenderView>> all = previews;
    if (backgroundAssetView) all.insert(all.begin(), backgroundAssetView);
    return all;
}

// Only pages whose pictures are kept have views.
void BaseEditorView::pruneViewCaches() {
    if (!project) return;
    // Compared by address: an entry stays if its very model belongs to a nearby page. Erasing
    // gives up just the reference in the cache, so a view that is still listed in `previews` or
    // `groups` lives on.
    std::set<const Object*> present;
    for (const auto& page : project->nearbyModels()) {
        // A view has its element's pictures made when it comes, not when they are gone.
        for (const auto& model : page->elementsAndLayers()) {
            if (!model->hasLetGoOfImages()) present.insert(model.get());
        }
        for (const auto& group : page->rootGroup->allGroups())
            present.insert(group.get());
    }
    const auto isGone = [&](const auto& entry) { return !present.contains(entry.first.get()); };
    std::erase_if(itemViews, isGone);
    std::erase_if(groupViews, isGone);
}

Ref<PreviewRenderView> BaseEditorView::itemView(const Ref<EditorPreviewModel>& model) {
    // A model that is asked for the first time gets an empty entry here. `view` refers to that
    // entry, so the assignments below fill the cache.
    auto& view = itemViews[model];
    if (view) return view;
    if (model->additionalInfo->subtitles) {
        view = make<PreviewSubtitlesView>(model);
    } else {
        view = make<PreviewRenderView>(model);
    }
    return view;
}

void BaseEditorView::updateCanvasRatio() {
    const double next = page()->aspectRatio();
    // Whoever types a size of one's own passes through heights such as 0.
    if (!(next > 0 && std::isfinite(next))) return;
    // What stands beside the page leaves it the room that its shape needs.
    if (std::exchange(ratio, next) != next && superview()) superview()->setNeedsLayout();
    boundsAnimated = true;
    updateCanvasLayout();
}

void BaseEditorView::showBackground(const Ref<EditorPreviewModel>& model) {
    // Held here because the setters below may replace the view, and the end of the method still
    // has to compare it with the focused one.
    const Ref<PreviewView> former = backgroundAssetView.get();
    if (!model) {
        setBackgroundAssetView(nullptr);
    } else if (as<ImageItem>(model->item.get())) {
        setBackgroundAssetView(itemView(model));
    } else if (as<VideoItem>(model->item.get())) {
        // The film stays open while undo brings the same page back.
        const auto shown = as<PreviewVideoView>(backgroundAssetView.get());
        // Both must match, because the view was made for this model and this page. Film views are
        // not in `itemViews`, so a new one would be made otherwise.
        if (shown && shown->model == model && shown->editorModel.lock() == page()) return;
        setBackgroundAssetView(make<PreviewVideoView>(model, page()));
    }
    // Tools would go on with what is no longer there.
    if (former && former != backgroundAssetView.get() && former == focusedPreview->preview) clearFocus();
}

// These tokens have a set of their own, as the root group can be replaced while the page and its
// `subscriptions` stay. Clearing them first keeps the former group from causing rebuilds.
void BaseEditorView::followTree() {
    groupSubscriptions.clear();
    const auto rebuild = weakly(this, [](BaseEditorView& self) { self.rebuildItemViews(); });
    const EditorGroupModel& root = *page()->rootGroup.get();
    groupSubscriptions.add(page()->previewModels.afterChange(rebuild));
    groupSubscriptions.add(root.groups.afterChange(rebuild));
    groupSubscriptions.add(root.treeModified.onChange(rebuild));
    rebuildItemViews();
}

namespace {

// Each group is followed by what is in it.
void addEntries(const EditorGroupModel& group, std::vector<QString>& order) {
    // Goes down into a group before its next neighbour. A root of a, G, b with c and d in G gives
    // a, G, c, d, b.
    for (const QString& id : group.tree.get()) {
        order.push_back(id);
        if (const auto child = group.childGroup(id)) addEntries(*child, order);
    }
}

} // namespace

void BaseEditorView::rebuildItemViews() {
    const EditorGroupModel& root = *page()->rootGroup.get();
    std::vector<QString> order;
    addEntries(root, order);
    std::vector<Ref<PreviewRenderView>> items;
    for (const auto& model : page()->previewModels.get())
        items.push_back(itemView(model));
    // The order runs from front to back, the views from back to front, so the greatest index comes
    // first: from a, G, c, d, b the elements become b, d, c, a. An element that is not in the
    // order gets its size as index and lands at the very back.
    std::ranges::sort(items, std::ranges::greater(),
                      [&](const auto& view) { return std::ranges::find(order, view->model->id) - order.begin(); });
    std::vector<Ref<PreviewGroupView>> folders;
    for (const auto& group : root.allGroups()) {
        auto& view = groupViews[group];
        if (!view) view = make<PreviewGroupView>(group);
        folders.push_back(view);
    }

    const Ref<PreviewView> focused = focusedPreview->preview;
    const auto isGone = [&](const auto& views) { return std::ranges::find(views, focused) == views.end(); };
    // Done while the former lists are still published, so `focusWillChange` can take the outlines
    // off their views. The background is in neither list and must not count as gone.
    if (focused && focused != backgroundAssetView.get() && isGone(items) && isGone(folders)) clearFocus();
    const auto areGone = [](const auto& before, const auto& now, const auto& remove) {
        for (const auto& view : before) {
            if (std::ranges::find(now, view) == now.end()) remove(view);
        }
    };
    // Has to happen before the lists are replaced, since it compares the former with the new.
    // `disintegrate` comes before the removal because it may rely on the view being in its place.
    areGone(previews.get(), items, [this](const Ref<PreviewRenderView>& view) {
        disintegrate(view);
        view->removeFromSuperview();
    });
    areGone(groups.get(), folders, [](const Ref<PreviewGroupView>& view) { view->removeFromSuperview(); });
    previews = std::move(items);
    groups = std::move(folders);
    tree = std::move(order);
    // Views that have just been made don't know the time yet.
    showTime(page()->currentTime);
}

void BaseEditorView::showTime(CMTime time) {
    const auto show = [time](PreviewView& view) {
        view.currentTime = time;
        view.updateForCurrentTime();
    };
    const bool hasFilm = bool(page()->videoAsset.get());
    for (const auto& view : previews.get()) {
        // Set before the update, which can then take it into account.
        view->setHasFilm(hasFilm);
        show(*view);
    }
    for (const auto& view : groups.get())
        show(*view);
    // Stands after the loops, so the item stays hidden behind its template whatever the update did
    // to its visibility.
    if (focusedPreview->template_ && focusedPreview->preview) focusedPreview->preview->setHidden(true);
}

// Focus

void BaseEditorView::focus(const Ref<PreviewView>& preview, unsigned how, const Ref<PreviewContentView>& template_) {
    // The same item keeps its flags and gains new ones: selected, then pinned, gives both. Another
    // item starts from 0. The template is not carried over; a call without one drops it.
    const unsigned before = focusedPreview->preview == preview ? focusedPreview->status : 0;
    focusedPreview = EditorFocusPreviewInfo{before | how, preview, template_};
}

void BaseEditorView::unpin() {
    const auto& [status, preview, template_] = focusedPreview.get();
    // Assigns only when there is a flag to take away, so nobody is told of a change that is none.
    if (status & FocusInfoOptions::pinned)
        focusedPreview = EditorFocusPreviewInfo{status & ~FocusInfoOptions::pinned, preview, template_};
}

void BaseEditorView::focusWillChange(const EditorFocusPreviewInfo& next) {
    // `focusedPreview` still holds the former focus here, while `next` is what it is about to
    // become.
    if (const auto& old = focusedPreview->preview) {
        // A light may still run over it.
        old->layer()->setMask(nullptr);
        // The film behind everything is none of those below.
        if (old != next.preview && old->showOutline()) old->setShowOutline(false);
    }
    const auto outline = [&](const Ref<PreviewView>& view) {
        // Touches just the views whose outline differs from what it should be, and takes it off
        // the others in the same pass.
        if (view->showOutline() != (view == next.preview)) view->setShowOutline(view == next.preview);
    };
    std::ranges::for_each(previews.get(), outline);
    std::ranges::for_each(groups.get(), outline);
    focusedModelID = next.preview ? std::optional(next.preview->placebleModel->id) : std::nullopt;
    if (const auto shown = page()) shown->selectedID = focusedModelID;
}

void BaseEditorView::focusModel(const std::optional<QString>& id) {
    // No id matches no view, so an empty selection ends in `clearFocus` below.
    const auto find = [&](const auto& views) -> Ref<PreviewView> {
        const auto found = std::ranges::find_if(views, [&](const auto& view) { return view->placebleModel->id == id; });
        return found == views.end() ? nullptr : *found;
    };
    const auto element = find(previews.get());
    const auto view = element ? element : find(groups.get());
    if (view) {
        focus(view, FocusInfoOptions::selected);
    } else if (const auto& behind = backgroundAssetView.get();
               !behind || behind != focusedPreview->preview || behind->placebleModel->id != id) {
        clearFocus();
    }
}

// Place

void BaseEditorView::setFrame(const CGRect& frame) {
    // The base goes first, so the layout already reads the new size.
    UIView::setFrame(frame);
    updateCanvasLayout();
}

void BaseEditorView::setBounds(const CGRect& bounds) {
    UIView::setBounds(bounds);
    updateCanvasLayout();
}

// Tools over the canvas

void BaseEditorView::setOverviewMode(OverviewMode mode) {
    overview = mode;
    overviewView->setHidden(mode == OverviewMode::off);
    // With no tool open, `cancelView` lets touches be, and none of its gestures begins.
    cancelView->setUserInteractionEnabled(mode != OverviewMode::off);
}

void BaseEditorView::setGesturesMode(GesturesMode mode) {
    gestures = mode;
    // In the other modes fingers are meant for the tool, so the template must not take them.
    if (const auto& template_ = focusedPreview->template_)
        template_->setUserInteractionEnabled(mode == GesturesMode::common);
}

void BaseEditorView::showHint(const std::optional<QString>& text) {
    // The text is captured by value, as it is needed after the call has returned. Without a text
    // the label is just hidden and keeps its old words.
    DispatchQueue::main().asyncAfter(0.1, weakly(this, [text](BaseEditorView& self) {
                                         if (text) self.hintLabel->setText(*text);
                                         self.hintLabel->setHidden(!text);
                                     }));
}

void BaseEditorView::overviewTapGesture(UITapGestureRecognizer&) {
    // A tool that stays `forever` fails the first test, and turning in 3D must not end with a tap.
    if (overview != OverviewMode::on || gestures == GesturesMode::rotate3D) return;
    if (const auto told = delegate.lock()) told->closePresentedSheet();
}

void BaseEditorView::overviewPanGesture(UIPanGestureRecognizer& pan) {
    const auto& [status, preview, template_] = focusedPreview.get();
    // While something is typed, its template stands for the item, so its settings decide.
    const Ref<PreviewView> item = template_ ? Ref<PreviewView>(template_) : preview;
    if (!item) {
        fakeGesture(pan);
    } else if (gestures == GesturesMode::shadow) {
        if (item->additionalInfo()->shadowEnabled) shadowPanGesture(*item, pan);
    } else if (gestures == GesturesMode::mask) {
        if (item->additionalInfo()->mask) {
            maskPanGesture(*item, pan);
        } else {
            fakeGesture(pan);
        }
    }
}

Ref<PreviewView> BaseEditorView::maskedItem() const {
    const auto& [status, preview, template_] = focusedPreview.get();
    const Ref<PreviewView> item = preview ? preview : Ref<PreviewView>(template_);
    // Null when nothing is focused or the item has no mask; rotation and pinch then both turn to
    // `fakeGesture`.
    return item && item->additionalInfo()->mask ? item : nullptr;
}

void BaseEditorView::overviewRotationGesture(UIRotationGestureRecognizer& rotation) {
    if (gestures != GesturesMode::mask) return;
    if (const auto item = maskedItem()) {
        maskRotationGesture(*item, rotation);
    } else {
        fakeGesture(rotation);
    }
}

void BaseEditorView::overviewPinchGesture(UIPinchGestureRecognizer& pinch) {
    if (gestures != GesturesMode::mask) return;
    if (const auto item = maskedItem()) {
        maskPinchGesture(*item, pinch);
    } else {
        fakeGesture(pinch);
    }
}
