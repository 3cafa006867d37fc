#include "Vantile/editor/EditorStrip.h"

#include "PellamComponents/SmallSlider.h"
#include "Vantile/canvas/BaseEditorView.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/editor/BaseEditorViewController.h"
#include "Vantile/editor/SmallToolbarActions.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/rendering/FastFontUpdateDelegate.h"
#include "Vantile/rendering/PreviewRenderView.h"
#include "Vantile/toolbars/EditToolbarController.h"
#include "Vantile/toolbars/EffectFamily.h"
#include "Vantile/toolbars/SmallToolbarAnimationsView.h"
#include "Vantile/toolbars/SmallToolbarCell.h"
#include "Vantile/toolbars/SmallToolbarOperationView.h"
#include "Vantile/toolbars/SmallToolbarSliderView.h"
#include "Vantile/toolbars/SmallToolbarSubtitlesView.h"
#include "Vantile/toolbars/SmallToolbarView.h"
#include "Vantile/toolbars/openBackgroundRemoval.h"
#include "Vantile/toolbars/openPhotoEditor.h"

namespace {

using Type = SmallToolbarType;

bool isForWriting(const Type& action) {
    return action.kind == Type::font || action.kind == Type::color || action.kind == Type::alignment ||
           action.kind == Type::textCase;
}

} // namespace

EditorStrip::EditorStrip(BaseEditorViewController& editor)
    : editor(editor)
    , view(editor.smallToolbar) {}

void EditorStrip::show(const EditMode& mode) {
    current = mode;
    update();
}

EditMode EditorStrip::shownMode() const {
    const Ref<PreviewView> item = editor.baseEditorView->focusedPreview->preview;
    return editor.hasPanel() && item && current.kind == EditMode::input ? EditMode{EditMode::selected, item} : current;
}

void EditorStrip::update() {
    const EditMode mode = shownMode();
    const bool hasElement = mode.kind != EditMode::none;
    const StripPlace place = !editor.editsPage() ? StripPlace::room
                             : editor.hasPanel() ? StripPlace::besidePanel
                                                 : StripPlace::page;
    const auto actions =
        hasElement ? smallToolbarActions(
                         mode, *editor.page(), place,
                         weakly(this, [](EditorStrip& self, SmallToolbarAction& action) { self.perform(action); }))
                   : editor.extraSmallToolbarActions();
    const auto element = mode.kind == EditMode::selected ? as<PreviewContentView>(mode.preview) : nullptr;
    view->keepsPlaces = editor.hasPanel();
    view->isForSelection = hasElement;
    view->showAddCell = !hasElement || mode.kind == EditMode::selected;
    view->setActions(actions, element ? element->model : nullptr);
    followElement();
    updateVisibility();
}

// Undo and other tools give the element another item, or take the film from behind it.
void EditorStrip::followElement() {
    const auto follow = weakly(this, [](EditorStrip& self) {
        if (!self.view->customView()) self.update();
    });
    subscriptions.clear();
    subscriptions.add(editor.page()->videoAsset.afterChange(follow));
    if (const auto element = as<PreviewContentView>(current.preview))
        subscriptions.add(element->model->item.afterChange(follow));
}

void EditorStrip::setIsReplaced(bool isReplaced) {
    hasReplacement = isReplaced;
    updateVisibility();
}

// There is nothing to offer for what is only being chosen.
void EditorStrip::updateVisibility() {
    view->setHidden(editor.controlsHidden || hasReplacement || current.kind == EditMode::create);
}

void EditorStrip::perform(SmallToolbarAction& action) {
    // On a wide screen all tools are there while a text is written, but only some are about the letters.
    if (editor.hasPanel() && editor.isTyping() && !isForWriting(action.type)) editor.finishTool();
    const EditMode mode = shownMode();
    // A text without letters has gone by then.
    if (!mode.preview) return;
    if (performInPanel(action, mode) || performInPlace(action, mode, *editor.page())) return;
    const auto element = as<PreviewContentView>(mode.preview);
    const auto panel = action.type->panel();
    if (const auto family = effectFamily(panel); family && mode.kind != EditMode::input)
        return view->showCustomView(make<SmallToolbarOperationView>(element->model, *family), false);
    switch (action.type->kind) {
    case Type::keyboard:
    case Type::drawing:
    case Type::calendar:
        return editor.showEditToolbar(mode.preview);
    case Type::opacity:
        return showOpacity();
    case Type::crop:
        return openPhotoEditor(element->model, PhotoEditorViewController::LaunchMode::crop);
    case Type::removeBG:
        editor.finishTool();
        return openBackgroundRemoval(element->model);
    case Type::rotate:
        return editor.openRotate3DToolbar(mode.preview);
    case Type::effect:
        return view->showCustomView(make<SmallToolbarAnimationsView>(mode.preview, editor.page()), false);
    case Type::subtitlesEffect: {
        std::function<void()> showAll;
        if (EditToolbarController::hasControl(*mode.preview, ToolbarItems::effect))
            showAll = weakly(this, [](auto& self) { self.openPanel(ToolbarItems::effect); });
        return view->showCustomView(
            make<SmallToolbarSubtitlesView>(element->model, editor.page()->thumbnailImage, showAll), false);
    }
    case Type::lineSpacing:
    case Type::letterSpacing:
        if (mode.kind == EditMode::input) return showSpacing(action);
        [[fallthrough]];
    default:
        if (panel) openPanel(*panel);
    }
}

bool EditorStrip::performInPanel(const SmallToolbarAction& action, const EditMode& mode) {
    if (!editor.hasPanel()) return false;
    const auto tool = action.type->panelBeside();
    if (!tool || !EditToolbarController::hasControl(*mode.preview, *tool)) return false;
    // Whoever writes goes on writing while the letters change.
    editor.isTyping() ? editor.panel->showTool(mode.preview, *tool) : openPanel(*tool);
    return true;
}

// What is being typed is finished first.
void EditorStrip::openPanel(ToolbarItems control) {
    if (current.kind == EditMode::input) editor.finishTool();
    if (const Ref<PreviewView> item = current.preview) editor.showEditToolbar(item, control);
}

void EditorStrip::showOpacity() {
    const Ref<BaseAdditionalInfo> settings = current.preview->additionalInfo();
    const auto panel = make<SmallToolbarSliderView>();
    panel->follow(settings->alpha);
    panel->model = current.preview->placebleModel;
    panel->handler = [settings](double value) { settings->alpha = value; };
    panel->toolbarActionCell->setAction(make<SmallToolbarAction>(
        Type::settings, weakly(this, [](auto& self) { self.openPanel(ToolbarItems::alpha); })));
    panel->setTitle(Type(Type::opacity).title());
    view->showCustomView(panel, true);
}

void EditorStrip::showSpacing(const SmallToolbarAction& action) {
    constexpr double widest = 100;
    const auto element = as<PreviewContentView>(current.preview);
    const auto font = element ? as<Font>(element->item()) : nullptr;
    if (!font) return;
    const bool isOfLines = action.type->kind == Type::lineSpacing;
    const auto panel = make<SmallToolbarSliderView>();
    panel->sliderView->minValue = -widest;
    panel->sliderView->maxValue = widest;
    panel->follow(isOfLines ? font->lineSpacing : font->letterSpacing);
    panel->model = element->model;
    panel->handler = [isOfLines, weak = Weak<PreviewContentView>(element)](double value) {
        const auto living = weak.lock();
        auto* typed = dynamic_cast<FastFontUpdateDelegate*>(living.get());
        if (!typed) return;
        if (isOfLines) {
            typed->updateLineSpacing(value);
        } else {
            typed->updateLetterSpacing(value);
        }
    };
    panel->toolbarActionCell->setAction(make<SmallToolbarAction>(
        Type::settings, weakly(this, [](auto& self) { self.openPanel(ToolbarItems::alignment); })));
    panel->setTitle(action.type->title());
    view->showCustomView(panel, true);
}
