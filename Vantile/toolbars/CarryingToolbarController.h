#pragma once

#include "Vantile/canvas/PeelOffInteraction.h"
#include "Vantile/toolbars/BaseEditToolbarController.h"

// A list of new things, which can be carried to the page. Meanwhile it makes room.
class CarryingToolbarController : public BaseEditToolbarController, public PeelOffInteractionDelegate {
protected:
    using BaseEditToolbarController::BaseEditToolbarController;

    // Shows whether the thing would lie on the page, and says so. The frame is that in the window.
    virtual bool showCarried(const CGRect& frame) = 0;
    // Only on the page. The angle is in degrees.
    virtual void drop(const Ref<Object>& thing, const CGRect& frame, double angle) = 0;

private:
    void peelOffInteractionDidBegin(PeelOffInteraction& interaction) override;
    void peelOffInteractionDidMove(const CGRect& frame) override;
    bool peelOffInteractionMayDrop() const override { return isOverPage; }
    void peelOffInteractionWasCancelled() override;
    void peelOffInteractionDidEnd(const Ref<Object>& thing, const CGRect& frame, double angle) override;
    void setPeelStarted(bool hasStarted);

    bool peelStarted = false;
    bool isOverPage = false;
};
