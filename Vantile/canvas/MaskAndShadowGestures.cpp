#include "Vantile/canvas/MaskAndShadowGestures.h"

#include "PellamFoundation/Transforms.h"
#include "Vantile/canvas/GestureStates.h"
#include "Vantile/document/ModelPlaceble.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/SubtitleStyleInfo.h"
#include "Vantile/rendering/MovingInfoOptions.h"
#include "Vantile/rendering/PreviewView.h"
#include "Vantile/subtitles/model/Subtitles.h"
#include "platform/ui/UIPanGestureRecognizer.h"
#include "platform/ui/UIPinchGestureRecognizer.h"
#include "platform/ui/UIRotationGestureRecognizer.h"

#include <algorithm>
#include <numbers>

namespace {

template <class Change>
void changeMask(PreviewView& view, const UIGestureRecognizer& gesture, unsigned movement, Change change) {
    if (hasBegun(gesture)) {
        view.movingPreviewState |= movement;
        view.publishMovingState();
    }
    view.additionalInfo()->maskTransform.modify(change);
    if (isOver(gesture)) {
        view.movingPreviewState &= ~movement;
        view.publishMovingState();
    }
}

} // namespace

void shadowPanGesture(PreviewView& view, UIPanGestureRecognizer& pan) {
    ModelPlaceble& model = *view.placebleModel;
    if (hasBegun(pan)) model.modelChangeState = EditorPreviewModelState::editing;

    const CGPoint way = pan.translationIn(nullptr);
    pan.setTranslation({}, nullptr);
    const auto settings = view.additionalInfo();
    const CGSize old = settings->shadowOffset;
    const CGSize offset{std::clamp(old.width + way.x, -100.0, 100.0), std::clamp(old.height + way.y, -100.0, 100.0)};
    settings->shadowOffset = offset;
    const auto element = as<ItemAdditionalInfo>(settings);
    if (element && element->subtitles) element->subtitles->style->shadowOffset = offset;

    if (isOver(pan)) model.modelChangeState = EditorPreviewModelState::finished;
}

void maskPanGesture(PreviewView& view, UIPanGestureRecognizer& pan) {
    // Along the sides of the item, however that is turned.
    const CATransform3D turn = rotated({}, decomposed(view.layer()->transform()).rotation);
    const CGPoint way = applying(pan.translationIn(nullptr), turn.affine().inverted());
    pan.setTranslation({}, nullptr);
    changeMask(view, pan, MovingInfoOptions::move, [way](CATransform3D& mask) {
        mask.m41 += way.x;
        mask.m42 += way.y;
    });
}

void maskRotationGesture(PreviewView& view, UIRotationGestureRecognizer& rotation) {
    const double degrees = rotation.rotation() * 180 / std::numbers::pi;
    rotation.setRotation(0);
    changeMask(view, rotation, MovingInfoOptions::rotate,
               [degrees](CATransform3D& mask) { mask = rotated(mask, 0, 0, float(degrees)); });
}

void maskPinchGesture(PreviewView& view, UIPinchGestureRecognizer& pinch) {
    const double scale = pinch.scale();
    pinch.setScale(1);
    changeMask(view, pinch, MovingInfoOptions::scale,
               [scale](CATransform3D& mask) { mask = mask.scaledBy(scale, scale, scale); });
}
