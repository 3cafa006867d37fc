#include "platform/screens/AVPlayerViewController.h"

#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"
#include "platform/screens/PlayerControls.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UITapGestureRecognizer.h"
#include "platform/ui/columnsFor.h"

namespace {

constexpr double margin = 16, closeMargin = 8, besideControls = 12;
constexpr double controlsStay = 3, fading = 0.25, skipped = 5;

} // namespace

AVPlayerViewController::AVPlayerViewController()
    : film(make<AVPlayerLayer>())
    , controls(make<PlayerControls>())
    , closeButton(make<UIButton>(UIButtonConfiguration::floatingIcon())) {
    setModalPresentationStyle(UIModalPresentationStyle::fullScreen);
    closeButton->setImage(UIImage::system("xmark"));
    closeButton->setAccessibilityLabel(localized("close"));
    closeButton->on(UIControlEvents::touchUpInside,
                    weakly(this, [](AVPlayerViewController& self) { self.dismiss(true); }));
}

void AVPlayerViewController::loadView() {
    const auto view = make<UIView>();
    view->setBackgroundColor(UIColor::black());
    view->layer()->addSublayer(film);
    for (const Ref<UIView>& part : {Ref<UIView>(controls), Ref<UIView>(closeButton)}) {
        part->setAlpha(0);
        part->setUserInteractionEnabled(false);
        view->addSubview(part);
    }
    view->addGestureRecognizer(make<UITapGestureRecognizer>(this, &AVPlayerViewController::tapped));
    setView(view);
}

void AVPlayerViewController::setPlayer(const Ref<AVPlayer>& player) {
    film->setPlayer(player);
    controls->setPlayer(player);
    playing = {};
    if (player)
        playing = player->timeControlStatus().onChange(weakly(
            this, [](AVPlayerViewController& self) { self.showControls(self.areControlsShown || !self.parent()); }));
}

void AVPlayerViewController::viewWillAppear(bool) {
    closeButton->setHidden(parent() || !presentingViewController());
    if (!parent()) showControls(true);
}

void AVPlayerViewController::viewDidDisappear(bool) {
    hiding.cancel();
    if (player()) player()->pause();
}

void AVPlayerViewController::viewDidLayoutSubviews() {
    const CGRect room = view()->bounds();
    const UIEdgeInsets& covered = view()->safeAreaInsets();
    const double top = room.height() - covered.bottom - margin - PlayerControls::height;
    controls->setFrame(withinReach({margin, top, room.width() - 2 * margin, PlayerControls::height}));
    // Where there is room, nothing lies on the film.
    const bool isAlone = !parent() && isWideRoom(room.width());
    film->setFrame(isAlone ? CGRect(0, 0, room.width(), top - besideControls) : room);
    closeButton->setFrame({closeMargin, covered.top + closeMargin, 44, 44});
}

void AVPlayerViewController::tapped() {
    showControls(!areControlsShown);
}

void AVPlayerViewController::showControls(bool areShown) {
    hiding.cancel();
    if (areShown) hideControlsSoon();
    if (areControlsShown == areShown) return;
    areControlsShown = areShown;
    const Ref<UIView> parts[] = {controls, closeButton};
    for (const Ref<UIView>& part : parts) {
        part->setUserInteractionEnabled(areShown);
        UIView::animate(fading, [&] { part->setAlpha(areShown ? 1 : 0); });
    }
}

void AVPlayerViewController::hideControlsSoon() {
    hiding = DispatchQueue::main().asyncAfter(controlsStay, weakly(this, [](AVPlayerViewController& self) {
                                                  if (!self.player() || self.player()->rate() == 0) return;
                                                  if (self.controls->isScrubbing()) return self.hideControlsSoon();
                                                  self.showControls(false);
                                              }));
}

bool AVPlayerViewController::keyPressed(const UIKey& key) {
    const bool isSpace = key.code == UIKey::Code::character && key.characters == " ";
    if (key.code == UIKey::Code::escape && presentingViewController() && !parent()) {
        dismiss(true);
        return true;
    }
    if (!player()) return UIViewController::keyPressed(key);
    if (isSpace) {
        controls->playOrPause();
    } else if (key.code == UIKey::Code::left) {
        controls->skip(-skipped);
    } else if (key.code == UIKey::Code::right) {
        controls->skip(skipped);
    } else {
        return UIViewController::keyPressed(key);
    }
    return true;
}
