#include "Vantile/canvas/EditorView.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/editor/EditorViewController.h"
#include "Vantile/store/Project.h"
#include "Vantile/subtitles/tool/SubtitlesToolbarController.h"
#include "Vantile/toolbars/SmallToolbarView.h"
#include "Vantile/toolbars/VideoEditorToolbarController.h"
#include "Vantile/video/VideoEditorView.h"
#include "platform/foundation/UndoManager.h"
#include "platform/ui/KeyboardFocus.h"
#include "platform/ui/ListView.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UIWindow.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

bool isDeletion(const UIKey& key) {
    return key.code == UIKey::Code::backspace || key.code == UIKey::Code::deleteForward;
}

// What it does to the selected element makes an open panel out of date.
bool isEditKey(const UIKey& key) {
    return isDeletion(key) ||
           std::ranges::any_of(QStringView(u"cvxd"), [&](QChar letter) { return key.isShortcut(letter); });
}

bool isArrow(const UIKey& key) {
    using enum UIKey::Code;
    return (key.code == left || key.code == right || key.code == up || key.code == down) && !key.control;
}

// Nobody sees that it would hear the keys.
bool isClickedList(const UIView& view) {
    const auto* list = dynamic_cast<const ListView*>(&view);
    return list && !list->itemOfKeys();
}

// Whoever has come to the strip by keys goes from tool to tool, and the page stays as it is.
bool walkAmongTools(const UIKey& key, const UIView& tools) {
    using enum UIKey::Code;
    UIWindow& window = *tools.window();
    const auto isAmongThem = [&] {
        const auto focused = as<UIView>(window.firstResponder());
        return focused && hasKeyboardFocus(*focused) && focused->isDescendantOf(tools);
    };
    const bool isBack = key.code == left || key.code == up;
    if ((!isBack && key.code != right && key.code != down) || key.control || key.alt || !isAmongThem()) return false;
    const Weak<UIView> tool = placeOfKeys(window);
    moveKeyboardFocus(window, isBack);
    if (isAmongThem()) return true;
    // The first and the last stay.
    if (const auto other = window.firstResponder()) other->resignFirstResponder();
    if (const auto last = tool.lock()) followWithKeys(*last);
    return true;
}

} // namespace

bool EditorViewController::keyPressed(const UIKey& key) {
    if (closing.isUnderWay()) return true;
    // Whoever clicks a colour or a layer moves the element next. Without one, arrows lead through the list.
    const auto focused = as<UIView>(view()->window()->firstResponder());
    const bool isForElement = headerStyle().kind == HeaderStyle::navigation && editorView->focusedPreview->preview;
    if (isArrow(key) && focused && isClickedList(*focused) && !isForElement) return false;
    // On a narrow screen a sheet covers the strip. The arrow enters what has opened.
    const bool isUnderSheet = presentedViewController() && !hasPanel();
    if (isArrow(key) && isUnderSheet && focused && focused->isDescendantOf(*smallToolbar)) return false;
    // A text that is typed takes its letters back by itself. After that, and beside it, at the size of its letters, the
    // key does what the button does.
    const bool isUndo = key.isShortcut(u'z'), isRedo = key.isShortcut(u'y');
    const bool hasOwnSteps = !page()->undoManager || isTypedTextChanged();
    const bool isBesideText = isTyping() && (!view()->window()->textInput() || (isUndo && hasOwnSteps));
    if ((isUndo || isRedo) && subtitlesController && subtitlesController->takeTypedBack(isUndo && !key.shift))
        return true;
    if (isBesideText ? isUndo && !key.shift : !isTyping() && (isUndo || isRedo)) {
        // What is still held is the last thing that was done. Sliders and the like go back by themselves, and a clip is
        // not in its new place before it is let go.
        const auto timeline = videoEditorController ? videoEditorController->videoEditorView : nullptr;
        const Ref<UndoManager> history = editorView->undoManager();
        const int last = history->currentStep();
        if (editorView->letGo() || (timeline && timeline->letGo())) history->closeGroup();
        // Whoever has not moved it yet has done nothing.
        const bool isLetGo = history->currentStep() != last;
        const bool goesBack = (timeline && timeline->isCarryingClip()) || (!isLetGo && view()->window()->isDragging());
        view()->window()->cancelTouches();
        if (goesBack) return true;
        return isUndo && !key.shift ? undo() : redo(), true;
    }
    if (subtitlesController && subtitlesController->takeKey(key)) return true;
    if (key.isShortcut(u's')) {
        Task<>::start([self = Ref(this)] { return self->saveNow(); });
        return true;
    }
    // Beside a text that is typed, up and down enter what has just opened.
    const bool isAcross = key.code == UIKey::Code::left || key.code == UIKey::Code::right;
    if (isTyping() && isAcross && walkAmongTools(key, *smallToolbar)) return true;
    if (headerStyle().kind != HeaderStyle::navigation) return takeKeyBesideTool(key);
    if (takeClipboardKey(key) || walkAmongTools(key, *smallToolbar)) return true;
    if (key.code == UIKey::Code::escape) return closeTopmost(key) || BaseEditorViewController::keyPressed(key);
    // On the page, arrows choose before they lead through the film, unless cards wait to be carried.
    const bool isWaiting = videoEditorController && videoEditorController->videoEditorView->isRearranging();
    const bool isFree = !editorView->focusedPreview->preview && !isWaiting;
    const bool isTaken = (isFree && editorView->handleKey(key)) || takePlaceKey(key) ||
                         (isArrow(key) && hasKeysElsewhere()) || editorView->handleKey(key);
    return isTaken || BaseEditorViewController::keyPressed(key);
}

// In a list, a field or on a button, an arrow that leads no further must not move what is selected on the page, nor the
// film. A field that was clicked keeps its caret when the mouse goes back to the page, and counts until then.
bool EditorViewController::hasKeysElsewhere() {
    UIWindow& window = *view()->window();
    const auto focused = as<UIView>(window.firstResponder());
    if (!focused || focused->isDescendantOf(*editorView)) return false;
    if (hasKeyboardFocus(*focused)) return !isClickedList(*focused);
    const Ref<UIView> pressed = focused->textInput() ? window.hitTest(window.lastPress()) : nullptr;
    return pressed && !pressed->isDescendantOf(*editorView);
}

bool EditorViewController::takeKeyBesideTool(const UIKey& key) {
    const bool isAboutElement =
        strip->mode().kind == EditMode::edit || editorView->gesturesMode() == GesturesMode::rotate3D;
    const bool isForPage = isAboutElement && isEditKey(key) && !view()->window()->textInput();
    if (key.code == UIKey::Code::escape) return closePresentedSheet(), true;
    if (editorView->tiltByKey(key)) return true;
    if (!isForPage) return BaseEditorViewController::keyPressed(key);
    finishTool();
    return keyPressed(key);
}

bool EditorViewController::takeClipboardKey(const UIKey& key) {
    if (key.isShortcut(u'c')) return copySelection(), true;
    if (key.isShortcut(u'v')) return pasteClipboard(), true;
    if (key.isShortcut(u'x')) return cutSelection(), true;
    if (!key.isShortcut(u'd')) return false;
    if (const auto clip = markedClip()) return duplicateClip(*clip), true;
    if (const Ref<PreviewView> item = editorView->focusedPreview->preview) duplicate(*item);
    return true;
}

// From page to page, and to a moment of the film.
bool EditorViewController::takePlaceKey(const UIKey& key) {
    using enum UIKey::Code;
    if (key.control || key.alt) return false;
    if (key.code == pageUp || key.code == pageDown) {
        const int next = project->currentPage + (key.code == pageUp ? -1 : 1);
        if (next < 0 || next >= project->numberOfPages) return true;
        editorView->updatePageThumbnail();
        project->currentPage = next;
        return true;
    }
    if (!videoEditorController) return false;
    VideoEditorView& timeline = *videoEditorController->videoEditorView;
    if (key.code == home || key.code == end) return timeline.goTo(key.code == end), true;
    if (const auto clip = markedClip(); clip && isDeletion(key)) return removeClip(*clip), true;
    const auto focused = as<UIView>(view()->window()->firstResponder());
    const bool isForFilm =
        timeline.isRearranging() || !hasKeysElsewhere() || focused->isDescendantOf(*videoEditorController->view());
    if (!editorView->focusedPreview->preview && isForFilm && timeline.takeKey(key)) return true;
    if (key.characters != u" "_s) return false;
    timeline.togglePlayback();
    return true;
}

// On a wide screen, panel, layers and pages stay until their own buttons are pressed.
bool EditorViewController::closeTopmost(const UIKey& escape) {
    // Colours or symbols lie over the panel, from which the key comes.
    if (const auto above = presentedViewController()) return above->presentationController()->dismissByUser(), true;
    const bool wasRearranging = videoEditorController && videoEditorController->videoEditorView->endRearranging();
    if (markedClip()) return markClip(std::nullopt), true;
    if (wasRearranging) return true;
    if (smallToolbar->goBack() || panel->leaveLook()) return true;
    // The tools of an element go with it.
    const auto focused = as<UIView>(view()->window()->firstResponder());
    const bool isAmongTools =
        focused && (focused->isDescendantOf(*panel->view) || focused->isDescendantOf(*smallToolbar));
    if (isAmongTools && hasKeyboardFocus(*focused) && editorView->focusedPreview->preview)
        focused->resignFirstResponder();
    if (editorView->handleKey(escape)) return true;
    if (hasPanel() && focused && focused->isDescendantOf(*layerView) && hasKeyboardFocus(*focused)) {
        focused->resignFirstResponder();
        layerView->collapsePanel();
        return returnKeysTo(Weak<UIView>(layersButton)), true;
    }
    if (panel->goBack()) return true;
    if (hasPanel()) return false;
    if (layerView->isExpanded()) return layerView->collapsePanel(), true;
    if (!carouselController) return false;
    hideCarousel();
    return true;
}
