/*
 * Tells a delegate the height of a sheet after each layout, and gives the usual tools their size
 * and look. The moves that the header handles go through the same `notifyDelegate`, so an override
 * of it sees them too.
 */
#include "Vantile/toolbars/base/ToolbarController.h"

#include "platform/ui/UIScreen.h"
#include "platform/ui/UIView.h"

using namespace Qt::StringLiterals;

namespace {

constexpr double radius = 20, roomAbove = 100;

} // namespace

BasePullUpSheetController::~BasePullUpSheetController() = default;

void BasePullUpSheetController::viewWillLayoutSubviews() {
    PullUpSheetController::viewWillLayoutSubviews();
    notifyDelegate(false, view()->frame().height());
}

void BasePullUpSheetController::notifyDelegate(bool animated, double height) {
    // The delegate is held weakly; once it is gone, nobody is told.
    if (const auto told = pullUpDelegate.lock()) told->pullUpSheetControllerDidMove(height, animated);
}

// Asking for the view would load it, so until then the width of the screen stands in.
CGSize ToolbarController::preferredSize() const {
    const double width = isViewLoaded() ? const_cast<ToolbarController&>(*this).view()->frame().width()
                                        : UIScreen::main().bounds().width();
    return {width, UIScreen::main().bounds().height() - roomAbove};
}

void ToolbarController::viewDidLoad() {
    BasePullUpSheetController::viewDidLoad();
    view()->setBackgroundColor(UIColor::named(u"toolbarBackgroundColor"_s));
    // Without clipping, subviews would stick out of the round corners.
    view()->setClipsToBounds(true);
    view()->layer()->setCornerRadius(radius);
    view()->layer()->setMaskedCorners(CornerMask::topLeft | CornerMask::topRight);
}
