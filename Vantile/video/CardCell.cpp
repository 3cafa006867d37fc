#include "Vantile/video/CardCell.h"

#include "Vantile/items/VideoItem.h"
#include "Vantile/video/model/ClipTiming.h"
#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/NumberTexts.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "platform/media/AVAsset.h"
#include "platform/media/AVAssetImageGenerator.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UILabel.h"

#include <limits>

using namespace Qt::StringLiterals;

namespace {

constexpr double cornerRadius = 12, ringWidth = 3;
constexpr double labelMargin = 5, labelHeight = 18, labelTop = 24, labelRadius = 7;
const QString jiggle = u"jiggle"_s;

} // namespace

CardCell::CardCell(const Ref<VideoItem>& clip)
    : clip(clip)
    , imageView(make<UIImageView>())
    , durationLabel(make<UILabel>()) {
    setBackgroundColor(UIColor::gray(0.12));
    imageView->setContentMode(UIImageView::ContentMode::scaleAspectFill);
    imageView->setClipsToBounds(true);
    imageView->layer()->setCornerRadius(cornerRadius);
    durationLabel->setFont(UIFont::system(12, UIFont::Weight::semibold));
    durationLabel->setTextColor(UIColor::white());
    durationLabel->setTextAlignment(NSTextAlignment::center);
    durationLabel->setBackgroundColor(UIColor::gray(0, 0.45));
    durationLabel->setClipsToBounds(true);
    durationLabel->layer()->setCornerRadius(labelRadius);
    addSubview(imageView);
    addSubview(durationLabel);
    layer()->setCornerRadius(cornerRadius);
}

void CardCell::setDuration(double seconds) {
    durationLabel->setText(secondsText(seconds, 1));
}

void CardCell::setHighlighted(bool isHighlighted) {
    if (std::exchange(highlighted, isHighlighted) != isHighlighted) showRing();
}

void CardCell::setMarked(bool isMarked) {
    if (std::exchange(marked, isMarked) != isMarked) showRing();
}

void CardCell::showRing() {
    layer()->setBorderColor(marked ? UIColor::white() : UIColor::named(u"premium_subtitles"_s));
    layer()->setBorderWidth(highlighted || marked ? ringWidth : 0);
}

void CardCell::setLifted(bool isLifted) {
    constexpr double scale = 1.08;
    layer()->setShadowOffset({0, 4});
    layer()->setShadowRadius(8);
    layer()->setShadowOpacity(isLifted ? 0.35 : 0);
    setTransform(isLifted ? CGAffineTransform::scale(scale, scale) : CGAffineTransform());
    setAlpha(isLifted ? 0.95 : 1);
}

void CardCell::setJiggling(bool isJiggling, int place) {
    if (!isJiggling) return layer()->removeAnimation(jiggle);
    if (layer()->animation(jiggle)) return;
    constexpr double angle = 0.022;
    const auto swing = make<CAKeyframeAnimation>(u"transform.rotation.z"_s);
    swing->values = {-angle, angle, -angle};
    swing->duration = 0.16;
    swing->repeatCount = std::numeric_limits<double>::infinity();
    swing->isAdditive = true;
    swing->timeOffset = place % 4 * 0.04;
    layer()->add(*swing, jiggle);
}

bool CardCell::hasPicture() const {
    return shownStart == trimStart(*clip).seconds();
}

void CardCell::loadPicture(std::function<void()> completion) {
    const CMTime start = trimStart(*clip);
    // A film that cannot be read is asked once.
    shownStart = start.seconds();
    if (!clip->asset()) return completion();
    const auto generator = make<AVAssetImageGenerator>(clip->asset());
    generator->appliesPreferredTrackTransform = true;
    generator->maximumSize = {200, 200};
    generator->generateCGImagesAsynchronously(
        {start}, [self = Weak<CardCell>(this), completion = std::move(completion)](CMTime, const Ref<CGImage>& picture,
                                                                                   auto, const auto&) {
            DispatchQueue::main().async([self, completion, picture] {
                const auto card = self.lock();
                if (card && picture) card->imageView->setImage(make<UIImage>(picture));
                completion();
            });
        });
}

void CardCell::layoutSubviews() {
    UIView::layoutSubviews();
    const CGSize size = bounds().size;
    imageView->setFrame({{}, size});
    durationLabel->setFrame({labelMargin, size.height - labelTop, size.width - 2 * labelMargin, labelHeight});
}
