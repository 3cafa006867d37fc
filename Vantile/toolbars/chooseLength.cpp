/*
 * Hands on a picked asset unchanged if it is no video or a short one; for a longer video it first
 * presents a trimmer and adds the chosen part. A video without a video track throws before either
 * callback is called.
 */
#include "Vantile/toolbars/chooseLength.h"

#include "PellamFoundation/media/Assets.h"
#include "Vantile/imports/unreadableFile.h"
#include "Vantile/video/TrimViewController.h"
#include "platform/media/AVAsset.h"

void presentTrimmer(UIViewController& screen, const QUrl& film, const std::optional<CMTimeRange>& initialRange,
                    std::function<void(const CMTimeRange&)> use, std::function<void()> givenUp) {
    // It goes with the screen, however that is closed.
    struct Answer {
        // Runs when the last copy of the save handler is gone. The answer is shared because
        // `std::function` copies what it holds, and the end of a mere copy must not count as
        // giving up.
        ~Answer() {
            if (otherwise) otherwise();
        }
        std::function<void()> otherwise;
    };
    const auto answer = std::make_shared<Answer>(std::move(givenUp));
    const auto trimmer = make<TrimViewController>(film, initialRange);
    // The trimmer owns this handler, so a strong reference back would keep both alive and
    // `givenUp` would never come.
    trimmer->saveHandler = [open = Weak<TrimViewController>(trimmer), use, answer](const QUrl&,
                                                                                   const CMTimeRange& range) {
        // Cleared first, so that closing the trimmer no longer counts as giving up.
        answer->otherwise = nullptr;
        if (const auto trimmer = open.lock()) trimmer->dismiss(true);
        use(range);
    };
    screen.present(trimmer, true);
}

void chooseLength(UIViewController& screen, PickedAsset asset, std::function<void(const PickedAsset&)> use,
                  std::function<void()> givenUp) {
    constexpr double longestClip = 300;
    if (!asset.isVideo) return use(asset);
    const auto film = make<AVURLAsset>(asset.url);
    if (film->tracks(AVMediaType::video).empty()) throw unreadableFile(true);
    // Exactly 300 seconds still pass whole.
    if (videoDuration(*film).seconds() <= longestClip) return use(asset);
    const auto takePart = [use, asset](const CMTimeRange& range) mutable {
        asset.part = range;
        use(asset);
    };
    presentTrimmer(screen, asset.url, std::nullopt, takePart, std::move(givenUp));
}
