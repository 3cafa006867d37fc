#include "extensions/preview/PreviewViewController.h"

#include "extensions/project/PellamProject.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIImageView.h"

#include <QImageReader>
#include <QTemporaryDir>

PreviewViewController::PreviewViewController()
    : thumbnailImageView(make<UIImageView>()) {}

void PreviewViewController::preparePreviewOfFile(const QString& project) {
    const QTemporaryDir folder;
    const QImage picture = QImageReader(PellamProject::extractProjectThumbnail(project, folder.path()), "png").read();
    thumbnailImageView->setImage(picture.isNull() ? nullptr : make<UIImage>(make<CGImage>(picture)));
}

void PreviewViewController::viewDidLoad() {
    UIViewController::viewDidLoad();
    view()->setBackgroundColor(UIColor::black());
    thumbnailImageView->setContentMode(UIViewContentMode::scaleAspectFit);
    view()->addSubview(thumbnailImageView);
}

void PreviewViewController::viewDidLayoutSubviews() {
    UIViewController::viewDidLayoutSubviews();
    thumbnailImageView->setFrame(view()->bounds());
}
