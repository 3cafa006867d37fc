/*
 * Turns key presses and named accessibility actions into changes of items on the canvas. Keys
 * enter at handleKey, which first lets chooseByKey walk from item to item and then moves, removes,
 * edits or, with Alt, sizes and turns the focused one. The flag isChoosingByKeys decides whether
 * an arrow chooses or moves. Moves, sizes, turns and tilts all pass through change, which checks
 * permission and marks the group's model before and after the work.
 */
#include "PellamFoundation/Transforms.h"
#include "Vantile/canvas/BaseEditorViewDelegate.h"
#include "Vantile/canvas/CanvasView.h"
#include "Vantile/canvas/EditorView.h"
#include "Vantile/canvas/MaskAndShadowGestures.h"
#include "Vantile/canvas/PreviewGroupView.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/rendering/PreviewRenderView.h"
#include "Vantile/rendering/PreviewVideoView.h"
#include "platform/foundation/Localized.h"
#include "platform/ui/FocusRing.h"
#include "platform/ui/KeyboardFocus.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UITextInput.h"
#include "platform/ui/UIWindow.h"

#include <algorithm>

namespace {

// Of what is sized and turned by keys; with Shift, and for those who do it by name, the larger ones.
constexpr double smallGrowth = 1.02, growth = 1.2, smallTurn = 1, largeTurn = 15;
// Multiplies a one-unit step, so Shift and the named moves go 10 units of the canvas.
constexpr double longWay = 10;

// Of a folder, such as a title with its ornaments: who edits that means the words.
Ref<PreviewView> firstTextIn(const PreviewView& folder, const std::vector<Ref<PreviewRenderView>>& items) {
    // Null for what is no folder or has no visible text; the caller then edits the item itself.
    if (!dynamic_cast<const PreviewGroupView*>(&folder)) return nullptr;
    Ref<PreviewView> first;
    // Tops are compared in the folder's coordinates, as the texts may lie in different parents.
    // With equal tops the earlier one in the list stays.
    const auto top = [&](const PreviewView& item) { return item.convertTo(&folder, item.bounds()).minY(); };
    for (const auto& item : items) {
        const bool isText = as<Font>(item->item()) && item->isDescendantOf(folder) && !item->isHidden();
        if (isText && (!first || top(*item) < top(*first))) first = item;
    }
    return first;
}

} // namespace

bool EditorView::chooseByKey(const UIKey& key) {
    using enum UIKey::Code;
    // Alt is left alone here so that handleKeyWithAlt gets its arrows.
    if (!canvasView->isFirstResponder() || key.control || key.alt) return false;
    const Ref<PreviewView> now = focusedPreview->preview;
    // The line around the page goes: from now on the keys are about the chosen one. Whoever moves it far means that,
    // too.
    if (now && isChoosingByKeys && (key.code == enter || key.shift)) {
        isChoosingByKeys = false;
        focusRing = nullptr;
        return key.code == enter;
    }
    const bool isOn = key.code == right || key.code == down;
    // Arrows choose while nothing is focused or choosing still goes on. Once Enter or Shift has
    // ended it, false sends them on to handleKey, which moves the item; a Shift-arrow that ends it
    // already moves by that same press.
    if ((!isOn && key.code != left && key.code != up) || (now && !isChoosingByKeys)) return false;
    ItemViews items;
    std::ranges::copy_if(previews.get(), std::back_inserter(items), [](const auto& item) {
        return !item->isHidden() && item->window() && !item->model->additionalInfo->isLocked;
    });
    if (items.empty()) return false;
    const auto count = items.size();
    const auto place = std::size_t(std::ranges::find(items, now) - items.begin());
    // Nothing focused, or an item not in the list, gives place == count: forward starts at the
    // first, back at the last. Otherwise it goes round: of 4 items, back from 0 is (0 + 3) % 4 =
    // 3. Adding count - 1 rather than subtracting 1 keeps the unsigned number from going below
    // zero.
    const std::size_t next = place == count ? (isOn ? 0 : count - 1) : (place + (isOn ? 1 : count - 1)) % count;
    focus(items[next], FocusInfoOptions::selected);
    isChoosingByKeys = true;
    return true;
}

bool EditorView::handleKey(const UIKey& key) {
    using enum UIKey::Code;
    if (overviewMode() == OverviewMode::off && chooseByKey(key)) return true;
    const auto& [status, preview, template_] = focusedPreview.get();
    // Held in its own reference, since the work below can change what is focused.
    const Ref<PreviewView> item = preview;
    if (!item || template_ || status & FocusInfoOptions::inGesture || overviewMode() != OverviewMode::off ||
        key.control)
        return false;
    if (key.alt) return handleKeyWithAlt(item, key);
    // The key counts as handled even if the item may not be changed, so it does not go on to do
    // something else. In this method the name hides the member change, which nudge still calls.
    const auto change = [&](const auto& work) {
        if (mayChange(*item)) work();
        return true;
    };
    const auto nudgeBy = [&](CGPoint way) { return change([&] { nudge(item, way * (key.shift ? longWay : 1)); }); };
    switch (key.code) {
    case left:
        return nudgeBy({-1, 0});
    case right:
        return nudgeBy({1, 0});
    case up:
        return nudgeBy({0, -1});
    case down:
        return nudgeBy({0, 1});
    case backspace:
    case deleteForward:
        return change([&] { remove(*item); });
    case enter:
        return change([&] {
            const Ref<PreviewView> text = firstTextIn(*item, previews);
            // A folder that may be changed can hold a text that may not; then neither focus nor
            // toolbar changes.
            if (text && !mayChange(*text)) return;
            if (text) focus(text, FocusInfoOptions::selected);
            if (const auto told = updateDelegate.lock()) told->showEditToolbar(text ? text : item);
        });
    case menu:
        return canvasView->openMenu(item->convertTo(canvasView.get(), {item->bounds().midX(), item->bounds().midY()}));
    case escape:
        clearFocus();
        // Whoever has typed there by keys alone chooses the next one with them.
        canvasView->isFirstResponder() ? canvasView->reached(true) : returnKeysTo(Weak<UIView>(canvasView));
        return true;
    default:
        return writeByKey(item, key);
    }
}

// Whoever has chosen a text by keys alone and types means its words.
bool EditorView::writeByKey(const Ref<PreviewView>& item, const UIKey& key) {
    const auto text = as<PreviewRenderView>(item);
    const auto told = updateDelegate.lock();
    // A space alone trims to nothing and so does not start writing.
    const bool isLetter = key.code == UIKey::Code::character && !key.characters.trimmed().isEmpty();
    if (!isLetter || !canvasView->isFirstResponder() || !text || !as<Font>(text->item()) || !told || !mayChange(*item))
        return false;
    // The toolbar comes first, as the text input is looked up only afterwards; the letter that
    // opened it is then inserted and not lost.
    told->showEditToolbar(item);
    if (UITextInput* words = window()->textInput()) words->insertText(key.characters);
    return true;
}

bool EditorView::handleKeyWithAlt(const Ref<PreviewView>& item, const UIKey& key) {
    using enum UIKey::Code;
    const double factor = key.shift ? growth : smallGrowth, degrees = key.shift ? largeTurn : smallTurn;
    switch (key.code) {
    case up:
        resize(item, factor);
        return true;
    case down:
        // The inverse, so that up and down cancel out: 1.2 * (1 / 1.2) is 1, while 1.2 * 0.8 would
        // leave 0.96.
        resize(item, 1 / factor);
        return true;
    case left:
        turn(item, -degrees);
        return true;
    case right:
        turn(item, degrees);
        return true;
    default:
        return false;
    }
}

// Runs the work on what movedWith names for the item, which need not be the item itself, while
// permission is asked of the item. Without a group nothing happens.
void EditorView::change(const Ref<PreviewView>& item, const std::function<void(const PreviewView& target)>& work) {
    const Ref<PreviewView> target = movedWith(item);
    const auto group = changedGroup(item);
    if (!group || !mayChange(*item)) return;
    // Clips do not watch themselves, and their group has no part in it.
    if (as<PreviewVideoView>(item)) {
        page()->registerClipsUndo();
        return work(*target);
    }
    // The two states belong together: a way out between them would leave the group in editing.
    group->modelChangeState = EditorPreviewModelState::editing;
    work(*target);
    group->modelChangeState = EditorPreviewModelState::finished;
}

void EditorView::bringIntoSight() {
    const Ref<PreviewView> item = focusedPreview->preview;
    if (!item) return;
    const CGRect clear(clearLeft, 0, bounds().width() - clearLeft - clearRight, bounds().height());
    // Any overlap with the uncovered part is enough, so an item that is partly in sight stays
    // where it is.
    if (clear.intersects(convertFrom(item.get(), item->bounds()))) return;
    const CGRect page = canvasView->bounds(), seen = canvasView->convertFrom(item.get(), item->bounds());
    // As near as it can be, and whole if there is room for it.
    const auto way = [](double begin, double end, double length) {
        // With length 100, an item from -30 to -10 moves by 30 to begin at 0, and one from 120 to
        // 140 by -40 to end at 100. One from 200 to 350 is too long and gets centred: (100 - 200 -
        // 350) / 2 = -225 puts it at -25 to 125. The first case also keeps the upper limit of
        // clamp from falling below 0.
        return end - begin > length ? (length - begin - end) / 2
                                    : std::clamp(begin, 0.0, length - (end - begin)) - begin;
    };
    nudge(item, {way(seen.minX(), seen.maxX(), page.width()), way(seen.minY(), seen.maxY(), page.height())});
}

bool EditorView::isForMask(const PreviewView& item) const {
    return gesturesMode() == GesturesMode::mask && item.additionalInfo()->mask;
}

// The way is in canvas coordinates, whatever the item's parents do to theirs.
void EditorView::nudge(const Ref<PreviewView>& item, CGPoint way) {
    if (isForMask(*item))
        return change(item, [&](const PreviewView&) {
            // Both ends of the way are given in the item's own coordinates, and it is the item's
            // mask that moves, not the target.
            moveMask(*item, item->convertFrom(canvasView.get(), CGPoint()), item->convertFrom(canvasView.get(), way));
        });
    change(item, [&](const PreviewView& target) {
        const UIView& around = *target.superview();
        // Subtracting the converted origin leaves only the direction and scale. If the origin
        // becomes (50, 20) and (10, 0) becomes (55, 20), the move is (5, 0). The target must have
        // a superview.
        move(target, around.convertFrom(canvasView.get(), way) - around.convertFrom(canvasView.get(), CGPoint()));
    });
}

void EditorView::resize(const Ref<PreviewView>& item, double factor) {
    if (isForMask(*item)) return change(item, [&](const PreviewView&) { resizeMask(*item, factor); });
    change(item, [&](const PreviewView& target) { scale(target, factor); });
}

void EditorView::turn(const Ref<PreviewView>& item, double degrees) {
    if (isForMask(*item)) return change(item, [&](const PreviewView&) { turnMask(*item, degrees); });
    change(item, [&](const PreviewView& target) {
        const float angle = float(degrees * turningSide(target));
        applyManipulation(target, [&](Placement& place) { place.transform = rotated(place.transform, 0, 0, angle); });
    });
}

void EditorView::tilt(const Ref<PreviewView>& item, CGPoint degrees) {
    change(item, [&](const PreviewView& target) {
        applyManipulation(target, [&](Placement& place) {
            // Going sideways changes the second angle and going down lowers the first; the third,
            // which turn uses, stays as it is.
            place.transform = rotated(place.transform, float(-degrees.y), float(degrees.x), 0);
        });
        showRotationTip(target);
    });
}

bool EditorView::tiltByKey(const UIKey& key) {
    using enum UIKey::Code;
    const Ref<PreviewView> item = focusedPreview->preview;
    // Opposite keys give opposite signs: left is (-1, 0), down is (0, 1). Other keys give (0, 0),
    // which is refused below.
    const CGPoint way(int(key.code == right) - int(key.code == left), int(key.code == down) - int(key.code == up));
    if (gesturesMode() != GesturesMode::rotate3D || !item || way == CGPoint() || key.control || key.alt) return false;
    tilt(item, way * (key.shift ? largeTurn : smallTurn));
    return true;
}

// By name

Ref<UIView> EditorView::chosenThing() const {
    return overviewMode() == OverviewMode::off ? focusedPreview->preview : nullptr;
}

std::vector<HandledThings::Action> EditorView::accessibilityActions(const UIView& thing) {
    // Found by address, so a view that is not among the previews gets no actions.
    const auto found = std::ranges::find(previews.get(), &thing, [](const auto& each) { return each.get(); });
    // Who writes ends that first.
    if (found == previews->end() || focusedPreview->template_ || overviewMode() != OverviewMode::off) return {};
    // The actions copy this reference and work on this item later, whatever is focused by then.
    // They hold the view itself only as a plain pointer, so it must outlive them.
    const Ref<PreviewView> item = *found;
    const auto named = [](const char* name, std::function<void()> work) {
        return Action{localized(QString::fromLatin1(name)), std::move(work)};
    };
    const auto go = [&](const char* name, CGPoint way) {
        return named(name, [=, this] { nudge(item, way * longWay); });
    };
    return {named("projects.select_projects",
                  [=, this] {
                      // Asked here because focus does not go through change, as the other actions
                      // do.
                      if (mayChange(*item)) focus(item, FocusInfoOptions::selected);
                  }),
            go("handle.left", {-1, 0}),
            go("handle.right", {1, 0}),
            go("handle.up", {0, -1}),
            go("handle.down", {0, 1}),
            named("handle.larger", [=, this] { resize(item, growth); }),
            named("handle.smaller", [=, this] { resize(item, 1 / growth); }),
            named("handle.turn_left", [=, this] { turn(item, -largeTurn); }),
            named("handle.turn_right", [=, this] { turn(item, largeTurn); })};
}
