/*
 * Draws one tutorial as a rounded card: a picture over the full area, a gradient at its foot, and
 * an emoji and a title on top of that. The constructor builds and pins the views once, and their
 * order of adding is their order in depth. setCurrentItem then changes the contents alone, so a
 * cell can be given another item at any time.
 */
#include "Vantile/onboarding/TutorialCell.h"

#include "PellamFoundation/views/Views.h"
#include "Vantile/onboarding/TutorialsManager.h"
#include "platform/graphics/UIImage.h"
#include "platform/layers/CAGradientLayer.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UILabel.h"

using namespace Qt::StringLiterals;

namespace {

constexpr double padding = 12, emojiWidth = 22, gap = 7, shade = 84;

} // namespace

TutorialCell::TutorialCell(const CGRect& frame)
    : UICollectionViewCell(frame)
    , imageView(make<UIImageView>())
    , emojiLabel(make<UILabel>())
    , titleLabel(make<UILabel>()) {
    contentView()->setBackgroundColor(UIColor::named(u"toolbarItemBackgroundColor"_s));
    // Without clipping the picture, which fills the card with scaleAspectFill, would stick out
    // over the rounded corners.
    contentView()->setClipsToBounds(true);
    contentView()->layer()->setCornerRadius(16);
    contentView()->layer()->setBorderWidth(0.5);
    contentView()->layer()->setBorderColor(UIColor::white().withAlphaComponent(0.12));

    imageView->setContentMode(UIViewContentMode::scaleAspectFill);
    contentView()->addSubview(imageView);
    fillSuperview(*imageView);

    // The words stand on the darker foot of the picture.
    const auto foot = make<CAGradientLayer>();
    const UIColor ground = UIColor::named(u"toolbarBackgroundColor"_s);
    // Both colours are the same ground and differ in opacity, so the picture fades into it from
    // clear to nine tenths.
    foot->setColors({ground.withAlphaComponent(0), ground.withAlphaComponent(0.9)});
    const auto shadow = make<UIView>(CGRect(), foot);
    shadow->setUserInteractionEnabled(false);
    shadow->pin(Anchor::left);
    shadow->pin(Anchor::right);
    shadow->pin(Anchor::bottom);
    shadow->pin(Anchor::height, shade);
    contentView()->addSubview(shadow);

    emojiLabel->setFont(UIFont::system(18));
    titleLabel->setFont(UIFont::system(13, UIFont::Weight::semibold));
    titleLabel->setTextColor(UIColor::white());
    titleLabel->setNumberOfLines(2);
    // The title begins at 12 + 22 + 7 = 41. The emoji has a fixed space whatever its real width,
    // so titles line up from card to card.
    titleLabel->pin(Anchor::left, padding + emojiWidth + gap);
    titleLabel->pin(Anchor::right, -padding / 2);
    titleLabel->pin(Anchor::bottom, -padding);
    contentView()->addSubview(titleLabel);
    emojiLabel->pin(Anchor::left, padding);
    // The emoji follows the middle of the title, whether that has one line or two. The title has
    // to be in the view before it is used as an anchor.
    emojiLabel->pin(Anchor::centerY, *titleLabel, Anchor::centerY);
    contentView()->addSubview(emojiLabel);
}

// Without an item both texts are emptied. Text, emoji and picture are set on every call, so
// nothing of the item before is left. An id of crop asks for the picture tutorial_crop.
void TutorialCell::setCurrentItem(const Ref<TutorialInfo>& item) {
    emojiLabel->setText(item ? item->emoji : QString());
    titleLabel->setText(item ? item->localizedTitle() : QString());
    const QString picture = item ? u"tutorial_"_s + item->id : QString();
    imageView->setImage(UIImage::named(picture));
}
