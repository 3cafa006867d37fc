#include "Vantile/editor/EditorPanel.h"

#include "Vantile/canvas/BaseEditorView.h"
#include "Vantile/catalogue/PickerViewController.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/editor/BaseEditorViewController.h"
#include "Vantile/editor/EditorStrip.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/rendering/PreviewVideoView.h"
#include "Vantile/toolbars/EditToolbarController.h"
#include "Vantile/toolbars/SmallToolbarView.h"
#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/UserDefaults.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/KeyboardFocus.h"
#include "platform/ui/ReadTogether.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UISheetPresentationController.h"

#include <algorithm>
#include <typeinfo>

using namespace Qt::StringLiterals;

namespace {

using enum ToolbarItems;

constexpr double radius = 20;
const QString closedKey = u"editorPanelIsClosed"_s;

// Things that have the same tools.
QString kindOf(const PreviewView& view) {
    const auto* element = dynamic_cast<const PreviewContentView*>(&view);
    if (!element) return u"folder"_s;
    const Ref<ItemIdentifiable> item = element->item();
    const auto sticker = as<Sticker>(item);
    const Object& object = *item;
    return QString::fromLatin1(typeid(object).name()) + (sticker ? QString::number(int(sticker->kind())) : QString());
}

// As long as they are open, a drag on the page is not about the thing itself.
bool takesHand(ToolbarItems tool) {
    return tool == mask || tool == shadow;
}

class PanelView final : public UIView, public ReadTogether {
public:
    bool keyPressed(const UIKey& key) override { return moveUpOrDown(*this, key) || UIView::keyPressed(key); }
};

// A text that is being written has nothing yet to be blurred.
bool isForWriting(ToolbarItems tool) {
    return tool == fonts || tool == color || tool == alignment;
}

// In one colour nothing of it can be read.
bool isSpoiltBy(const PreviewView& view, ToolbarItems tool) {
    const auto* element = dynamic_cast<const PreviewContentView*>(&view);
    return tool == color && element && element->model->additionalInfo->calendar.get();
}

} // namespace

EditorPanel::EditorPanel(BaseEditorViewController& editor)
    : view(make<PanelView>())
    , editor(editor)
    , cross(make<UIButton>(UIButtonConfiguration::barIcon()))
    , note(make<UILabel>()) {
    view->setBackgroundColor(UIColor::named(u"toolbarBackgroundColor"_s));
    view->layer()->setCornerRadius(radius);
    view->setClipsToBounds(true);
    view->setHidden(true);
    cross->setImage(UIImage::system(u"xmark"_s, {11, UIImageSymbolWeight::semibold}));
    cross->setTintColor(UIColor::gray(1, 0.6));
    cross->setAccessibilityLabel(localized("common.close_button"));
    cross->on(UIControlEvents::touchUpInside, weakly(this, [](EditorPanel& self) { self.setIsOpen(false); }));
    view->addSubview(cross);
    note->setText(localized("editor.all_clips"));
    note->setFont(UIFont::system(12, UIFont::Weight::semibold));
    note->setTextColor(UIColor::named(u"premium_subtitles"_s));
    view->addSubview(note);
}

EditorPanel::~EditorPanel() = default;

void EditorPanel::setFrame(const CGRect& frame) {
    view->setFrame(frame);
    cross->setFrame({frame.width() - 36, 0, 32, 24});
    note->setFrame({24, 4, frame.width() - 72, 18});
}

bool EditorPanel::isOpen() const {
    return editor.hasPanel() && !editor.controlsHidden && !UserDefaults::standard().bool_(closedKey);
}

void EditorPanel::setIsOpen(bool isNowOpen) {
    if (isOpen() == isNowOpen) return;
    UserDefaults::standard().set(!isNowOpen, closedKey);
    if (!isNowOpen) show(nullptr, nullptr);
    if (openingChanged) openingChanged();
}

// What it shows

void EditorPanel::fillSoon() {
    if (std::exchange(isDue, true)) return;
    DispatchQueue::main().async(weakly(this, [](EditorPanel& self) {
        self.isDue = false;
        self.fill();
    }));
}

void EditorPanel::fill() {
    if (!editor.hasPanel() && editor.aboveTool()) return;
    if (!isOpen()) return show(nullptr, nullptr);
    const auto& [status, selected, template_] = editor.baseEditorView->focusedPreview.get();
    const bool isOnlyMoved = status && !(status & (FocusInfoOptions::selected | FocusInfoOptions::editing));
    if (isOnlyMoved) return;
    const Ref<PreviewView> next = selected || !restingItem ? selected : restingItem();
    const bool isNew = std::exchange(isAdding, false) && isList() && next;
    if (isNew) added.insert(next->placebleModel->id);
    if (isList() && next && added.contains(next->placebleModel->id)) return markTool();
    if (content && item == next && fitsStrip()) return markTool();
    const auto offered = next ? EditToolbarController::controls(*next) : std::vector<ToolbarItems>();
    offered.empty() ? fillWithOffers() : fillWithTool(next, toolFor(next, offered));
}

// Colour for one, colour for the next, also if that is of another kind. What takes the hand opens by a click only.
ToolbarItems EditorPanel::toolFor(const Ref<PreviewView>& next, const std::vector<ToolbarItems>& offered) const {
    const bool isWritten = editor.isTyping();
    const auto suits = [&](ToolbarItems wanted) {
        return std::ranges::find(offered, wanted) != offered.end() && !takesHand(wanted) &&
               !isSpoiltBy(*next, wanted) && (!isWritten || isForWriting(wanted));
    };
    const auto open = as<EditToolbarController>(content);
    if (open && suits(open->currentControl())) return open->currentControl();
    const auto last = lastTools.find(kindOf(*next));
    if (last != lastTools.end() && suits(last->second)) return last->second;
    if (isWritten && suits(fonts)) return fonts;
    return isSpoiltBy(*next, offered.front()) ? offered[1] : offered.front();
}

bool EditorPanel::isList() const {
    return content && !item && !maker && !as<PickerViewController>(content);
}

void EditorPanel::comeForward() {
    setIsOpen(true);
    if (wanted) wanted();
}

void EditorPanel::setIsCovered(bool isCovered) {
    view->setHidden(!content || isCovered);
    if (std::exchange(hasCover, isCovered) == isCovered) return;
    // Nobody would see why a drag on the page moves the mask.
    const auto open = as<EditToolbarController>(content);
    if (open && item) takeHand(isCovered ? ToolbarItems() : open->currentControl().get());
    markTool();
}

void EditorPanel::showAdd() {
    comeForward();
    fillWithOffers();
    expectEntry(*content->view());
}

void EditorPanel::fillWithOffers() {
    isToolChosen = false;
    if (as<PickerViewController>(content)) return markTool();
    const auto picker = make<PickerViewController>();
    picker->staysOpen = true;
    picker->delegate = &editor;
    show(picker, nullptr);
}

void EditorPanel::showList(const Ref<BaseEditToolbarController>& list) {
    comeForward();
    returnKeys = keptPlaceOfKeys(*editor.view());
    show(list, nullptr);
    expectEntry(*list->view());
}

void EditorPanel::showTool(const Ref<PreviewView>& next, ToolbarItems tool) {
    comeForward();
    isToolChosen = true;
    fillWithTool(next, tool);
    expectEntry(*content->view());
}

// Where a tool has taken the place of the strip, the panel has all others. That of backdrops always has its own.
bool EditorPanel::fitsStrip() const {
    const auto open = item ? as<EditToolbarController>(content) : nullptr;
    return !open || open->hidesBar == !editor.strip->isReplaced();
}

Ref<EditToolbarController> EditorPanel::chosenTool() const {
    return isToolChosen && item ? as<EditToolbarController>(content) : nullptr;
}

void EditorPanel::fillWithTool(const Ref<PreviewView>& next, ToolbarItems wanted) {
    if (!takesHand(wanted)) lastTools[kindOf(*next)] = wanted;
    const auto open = as<EditToolbarController>(content);
    const auto has = [&] {
        return std::ranges::find(open->availableControls(), wanted) != open->availableControls().end();
    };
    if (open && item == next && fitsStrip() && has()) {
        closeWhatItOpened();
        open->setCurrentControl(wanted);
        return markTool();
    }
    const auto toolbar = editor.makeTool(next, wanted);
    toolbar->hidesBar = !editor.strip->isReplaced();
    show(toolbar, next);
    const auto& tool = toolbar->currentControl();
    // A sticker that becomes one of another kind brings its own tool.
    toolSubscription = joined(tool.sink(weakly(this, [](EditorPanel& self, ToolbarItems now) { self.takeHand(now); })),
                              tool.afterChange(weakly(this, [](EditorPanel& self) { self.markTool(); })));
}

bool EditorPanel::showMade(const Maker& make) {
    if (!editor.hasPanel()) return false;
    const auto returning = keptPlaceOfKeys(*editor.view());
    if (!fillWithMade(make)) return false;
    returnKeys = returning;
    comeForward();
    if (content) expectEntry(*content->view());
    return true;
}

bool EditorPanel::fillWithMade(const Maker& make) {
    const Ref<UIViewController> next = make();
    if (!next) return false;
    if (editor.baseEditorView->focusedPreview->preview) editor.baseEditorView->clearFocus();
    show(next, nullptr);
    maker = make;
    markTool();
    return true;
}

void EditorPanel::renew() {
    if (maker && content && !fillWithMade(Maker(maker))) fillWithOffers();
}

void EditorPanel::show(const Ref<UIViewController>& next, const Ref<PreviewView>& about) {
    toolSubscription = {};
    if (const auto old = std::exchange(content, next)) {
        closeWhatItOpened();
        old->willMoveToParent(nullptr);
        old->view()->removeFromSuperview();
        old->removeFromParent();
        // It may be what has called.
        DispatchQueue::main().async([old] {});
        takeHand(ToolbarItems());
    }
    item = about;
    note->setHidden(!as<PreviewVideoView>(about) || editor.page()->videoClips.size() < 2);
    maker = nullptr;
    added.clear();
    setIsCovered(hasCover);
    if (next) {
        UIView::performWithoutAnimation([&] {
            editor.addChild(next);
            next->view()->setFrame(view->bounds());
            next->view()->setAutoresizingMask(UIViewAutoresizing::flexibleSize);
            view->insertSubview(next->view(), 0);
            next->didMoveToParent(&editor);
            next->view()->layoutIfNeeded();
        });
    }
    markTool();
}

// Colours and symbols, which lie over it. A tool may stand in its place, too, and has a life of its own.
void EditorPanel::closeWhatItOpened() {
    const auto above = editor.presentedViewController();
    if (above != editor.aboveTool()) return;
    const auto sheet = above ? as<UISheetPresentationController>(above->presentationController()) : nullptr;
    if (sheet && sheet->shape() == UISheetPresentationController::Shape::panel) above->dismiss(false);
}

void EditorPanel::takeHand(ToolbarItems now) {
    editor.baseEditorView->setGesturesMode(now == mask     ? GesturesMode::mask
                                           : now == shadow ? GesturesMode::shadow
                                                           : GesturesMode::common);
}

void EditorPanel::markTool() {
    if (contentChanged) contentChanged();
    const auto open = hasCover ? nullptr : as<EditToolbarController>(content);
    editor.smallToolbar->markTool(open && item ? std::optional(open->currentControl().get()) : std::nullopt,
                                  content && !hasCover && !item && !maker);
}

void EditorPanel::reload() {
    // What has just been selected gets a panel of its own in a moment.
    const Ref<PreviewView> selected = editor.baseEditorView->focusedPreview->preview;
    if (item && selected && item != selected) return;
    // It shows what was there before, and belongs to a panel that is made anew now.
    closeWhatItOpened();
    if (const auto open = as<EditToolbarController>(content)) return open->reloadPanels();
    renew();
}

bool EditorPanel::leaveLook() {
    const auto open = as<EditToolbarController>(content);
    if (!open || !item || !takesHand(open->currentControl())) return false;
    if (open->goBack()) return true;
    showTool(item, open->availableControls().front());
    return true;
}

bool EditorPanel::goBack() {
    const auto tool = as<BaseEditToolbarController>(content);
    if (tool && !item && tool->goBack()) return true;
    if (!isList() && !maker) return false;
    showAdd();
    if (returnKeys) returnKeys();
    return true;
}
