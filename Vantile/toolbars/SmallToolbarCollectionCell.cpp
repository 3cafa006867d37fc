#include "Vantile/toolbars/SmallToolbarCollectionCell.h"

#include "Vantile/items/AnimationEffect.h"
#include "Vantile/toolbars/effectSample.h"
#include "animated-image/ZqAnimatedImageView.h"
#include "platform/graphics/UIImage.h"
#include "platform/layers/CAAnimation.h"
#include "platform/ui/UIImageView.h"

#include <limits>

using namespace Qt::StringLiterals;

SmallToolbarCollectionCell::SmallToolbarCollectionCell()
    : UICollectionViewCell({0, 0, width, height})
    , borderView(make<UIView>(CGRect(0, (height - width) / 2, width, width)))
    , imageView(make<UIImageView>()) {
    constexpr double radius = 12;
    borderView->layer()->setCornerRadius(radius);
    borderView->layer()->setBorderColor(UIColor::named(u"premium_subtitles"_s));
    borderView->setBackgroundColor(UIColor::named(u"toolbarItemBackgroundColor"_s));
    borderView->setClipsToBounds(true);
    imageView->setFrame(borderView->bounds());
    imageView->setTintColor(UIColor::white());
    borderView->addSubview(imageView);
    contentView()->addSubview(borderView);
}

void SmallToolbarCollectionCell::showNone() {
    imageView->setContentMode(UIViewContentMode::center);
    imageView->setImage(UIImage::named(u"smallNoneIcon"_s));
}

void SmallToolbarCollectionCell::showSample(const Ref<UIImage>& image) {
    imageView->setContentMode(sampleMode(image));
    imageView->setImage(image);
}

void SmallToolbarCollectionCell::play(AnimationEffect effect, const Ref<UIImage>& image) {
    const bool isSign = image->size().width < width && image->size().height < width;
    imageView->setContentMode(isSign ? UIViewContentMode::center : UIViewContentMode::scaleAspectFit);
    imageView->setImage(image);
    const Ref<CAAnimation> animation = makeAnimation(effect, imageView->bounds());
    animation->repeatCount = std::numeric_limits<double>::infinity();
    animation->beginTime = 1;
    imageView->layer()->add(*animation, u"animation"_s);
}

void SmallToolbarCollectionCell::playOver(const Ref<UIImage>& movingImage) {
    if (!movingView) {
        movingView = make<ZqAnimatedImageView>();
        movingView->setFrame(borderView->bounds());
        borderView->addSubview(movingView);
    }
    movingView->setImage(movingImage);
}

void SmallToolbarCollectionCell::setSelected(bool isSelected) {
    UICollectionViewCell::setSelected(isSelected);
    borderView->layer()->setBorderWidth(isSelected ? 2 : 0);
}

void SmallToolbarCollectionCell::prepareForReuse() {
    imageView->setImage(nullptr);
    imageView->layer()->removeAllAnimations();
    if (movingView) movingView->setImage(nullptr);
}
