/*
 * Draws a bordered panel with an icon and a line of words in place of a picture or film, and
 * decides for an item whether that is called for. The decision is a static check of the item,
 * apart from the view, which is told only which of the two kinds it stands for.
 */
#include "Vantile/rendering/MissingFileView.h"

#include "Vantile/items/ImageItem.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/items/VideoItem.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Localized.h"
#include "platform/media/AVAsset.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UILabel.h"

using namespace Qt::StringLiterals;

MissingFileView::MissingFileView(bool isFilm)
    : icon(make<UIImageView>(UIImage::system(isFilm ? u"film"_s : u"photo"_s, {.pointSize = 24})))
    , words(make<UILabel>()) {
    setBackgroundColor(UIColor::named(u"toolbarItemBackgroundColor"_s));
    layer()->setBorderWidth(0.5);
    layer()->setBorderColor(UIColor::gray(1, 0.12));
    // Touches go through to what lies beneath.
    setUserInteractionEnabled(false);
    const UIColor quiet = UIColor::named(u"secondaryLabel"_s);
    icon->setTintColor(quiet);
    icon->setContentMode(UIViewContentMode::scaleAspectFit);
    words->setText(localized(isFilm ? u"editor.film_missing"_s : u"editor.photo_missing"_s));
    words->setFont(UIFont::system(13, UIFont::Weight::regular));
    words->setTextColor(quiet);
    words->setTextAlignment(NSTextAlignment::center);
    words->setAdjustsFontSizeToFitWidth(true);
    addSubview(icon);
    addSubview(words);
}

bool MissingFileView::isNeeded(ItemIdentifiable& item) {
    // What is still being read is not missing.
    if (const auto* photo = dynamic_cast<const ImageItem*>(&item)) return !photo->isSlowToRead() && !photo->image();
    // A sticker without an image name has no file to miss. Items of other kinds than these three
    // end at the last line with false.
    if (const auto* sticker = dynamic_cast<const Sticker*>(&item))
        return sticker->imageName && !sticker->isSlowToRead() && !sticker->image();
    auto* film = dynamic_cast<VideoItem*>(&item);
    // The tracks of a film that has been opened stay known when its file goes.
    return film && film->asset() &&
           (!FileManager::fileExists(film->asset()->url()) || film->asset()->tracks(AVMediaType::video).empty());
}

void MissingFileView::layoutSubviews() {
    UIView::layoutSubviews();
    constexpr double side = 28, gap = 4, line = 17;
    const CGSize size = bounds().size;
    // Icon, gap and line need 28 + 4 + 17 = 49. Below that the words are hidden and the icon is
    // centred alone.
    const bool hasRoom = size.height >= side + gap + line;
    // At a height of 100 the top is (100 - 28 - 21) / 2 = 25.5, and as much is left beneath the
    // words; at 40 it is 6.
    const double top = (size.height - side - (hasRoom ? gap + line : 0)) / 2;
    icon->setFrame({(size.width - side) / 2, top, side, side});
    words->setFrame({gap, top + side + gap, size.width - 2 * gap, line});
    words->setHidden(!hasRoom);
}
