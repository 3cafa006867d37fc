/*
 * Fills a collection cell with one project's picture at the project's own proportions. configure()
 * starts the load with a placeholder and records the aspect ratio, which layoutSubviews() later
 * turns into the picture's frame, so the cell has to be laid out again after each configure().
 * While the cell is highlighted, its content shrinks slightly.
 */
#include "Vantile/templates/FullscreenTemplateCell.h"

#include "PellamFoundation/BlurHash.h"
#include "PellamFoundation/Rects.h"
#include "Vantile/templates/OldTemplatesModels.h"
#include "Vantile/templates/templateFileURL.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/RemoteImageView.h"
#include "platform/ui/RemotePictures.h"

FullscreenTemplateCell::FullscreenTemplateCell()
    : imageView(make<RemoteImageView>()) {
    imageView->setContentMode(UIViewContentMode::scaleAspectFit);
    imageView->setClipsToBounds(true);
    contentView()->addSubview(imageView);
}

void FullscreenTemplateCell::configure(const ProjectModel& project) {
    setAccessibilityLabel(project._id);
    const auto preview = templateFileURL(project, project.previewUrl);
    const auto stored = preview ? RemotePictures::storedFile(*preview) : std::nullopt;
    // At least 1, because both the hash width and the aspect ratio divide by it.
    const double height = std::max<double>(double(project.height), 1);
    constexpr double hashHeight = 32;
    // A preview already on disk serves as the placeholder; otherwise the blur hash is decoded at a
    // height of 32, so 1080 by 1920 gives 18 by 32.
    const Ref<UIImage> placeholder =
        stored
            ? UIImage::fromFile(stored->toLocalFile())
            : decodeBlurHash(project.blurhash, {std::floor(double(project.width) * hashHeight / height), hashHeight});
    imageView->load(templateFileURL(project, project.imageUrl), placeholder);
    aspectRatio = std::max<double>(double(project.width), 1) / height;
    setNeedsLayout();
}

void FullscreenTemplateCell::setHighlighted(bool isHighlighted) {
    UICollectionViewCell::setHighlighted(isHighlighted);
    UIView::animate(isHighlighted ? 0.1 : 0.2, [&] {
        contentView()->setTransform(isHighlighted ? CGAffineTransform::scale(0.97, 0.97) : CGAffineTransform());
    });
}

void FullscreenTemplateCell::layoutSubviews() {
    UICollectionViewCell::layoutSubviews();
    imageView->setFrame(aspectFitRect(contentView()->bounds(), aspectRatio));
}
