/*
 * Keeps one player and swaps the film in it by page number; an index without a bundled film
 * empties the player instead of failing.
 */
#include "Vantile/onboarding/VideoPlayerManager.h"

#include "OrvaneKit/Texts.h"

using namespace Qt::StringLiterals;

VideoPlayerManager::VideoPlayerManager(int index) {
    replaceItem(index);
}

void VideoPlayerManager::play(int index) {
    replaceItem(index);
    player->play();
}

void VideoPlayerManager::replaceItem(int index) {
    const auto film = bundleVideoURL(u"onboardingProject%1"_s.arg(index));
    player->replaceCurrentItem(film ? make<AVPlayerItem>(Ref<AVAsset>(make<AVURLAsset>(*film))) : nullptr);
}
