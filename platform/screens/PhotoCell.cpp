#include "platform/screens/PhotoCell.h"

#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UIScreen.h"

#include <cmath>

namespace {

constexpr double radius = 12, ring = 2, inset = 6, badgeSize = 22, noteHeight = 18, notePadding = 6;

QString noteOn(const PHAsset& asset) {
    if (asset.mediaSubtypes() & PHAssetMediaSubtype::photoLive) return localized("Live");
    if (asset.mediaType() != PHAssetMediaType::video) return {};
    const int seconds = int(std::lround(asset.duration()));
    return QString("%1:%2").arg(seconds / 60).arg(seconds % 60, 2, 10, QChar('0'));
}

} // namespace

PhotoCell::PhotoCell(const CGRect& frame)
    : UICollectionViewCell(frame)
    , picture(make<UIImageView>())
    , note(make<UILabel>())
    , badge(make<UILabel>()) {
    layer()->setCornerRadius(radius);
    layer()->setMasksToBounds(true);
    setBackgroundColor(UIColor::named("toolbarItemBackgroundColor"));
    picture->setContentMode(UIViewContentMode::scaleAspectFill);
    note->setFont(UIFont::system(10, UIFont::Weight::medium));
    note->setTextAlignment(NSTextAlignment::center);
    note->setBackgroundColor(UIColor::black().withAlphaComponent(0.6));
    note->layer()->setCornerRadius(noteHeight / 2);
    note->layer()->setMasksToBounds(true);
    badge->setFont(UIFont::system(13, UIFont::Weight::semibold));
    badge->setTextAlignment(NSTextAlignment::center);
    badge->setTextColor(UIColor::black());
    badge->setBackgroundColor(UIColor::white());
    badge->layer()->setCornerRadius(badgeSize / 2);
    badge->layer()->setMasksToBounds(true);
    for (const Ref<UIView>& part : std::initializer_list<Ref<UIView>>{picture, note, badge})
        contentView()->addSubview(part);
    setChosen(0, false);
}

PhotoCell::~PhotoCell() {
    PHImageManager::default_().cancelImageRequest(request);
}

void PhotoCell::prepareForReuse() {
    PHImageManager::default_().cancelImageRequest(request);
    picture->setImage(nullptr);
}

void PhotoCell::show(const Ref<PHAsset>& asset) {
    setAccessibilityLabel(asset->filename());
    note->setText(noteOn(*asset));
    note->setHidden(note->text().isEmpty());
    setNeedsLayout();
    const double side = bounds().width() * UIScreen::main().scale();
    request = PHImageManager::default_().requestImage(
        asset, {side, side}, PHImageContentMode::aspectFill,
        weakly(this, [](PhotoCell& self, const Ref<UIImage>& image) { self.picture->setImage(image); }));
}

void PhotoCell::setChosen(int number, bool showsNumber) {
    badge->setText(number > 0 ? QString::number(number) : QString());
    badge->setHidden(number == 0 || !showsNumber);
    picture->layer()->setBorderWidth(number > 0 ? ring : 0);
    picture->layer()->setBorderColor(UIColor::white());
    picture->layer()->setCornerRadius(radius);
}

void PhotoCell::setOffered(bool isOffered) {
    picture->setAlpha(isOffered ? 1 : 0.3);
}

void PhotoCell::layoutSubviews() {
    const CGRect room = contentView()->bounds();
    picture->setFrame(room);
    const double width = note->intrinsicContentSize().width + 2 * notePadding;
    note->setFrame({room.width() - inset - width, room.height() - inset - noteHeight, width, noteHeight});
    badge->setFrame({room.width() - inset - badgeSize, inset, badgeSize, badgeSize});
}
