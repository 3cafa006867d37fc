#include "Vantile/catalogue/ImageItemView.h"

#include "PellamFoundation/Images.h"
#include "Vantile/catalogue/ItemPreviews.h"
#include "Vantile/catalogue/model/TextFontModel.h"
#include "animated-image/ZqAnimatedImageView.h"
#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/UserDefaults.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIActivityIndicatorView.h"
#include "platform/ui/UIVisualEffectView.h"

using namespace Qt::StringLiterals;

namespace {

// In parts of the view's height.
struct Band {
    double top, height;
};

constexpr Band bandOf(ItemPosition position) {
    switch (position) {
    case ItemPosition::top:
        return {0.075, 0.7};
    case ItemPosition::center:
        return {0.15, 0.7};
    case ItemPosition::bottom:
        return {0.225, 0.7};
    case ItemPosition::full:
        break;
    }
    return {0.05, 0.9};
}

const DispatchQueue& decoding() {
    static const auto& queue =
        *new DispatchQueue("Vantile.imageItemView.backImageDecode", QualityOfService::userInitiated);
    return queue;
}

} // namespace

bool showsItemBackgrounds() {
    static const bool shows = UserDefaults::standard().bool_(u"showBackground"_s);
    return shows;
}

ImageItemView::ImageItemView(const CGRect& frame)
    : UIView(frame)
    , imageView(make<ZqAnimatedImageView>())
    , activityIndicator(make<UIActivityIndicatorView>()) {
    setUserInteractionEnabled(false);
    addSubview(imageView);
    addSubview(activityIndicator);
}

ImageItemView::~ImageItemView() = default;

void ImageItemView::setPosition(ItemPosition next) {
    if (position == next) return;
    position = next;
    setNeedsLayout();
}

void ImageItemView::setCustomText(const std::optional<QString>& text) {
    if (customText == text) return;
    customText = text;
    if (item) load();
}

void ImageItemView::setCurrentItem(const Ref<ItemModel>& next) {
    item = next;
    load();
    if (showsItemBackgrounds()) showBackImage();
}

void ImageItemView::load() {
    if (!item) {
        waiting.cancel();
        activityIndicator->stopAnimating();
        return imageView->setImage(nullptr);
    }
    imageView->setImage(nullptr);
    // Most pictures come before anybody could see a spinner.
    waiting.cancel();
    waiting = DispatchQueue::main().asyncAfter(
        0.3, weakly(this, [](ImageItemView& self) { self.activityIndicator->startAnimating(); }));
    const QString text = customText.value_or(as<TextFontModel>(item) ? item->localizedName() : QString());
    const auto show = weakly(this, [shown = item](ImageItemView& self, const Ref<UIImage>& image) {
        if (self.item == shown) self.show(image);
    });
    loadItemPreview(*this, item, text, show, isInToolbar);
}

void ImageItemView::show(const Ref<UIImage>& image) {
    waiting.cancel();
    activityIndicator->stopAnimating();
    // Fonts leave different room around their letters, which would make some samples small and low.
    imageView->setImage(image && customText ? trimmingTransparentBorders(image, true).image : image);
    setNeedsLayout();
}

void ImageItemView::showBackImage() {
    if (!backImageView) {
        backImageView = make<UIImageView>();
        backImageView->setContentMode(UIViewContentMode::scaleAspectFill);
        backImageView->setClipsToBounds(true);
        backImageView->pinToEdges();
        insertSubview(backImageView, 0);
        const auto glass = make<UIVisualEffectView>(UIBlurEffect{UIBlurEffect::Style::systemChromeMaterialDark});
        glass->pinToEdges();
        insertSubview(glass, 1);
    }
    backImageView->setImage(nullptr);
    const auto file = item ? item->backImageURL() : std::nullopt;
    if (!file) return;
    decoding().async([self = Weak<ImageItemView>(this), shown = item, path = file->toLocalFile()] {
        const Ref<UIImage> image = UIImage::fromFile(path);
        DispatchQueue::main().async([self, shown, image] {
            const auto view = self.lock();
            if (view && view->item == shown) view->backImageView->setImage(image);
        });
    });
}

void ImageItemView::layoutSubviews() {
    const CGSize size = bounds().size;
    const Band band = bandOf(position);
    CGRect frame(0.075 * size.width, band.top * size.height, 0.85 * size.width, band.height * size.height);
    if (customText) frame = bounds().insetBy(0.17 * size.width, 0.16 * size.height);
    imageView->setFrame(frame);
    // Short words are not blown up.
    const CGSize own = imageView->image() ? imageView->image()->size() : CGSize();
    const bool fits = own.width <= frame.width() && own.height <= frame.height();
    imageView->setContentMode(fits ? UIViewContentMode::center : UIViewContentMode::scaleAspectFit);
    const CGSize spinner = activityIndicator->intrinsicContentSize();
    activityIndicator->setFrame(
        {(size.width - spinner.width) / 2, (size.height - spinner.height) / 2, spinner.width, spinner.height});
}
