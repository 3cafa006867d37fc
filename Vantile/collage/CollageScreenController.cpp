#include "Vantile/collage/CollageScreenController.h"

#include "OrvaneKit/OrvaneAlert.h"
#include "PellamComponents/AnimatedCloudView.h"
#include "Vantile/imports/PickedAsset.h"
#include "platform/declarative/UIHostingController.h"
#include "platform/foundation/Format.h"
#include "platform/foundation/Localized.h"
#include "platform/ui/UINavigationBar.h"
#include "platform/ui/UINavigationController.h"

using namespace Qt::StringLiterals;

CollageScreenController::CollageScreenController()
    : bar(make<UINavigationBar>()) {}

CollageScreenController::~CollageScreenController() = default;

Ref<UINavigationController> CollageScreenController::stack(const Ref<CollageScreenController>& root) {
    const auto screens = make<UINavigationController>(root);
    screens->setNavigationBarHidden(true, false);
    screens->setModalPresentationStyle(UIModalPresentationStyle::fullScreen);
    return screens;
}

std::vector<PickedAsset> CollageScreenController::usable(std::vector<PickedAsset> chosen, int cells) const {
    if (cells > 0 && std::ssize(chosen) > cells) {
        chosen.resize(std::size_t(cells));
        OrvaneAlert(format(localized("photos.most"), {cells}), QString()).cancelAction(u"common.ok_button"_s).show();
    }
    if (whyNoFilms.isEmpty() || std::erase_if(chosen, [](const auto& each) { return each.isVideo; }) == 0)
        return chosen;
    OrvaneAlert(u"error.title"_s, whyNoFilms).cancelAction(u"common.ok_button"_s).show();
    return chosen;
}

void CollageScreenController::viewDidLoad() {
    const auto light = make<UIHostingController>(AnimatedCloudView());
    addChild(light);
    light->view()->setFrame(view()->bounds());
    light->view()->setAutoresizingMask(UIViewAutoresizing::flexibleSize);
    view()->addSubview(light->view());
    light->didMoveToParent(this);

    bar->backgroundView()->setHidden(true);
    bar->show(navigationItem(), false, false);
    view()->addSubview(bar);
}

void CollageScreenController::viewDidLayoutSubviews() {
    bar->setFrame({0, 0, view()->bounds().width(), UINavigationBar::height});
}
