#include "PellamComponents/DottedView.h"
#include "PellamFoundation/Rects.h"
#include "Vantile/canvas/CanvasView.h"
#include "Vantile/canvas/EditorView.h"
#include "Vantile/canvas/MagnetLine.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/rendering/PreviewRenderView.h"

#include <algorithm>

struct EditorView::MagnetAxis {
    Magnet& magnet;
    DottedView& guide;
    Extent (*extent)(const CGRect&);
    double startInset;
    double endInset;
    unsigned alignment;
    std::function<void(double place)> moveGuide;
};

double EditorView::horizontalStep(const PreviewView& target, double step) {
    const auto moveGuide = [this](double x) { xMagnetView->setCenter({x, xMagnetView->center().y}); };
    return magnetStep(target, step,
                      {xMagnet, *xMagnetView, horizontalExtent, overlayInsets.left, overlayInsets.right,
                       horizontalMagnetAlignment(), moveGuide});
}

double EditorView::verticalStep(const PreviewView& target, double step) {
    const auto moveGuide = [this](double y) { yMagnetView->setCenter({yMagnetView->center().x, y}); };
    return magnetStep(target, step,
                      {yMagnet, *yMagnetView, verticalExtent, overlayInsets.top, overlayInsets.bottom,
                       verticalMagnetAlignment(), moveGuide});
}

double EditorView::magnetStep(const PreviewView& target, double step, const MagnetAxis& axis) {
    const double moved = axis.magnet.pull(step, [&](double way) -> std::optional<Magnet::Catch> {
        std::vector<MagnetLine> lines;
        const auto group = page()->groupWith(target.placebleModel->id);
        if (group && group->id == EditorGroupModel::rootID)
            lines = canvasLines(axis.extent(canvasView->bounds()).max, axis.startInset, axis.endInset);
        for (const auto& sibling : snapSiblings(target)) {
            const CGRect onCanvas = canvasView->convertFrom(sibling.get(), sibling->bounds());
            std::ranges::copy(elementLines(axis.extent(sibling->frame()), axis.extent(onCanvas), axis.alignment),
                              std::back_inserter(lines));
        }
        const auto caught = lineCrossed(lines, axis.extent(target.frame()), way);
        if (!caught) return std::nullopt;
        axis.guide.setDotted(caught->line.isOfElement);
        axis.moveGuide(caught->line.onCanvas);
        const double zoom = scaleX(canvasTransform), length = axis.extent(canvasView->bounds()).max * zoom;
        double hold = isExact ? Magnet::exactPageHold : Magnet::pageHold;
        if (caught->line.isOfElement)
            hold = elementHold(lines, length, isExact ? Magnet::exactItemHold : Magnet::itemHold);
        return Magnet::Catch{caught->way, hold / zoom};
    });
    axis.guide.setHidden(!axis.magnet.isHolding());
    return moved;
}

// The elements beside it that can be seen and moved, from front to back.
EditorView::ItemViews EditorView::snapSiblings(const PreviewView& target) const {
    ItemViews siblings;
    const QString& own = target.placebleModel->id;
    const auto group = page()->groupWith(own);
    if (!group) return siblings;
    for (const QString& id : group->tree.get()) {
        const auto model = id == own ? nullptr : group->previewModel(id);
        if (!model || model->additionalInfo->isHidden || model->additionalInfo->isLocked) continue;
        const auto view = std::ranges::find_if(previews.get(), [&](const auto& each) { return each->model == model; });
        if (view != previews->end()) siblings.push_back(*view);
    }
    return siblings;
}

void EditorView::releaseMagnets() {
    for (Magnet* magnet : {&xMagnet, &yMagnet, &angleMagnet})
        magnet->release();
    xMagnetView->setHidden(true);
    yMagnetView->setHidden(true);
}
