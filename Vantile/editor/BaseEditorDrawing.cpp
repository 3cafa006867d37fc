#include "PellamFoundation/Rects.h"
#include "Vantile/canvas/EditorView.h"
#include "Vantile/document/EditorGroupModel.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/editor/BaseEditorViewController.h"
#include "Vantile/items/Drawing.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/rendering/PreviewRenderView.h"
#include "platform/foundation/Analytics.h"
#include "platform/ui/UISheetPresentationController.h"

namespace {

// From the points of a drawing to those of the page on which it lies.
CGAffineTransform wayOntoPage(const EditorPreviewModel& element, const PKDrawing& drawing, CGSize page) {
    const CGRect ink = drawing.bounds(), frame = element.globalFrame();
    const CGPoint from = center(ink), to = center(frame);
    return CGAffineTransform::translation(-from.x, -from.y)
        .concatenating(CGAffineTransform::scale(frame.width() * page.width / ink.width(),
                                                frame.height() * page.height / ink.height()))
        .concatenating(element.globalTransform().affine())
        .concatenating(CGAffineTransform::translation(to.x * page.width, to.y * page.height));
}

} // namespace

void BaseEditorViewController::nodePickerDidSelectDrawing() {
    reportEvent(QStringLiteral("Editor"), {{"ShowDrawingController", QString()}});
    showDrawingToolbar(nullptr);
}

void BaseEditorViewController::showDrawingToolbar(const Ref<PreviewRenderView>& edited) {
    // Strokes that cannot be read are kept as they are; new ones lie beside them.
    if (edited && as<Drawing>(edited->item())->drawing->strokes().empty()) return showDrawingToolbar(nullptr);
    finishTool();
    hideCarousel();
    if (const auto zoomed = as<EditorView>(baseEditorView)) zoomed->showWholePage();
    if (!edited) baseEditorView->clearFocus();
    const auto toolbar = make<PencilToolbarController>();
    const double height = toolbar->preferredSize().height;
    setHeaderStyle({HeaderStyle::none, height});

    // It keeps its points while the page makes room for the tool.
    const CGSize size = page()->editorFrame->size;
    const auto canvas = make<PKCanvasView>(CGRect({}, size));
    if (edited) {
        const PKDrawing drawing = as<Drawing>(edited->item())->drawing;
        canvas->setDrawing(drawing.transformed(wayOntoPage(*edited->model, drawing, size)));
        canvas->setAlpha(edited->additionalInfo()->alpha);
        edited->setAlpha(0);
        edited->setShowOutline(false);
    }
    baseEditorView->overviewView->addSubview(canvas);
    toolSubscription = page()->editorFrame.sink([canvas = Weak<PKCanvasView>(canvas), size](const CGRect& frame) {
        const auto shown = canvas.lock();
        if (!shown) return;
        shown->setCenter({frame.width() / 2, frame.height() / 2});
        shown->setTransform(CGAffineTransform::scale(frame.width() / size.width, frame.height() / size.height));
    });

    toolbar->delegate = this;
    toolbar->canvasView = canvas;
    toolbar->setupToolPicker();
    smallToolbarMode = {.kind = EditMode::create};
    updateSmallToolbar();
    presentSheet(toolbar, {UISheetPresentationControllerDetent::custom(height)},
                 weakly(this, [canvas, edited, before = canvas->drawing()](auto& self) {
                     canvas->removeFromSuperview();
                     if (edited) {
                         edited->setAlpha(1);
                         edited->setShowOutline(true);
                     }
                     self.setHeaderStyle({});
                     if (!(canvas->drawing() == before)) self.take(canvas->drawing(), canvas->bounds().size, edited);
                     self.focusWillChange(self.baseEditorView->focusedPreview);
                 }));
}

void BaseEditorViewController::take(const PKDrawing& drawing, CGSize size, const Ref<PreviewRenderView>& edited) {
    const CGRect ink = drawing.bounds();
    const CGRect frame(ink.minX() / size.width, ink.minY() / size.height, ink.width() / size.width,
                       ink.height() / size.height);
    if (!edited) {
        if (ink.width() * ink.height() > 1)
            add(make<EditorPreviewModel>(make<Drawing>(drawing), make<ItemAdditionalInfo>(), CATransform3D(), frame));
        return;
    }
    const Ref<EditorPreviewModel> model = edited->model;
    if (ink.isEmpty()) return page()->removeModel(model);
    const auto group = model->group.lock();
    const EditorGroupModel::Placement place =
        group ? group->convertFromParentSpace(frame, CATransform3D()) : EditorGroupModel::Placement{frame, {}};
    model->item = make<Drawing>(drawing);
    model->normFrame = place.frame;
    model->transform = place.transform;
    model->regenerateImage(model->item, false);
}
