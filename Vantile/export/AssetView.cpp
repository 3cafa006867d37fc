#include "Vantile/export/AssetView.h"

#include "PellamFoundation/Images.h"
#include "PellamFoundation/Rects.h"
#include "PellamFoundation/media/Assets.h"
#include "animated-image/ZqAnimatedImageView.h"
#include "platform/screens/AVPlayerViewController.h"

#include <algorithm>
#include <numbers>

using namespace Qt::StringLiterals;

namespace {

constexpr double cornerRadius = 16, sideRoom = 16;

void roundCorners(UIView& view) {
    view.layer()->setCornerRadius(cornerRadius);
    view.setClipsToBounds(true);
}

// Clockwise, and then to the other side.
double angle(std::size_t page) {
    const double degrees = std::min(4.0 * double(page + 1), 16.0);
    return (page % 2 == 0 ? degrees : -degrees) * std::numbers::pi / 180;
}

} // namespace

AssetView::AssetView()
    : placeholder(make<UIImageView>()) {
    placeholder->setBackgroundColor(UIColor::named(u"fontBackground"_s));
    placeholder->setContentMode(UIViewContentMode::scaleAspectFill);
    roundCorners(*placeholder);
    addSubview(placeholder);
}

void AssetView::showPlaceholder(const Ref<UIImage>& image, double ratio) {
    placeholder->setImage(image);
    this->ratio = ratio;
    setNeedsLayout();
}

void AssetView::showImage(const Ref<UIImage>& image) {
    clear();
    placeholder->setHidden(true);
    if (image) show(make<ZqAnimatedImageView>(image), aspectRatio(image));
}

void AssetView::show(const Ref<UIView>& next, double nextRatio) {
    content = next;
    ratio = nextRatio;
    roundCorners(*content);
    insertSubviewAbove(content, *placeholder);
    setNeedsLayout();
}

// The placeholder is seen through the player until that has its first picture.
void AssetView::showFilm(const QUrl& file) {
    clear();
    const auto asset = make<AVURLAsset>(file);
    player = make<AVPlayerViewController>();
    player->setPlayer(make<AVPlayer>(make<AVPlayerItem>(asset)));
    const auto host = controller.lock();
    if (host) host->addChild(player);
    player->view()->setBackgroundColor(UIColor::clear());
    show(player->view(), videoNaturalRatio(*asset));
    if (host) player->didMoveToParent(host.get());
    if (playAutomatically) player->player()->play();
}

void AssetView::showPageImages(const std::vector<Ref<UIImage>>& images) {
    for (const Ref<UIView>& page : std::exchange(pages, {}))
        page->removeFromSuperview();
    if (images.size() >= 2) {
        for (const Ref<UIImage>& image : images) {
            const auto page = make<UIImageView>(image);
            page->setContentMode(UIViewContentMode::scaleAspectFit);
            roundCorners(*page);
            // Pages that are alike can be told apart.
            page->layer()->setBorderWidth(0.5);
            page->layer()->setBorderColor(UIColor::gray(0, 0.24));
            insertSubview(page, 0);
            pages.push_back(page);
        }
    }
    setNeedsLayout();
}

void AssetView::clear() {
    showPageImages({});
    removePlayer();
    if (content) content->removeFromSuperview();
    content = nullptr;
    placeholder->setHidden(false);
}

void AssetView::pause() {
    if (player) player->player()->pause();
}

void AssetView::removePlayer() {
    if (!player) return;
    pause();
    player->willMoveToParent(nullptr);
    player->view()->removeFromSuperview();
    player->removeFromParent();
    player = nullptr;
}

void AssetView::layoutSubviews() {
    const CGRect place = aspectFitRect(bounds(), ratio);
    placeholder->setFrame(place);
    if (content) {
        content->setFrame(place);
        content->setHidden(!pages.empty());
    }
    // The one that is turned most has to fit, too. At the sides there is a little more room.
    double turn = 0;
    for (std::size_t i = 0; i < pages.size(); ++i)
        turn = std::max(turn, std::abs(angle(i)));
    const CGRect turned = applying(place, CGAffineTransform::rotation(turn));
    const double scale =
        std::min((bounds().width() + 2 * sideRoom) / turned.width(), bounds().height() / turned.height());
    for (std::size_t i = 0; i < pages.size(); ++i) {
        pages[i]->setTransform({});
        pages[i]->setFrame(place);
        pages[i]->setTransform(CGAffineTransform::rotation(angle(i)).scaledBy(scale, scale));
    }
}

void AssetView::removeFromSuperview() {
    removePlayer();
    UIView::removeFromSuperview();
}
