#include "PellamFoundation/Rects.h"
#include "PellamFoundation/Transforms.h"
#include "Vantile/canvas/BaseEditorView.h"
#include "Vantile/catalogue/model/StickerModel.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/editor/BaseEditorViewController.h"
#include "Vantile/editor/middleFrame.h"
#include "Vantile/imports/StickerURL.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/rendering/PreviewRenderView.h"
#include "Vantile/store/Project.h"

#include <algorithm>
#include <cmath>

namespace {

// Of the page: a new picture leaves something of it to be seen.
constexpr double partOfPage = 0.7, partForSticker = 0.4;

// Around the place, when that is taken: what comes together lies in a loose heap.
CGRect besideOthers(const EditorModel& page, const CGRect& frame) {
    constexpr double hair = 1e-6;
    constexpr CGPoint aside{0.06, 0.04}, sides[] = {{1, 1}, {-1, -1}, {1, -1}, {-1, 1}};
    const auto isTaken = [&](CGPoint place) {
        return std::ranges::any_of(page.previewModels.get(), [&](const Ref<EditorPreviewModel>& other) {
            const CGPoint distance = center(other->normFrame) - place;
            return std::hypot(distance.x, distance.y) < hair;
        });
    };
    CGPoint place = center(frame);
    for (int i = 0; isTaken(place); ++i) {
        const CGPoint side = sides[i % 4];
        const int ring = i / 4 + 1;
        place = center(frame) + CGPoint{side.x * aside.x, side.y * aside.y} * ring;
    }
    return centered(frame, place);
}

} // namespace

void BaseEditorViewController::add(const Ref<EditorPreviewModel>& model) {
    page()->addModel(model);
    page()->select(model->id);
}

Ref<EditorPreviewModel> BaseEditorViewController::addStickerItem(const Ref<StickerModel>& sticker) {
    const double ratio = make<Sticker>(sticker)->aspectRatio();
    return addStickerItem(sticker, besideOthers(*page(), middleFrame(*page(), ratio, partForSticker)), 0);
}

Ref<EditorPreviewModel> BaseEditorViewController::addStickerItem(const Ref<StickerModel>& sticker, const CGRect& place,
                                                                 double angle) {
    panel->expectAddition();
    const auto item = make<Sticker>(sticker, std::nullopt, sticker->tintColor());
    const auto model =
        make<EditorPreviewModel>(item, make<ItemAdditionalInfo>(), rotated({}, 0, 0, float(angle)), place);
    model->regenerateImage(nullptr, false);
    add(model);
    return model;
}

void BaseEditorViewController::selectStickersToolbarDidSelect(const Ref<StickerModel>& sticker) {
    finishTool();
    addStickerItem(sticker);
}

void BaseEditorViewController::selectStickersToolbarDidSelect(const StickerURL& picture) {
    finishTool();
    panel->expectAddition();
    addStickers({picture});
}

Ref<EditorPreviewModel> BaseEditorViewController::addStickerItem(const StickerURL& source) {
    const auto sticker = makeSticker(source, project->url());
    if (!sticker) return nullptr;
    const double part = sticker->kind() == StickerKind::symbol ? partForSticker : partOfPage;
    const CGRect middle = middleFrame(*page(), sticker->aspectRatio(), part);
    const auto model =
        make<EditorPreviewModel>(sticker, make<ItemAdditionalInfo>(), CATransform3D(), besideOthers(*page(), middle));
    add(model);
    return model;
}
