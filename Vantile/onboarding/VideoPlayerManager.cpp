#include "Vantile/onboarding/VideoPlayerManager.h"

#include "OrvaneKit/Texts.h"

VideoPlayerManager::VideoPlayerManager(int index) {
    replaceItem(index);
}

void VideoPlayerManager::play(int index) {
    replaceItem(index);
    player->play();
}

void VideoPlayerManager::replaceItem(int index) {
    const auto film = bundleVideoURL(QStringLiteral("onboardingProject%1").arg(index));
    player->replaceCurrentItem(film ? make<AVPlayerItem>(Ref<AVAsset>(make<AVURLAsset>(*film))) : nullptr);
}
