#include "Vantile/toolbars/VideoEditorToolbarController.h"

#include "Vantile/video/VideoEditorView.h"

namespace {

constexpr double lowest = 108, highest = 297, radius = 20;
constexpr CGSize grabberSize{64, 4};
constexpr double grabberTop = 8;

} // namespace

VideoEditorToolbarController::VideoEditorToolbarController()
    : videoEditorView(make<VideoEditorView>())
    , grabber(make<UIView>()) {}

VideoEditorToolbarController::~VideoEditorToolbarController() = default;

CGSize VideoEditorToolbarController::preferredSize() const {
    return {BasePullUpSheetController::preferredSize().width, highest};
}

std::vector<double> VideoEditorToolbarController::middleStickyPoints() const {
    return {lowest};
}

void VideoEditorToolbarController::viewDidLoad() {
    BasePullUpSheetController::viewDidLoad();
    view()->setBackgroundColor(UIColor::named(QStringLiteral("toolbarBackgroundColor")));
    view()->setClipsToBounds(true);
    view()->layer()->setCornerRadius(radius);
    view()->layer()->setMaskedCorners(CornerMask::topLeft | CornerMask::topRight);
    grabber->setBackgroundColor(UIColor::gray(1, 0.3));
    grabber->layer()->setCornerRadius(grabberSize.height / 2);
    videoEditorView->setAllowsTimelineZoom(true);
    view()->addSubview(videoEditorView);
    view()->addSubview(grabber);
}

void VideoEditorToolbarController::viewDidLayoutSubviews() {
    BasePullUpSheetController::viewDidLayoutSubviews();
    videoEditorView->setFrame(view()->bounds());
    grabber->setFrame(
        {(view()->bounds().width() - grabberSize.width) / 2, grabberTop, grabberSize.width, grabberSize.height});
}

void VideoEditorToolbarController::removeFromParent() {
    BasePullUpSheetController::removeFromParent();
    videoEditorView->pause();
}
