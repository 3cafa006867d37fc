#include "Vantile/export/PageFilm.h"

#include "Vantile/document/EditorModel.h"
#include "platform/media/AVVideoComposition.h"

PageFilm::PageFilm(const EditorModel& page, CGSize size)
    : clips(page.makeComposition()) {
    // The backdrop is an element of its own behind them, with its place and its filters.
    const ClipInstructions made = page.makeClipInstructions(clips, nullptr, CGRect({}, size));
    pictures = made.pictures(size);
    pictures->frameDuration = frameDuration(size, made.frameRate);
    pictures->colorPrimaries = pictures->colorTransferFunction = pictures->colorYCbCrMatrix =
        QStringLiteral("ITU_R_709_2");
}

CMTime frameDuration(CGSize size, double frameRate) {
    constexpr double usual = 30, fullHD = 1920 * 1080;
    if (!(frameRate > 0)) return {1, qint32(usual)};
    const bool isLarge = size.width * size.height > fullHD;
    return {1000, qint32((isLarge ? std::min(frameRate, usual) : frameRate) * 1000)};
}
