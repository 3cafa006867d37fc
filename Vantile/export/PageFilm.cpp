/*
 * Prepares the clips of a page for an export session: a composition with the media, and a video
 * composition with size, frame duration and colours. A page with clips supplies its own
 * instructions; for one without, a single still clip gives the film its length. Both ways use the
 * same colours and the same rule for the frame rate.
 */
#include "Vantile/export/PageFilm.h"

#include "Vantile/document/EditorModel.h"
#include "platform/media/AVAsset.h"
#include "platform/media/AVMutableComposition.h"
#include "platform/media/AVVideoComposition.h"

using namespace Qt::StringLiterals;

namespace {

void setColors(AVMutableVideoComposition& pictures) {
    pictures.colorPrimaries = pictures.colorTransferFunction = pictures.colorYCbCrMatrix = u"ITU_R_709_2"_s;
}

} // namespace

PageFilm::PageFilm(const EditorModel& page, CGSize size)
    : clips(page.makeComposition()) {
    // The backdrop is an element of its own behind them, with its place and its filters.
    const ClipInstructions made = page.makeClipInstructions(clips, nullptr, CGRect({}, size));
    pictures = made.pictures(size);
    pictures->frameDuration = frameDuration(size, made.frameRate);
    setColors(*pictures);
}

PageFilm::PageFilm(const QUrl& still, CGSize size)
    : clips{.composition = make<AVMutableComposition>()} {
    const auto clip = make<AVURLAsset>(still);
    const Ref<AVAssetTrack> source = clip->tracks(AVMediaType::video).at(0);
    clips.composition->addMutableTrack(AVMediaType::video)->insertTimeRange(source->timeRange(), *source, CMTime::zero);
    pictures = make<AVMutableVideoComposition>(*clips.composition);
    pictures->renderSize = size;
    // Zero stands for no rate of its own, which gives the usual 30.
    pictures->frameDuration = frameDuration(size, 0);
    setColors(*pictures);
}

CMTime frameDuration(CGSize size, double frameRate) {
    constexpr double usual = 30, fullHD = 1920 * 1080;
    // Put this way round, the condition catches NaN as well as zero and negative rates.
    if (!(frameRate > 0)) return {1, qint32(usual)};
    const bool isLarge = size.width * size.height > fullHD;
    // Thousandths keep fractions of a rate: 12.5 becomes 1000/12500 of a second. At 3840 by 2160,
    // a rate of 60 is lowered to 30, so 1000/30000.
    return {1000, qint32((isLarge ? std::min(frameRate, usual) : frameRate) * 1000)};
}
