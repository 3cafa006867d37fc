/*
 * Shows the thumbnail of a project in the middle of a dark view. The file is unpacked and read
 * first, which also sets the size the view would like to have; each layout then fits the picture
 * into the room there is. The image view exists from the constructor on, so the picture may be set
 * before the view is loaded.
 */
#include "extensions/preview/PreviewViewController.h"

#include "extensions/project/PellamProject.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIImageView.h"

#include <QImageReader>
#include <QTemporaryDir>

namespace {

constexpr double margin = 24;

} // namespace

PreviewViewController::PreviewViewController()
    : thumbnailImageView(make<UIImageView>()) {}

void PreviewViewController::preparePreviewOfFile(const QString& project) {
    // Goes with its contents at the end of this method, so the picture is read into memory here.
    const QTemporaryDir folder;
    const QImage picture = QImageReader(PellamProject::extractProjectThumbnail(project, folder.path()), "png").read();
    // Such pictures are made for lists. Larger than that they would be blurred.
    const CGSize shown{picture.width() * 2.0, picture.height() * 2.0};
    // Without a picture the preferred size is left alone. 300 by 400 asks for 648 by 848.
    if (!picture.isNull()) setPreferredContentSize({shown.width + 2 * margin, shown.height + 2 * margin});
    thumbnailImageView->setImage(picture.isNull() ? nullptr : make<UIImage>(make<CGImage>(picture)));
}

void PreviewViewController::viewDidLoad() {
    UIViewController::viewDidLoad();
    view()->setBackgroundColor({0x0F / 255.0, 0x0E / 255.0, 0x0D / 255.0, 1});
    thumbnailImageView->setClipsToBounds(true);
    thumbnailImageView->layer()->setCornerRadius(16);
    view()->addSubview(thumbnailImageView);
}

void PreviewViewController::viewDidLayoutSubviews() {
    UIViewController::viewDidLayoutSubviews();
    const auto picture = thumbnailImageView->image();
    // The division below needs its size.
    if (!picture) return;
    const CGRect room = view()->bounds().insetBy(margin, margin);
    // The smaller ratio keeps all of it in sight: 300 by 400 in a room of 600 by 1000 is doubled,
    // not taken 2.5 times.
    const double part = std::min(room.width() / picture->size().width, room.height() / picture->size().height);
    const CGSize shown{std::max(picture->size().width * part, 0.0), std::max(picture->size().height * part, 0.0)};
    thumbnailImageView->setFrame(
        {room.midX() - shown.width / 2, room.midY() - shown.height / 2, shown.width, shown.height});
}
