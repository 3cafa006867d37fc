#include "Vantile/canvas/PeelOffInteraction.h"

#include "PellamFoundation/Images.h"
#include "PellamFoundation/Rects.h"
#include "Vantile/canvas/GestureStates.h"
#include "Vantile/canvas/StickerView.h"
#include "Vantile/catalogue/model/StickerModel.h"
#include "platform/ui/UILongPressGestureRecognizer.h"
#include "platform/ui/UIPanGestureRecognizer.h"
#include "platform/ui/UIWindow.h"

PeelOffInteraction::PeelOffInteraction(std::function<Sticker()> sticker)
    : sticker(std::move(sticker))
    , gestureRecognizer(make<UILongPressGestureRecognizer>(this, &PeelOffInteraction::held)) {
    gestureRecognizer->minimumPressDuration = 0.2;
    gestureRecognizer->delegate = this;
}

void PeelOffInteraction::willMoveToView(UIView*) {
    if (view()) view()->removeGestureRecognizer(gestureRecognizer);
}

void PeelOffInteraction::didMoveToView(UIView* view) {
    if (view) view->addGestureRecognizer(gestureRecognizer);
}

bool PeelOffInteraction::shouldBeRequiredToFailBy(const UIGestureRecognizer&, const UIGestureRecognizer& other) {
    return dynamic_cast<const UIPanGestureRecognizer*>(&other) != nullptr;
}

void PeelOffInteraction::held(UILongPressGestureRecognizer& press) {
    if (hasBegun(press)) peelOff(press);
    if (!stickerView || !stickerView->isPeeledOff()) return;
    if (isOver(press)) return layDown();
    const CGPoint corner = press.locationIn(nullptr) - offset;
    stickerView->setFrame(CGRect(corner, stickerView->bounds().size));
    if (hasBegun(press)) return;
    if (const auto told = delegate.lock()) told->peelOffInteractionDidMove(stickerView->frame());
}

void PeelOffInteraction::peelOff(const UILongPressGestureRecognizer& press) {
    // The last one is still on its way down.
    if (stickerView || !view() || !view()->window()) return;
    peeled = sticker();
    if (!peeled.image) return;
    const CGRect place = aspectFitRect(view()->bounds(), aspectRatio(peeled.image));
    stickerView = make<StickerView>(peeled.image, view()->convertTo(nullptr, place), true);
    view()->window()->addSubview(stickerView);
    stickerView->setPeeled(true);
    offset = press.locationIn(stickerView.get());
    view()->setAlpha(0);
    if (const auto told = delegate.lock()) told->peelOffInteractionDidBegin(*this);
}

void PeelOffInteraction::layDown() {
    stickerView->setPeeled(false, weakly(this, [cell = Weak<UIView>(view())](PeelOffInteraction& self) {
                               if (const auto living = cell.lock()) living->setAlpha(1);
                               const Ref<StickerView> floating = std::exchange(self.stickerView, nullptr);
                               if (const auto told = self.delegate.lock(); told && self.peeled.model)
                                   told->peelOffInteractionDidEnd(self.peeled.model, floating->frame());
                               floating->removeFromSuperview();
                           }));
}
