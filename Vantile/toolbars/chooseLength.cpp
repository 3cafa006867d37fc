#include "Vantile/toolbars/chooseLength.h"

#include "PellamFoundation/media/Assets.h"
#include "Vantile/imports/unreadableFile.h"
#include "Vantile/video/TrimViewController.h"
#include "platform/media/AVAsset.h"

void presentTrimmer(UIViewController& screen, const QUrl& film, const std::optional<CMTimeRange>& initialRange,
                    std::function<void(const CMTimeRange&)> use) {
    const auto trimmer = make<TrimViewController>(film, initialRange);
    trimmer->saveHandler = [open = Weak<TrimViewController>(trimmer), use](const QUrl&, const CMTimeRange& range) {
        if (const auto trimmer = open.lock()) trimmer->dismiss(true);
        use(range);
    };
    screen.present(trimmer, true);
}

void chooseLength(UIViewController& screen, PickedAsset asset, std::function<void(const PickedAsset&)> use) {
    constexpr double longestClip = 300;
    if (!asset.isVideo) return use(asset);
    const auto film = make<AVURLAsset>(asset.url);
    if (film->tracks(AVMediaType::video).empty()) throw unreadableFile(true);
    if (videoDuration(*film).seconds() <= longestClip) return use(asset);
    presentTrimmer(screen, asset.url, std::nullopt, [use, asset](const CMTimeRange& range) mutable {
        asset.part = range;
        use(asset);
    });
}
