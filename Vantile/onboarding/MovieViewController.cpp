/*
 * Plays a muted film from the bundle behind a controller's content. A subclass calls playVideo()
 * once it has a view, and the appearance callbacks then pause and resume the same player. If no
 * film is found, there is no player and the screen stays black.
 */
#include "Vantile/onboarding/MovieViewController.h"

#include "OrvaneKit/Texts.h"
#include "PellamFoundation/views/Views.h"
#include "platform/foundation/NotificationCenter.h"
#include "platform/media/AVPlayer.h"

void MovieViewController::playVideo(const QString& name, bool isInfinite, const Ref<UIView>& container) {
    const auto film = bundleVideoURL(name);
    if (!film) return;
    const auto item = make<AVPlayerItem>(Ref<AVAsset>(make<AVURLAsset>(*film)));
    avPlayer = make<AVPlayer>(item);
    avPlayer->setMuted(true);
    const auto picture = make<AVPlayerLayer>(avPlayer);
    picture->setVideoGravity(prefferedVideoGravity);
    const auto ground = make<UIView>(CGRect(), picture);
    // Touches go through the film to what lies around it.
    ground->setUserInteractionEnabled(false);
    // Without a container the film fills the controller's own view.
    const Ref<UIView> holder = container ? container : view();
    holder->insertSubview(ground, 0);
    fillSuperview(*ground);
    if (isInfinite) {
        // Bound to this item, so the end of another film doesn't restart this one. A player stops
        // at the end, hence both the jump back and the new start.
        end = NotificationCenter::default_().addObserver(AVPlayerItem::didPlayToEndTimeNotification,
                                                         weakly(this,
                                                                [](MovieViewController& self, const Notification&) {
                                                                    self.avPlayer->seek(CMTime::zero);
                                                                    self.avPlayer->play();
                                                                }),
                                                         item);
    }
    avPlayer->play();
}

void MovieViewController::viewWillAppear(bool) {
    view()->setBackgroundColor(UIColor::black());
    // Resumes after the pause in viewDidDisappear(), from where the film stood.
    if (avPlayer) avPlayer->play();
}

void MovieViewController::viewDidDisappear(bool) {
    if (avPlayer) avPlayer->pause();
}
