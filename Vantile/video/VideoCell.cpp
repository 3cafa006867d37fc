#include "Vantile/video/VideoCell.h"

#include "Vantile/video/PhotoView.h"
#include "platform/graphics/UIImage.h"
#include "platform/photos/PHAsset.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UIScreen.h"

#include <cmath>

using namespace Qt::StringLiterals;

namespace {

class FilmPicture final : public PhotoView {
public:
    FilmPicture() {
        picture->setContentMode(UIViewContentMode::scaleAspectFill);
        picture->setClipsToBounds(true);
        picture->pinToEdges();
        addSubview(picture);
    }

protected:
    CGSize targetSize() const override { return bounds().size * UIScreen::main().scale(); }
    void imageDidLoad(const Ref<UIImage>& image) override { picture->setImage(image); }

private:
    const Ref<UIImageView> picture = make<UIImageView>();
};

} // namespace

VideoCell::VideoCell()
    : photoView(make<FilmPicture>())
    , durationLabel(make<UILabel>()) {
    durationLabel->setFont(UIFont::system(10, UIFont::Weight::medium).withMonospacedDigits());
    durationLabel->setTextAlignment(NSTextAlignment::right);
    durationLabel->layer()->setShadowOpacity(0.6);
    durationLabel->layer()->setShadowRadius(1);
    durationLabel->layer()->setShadowOffset({0, 1});
    contentView()->addSubview(photoView);
    contentView()->addSubview(durationLabel);
}

void VideoCell::show(const Ref<PHAsset>& film) {
    layoutIfNeeded();
    photoView->setAsset(film);
    const int seconds = int(std::lround(film->duration()));
    durationLabel->setText(u"%1:%2"_s.arg(seconds / 60).arg(seconds % 60, 2, 10, QLatin1Char('0')));
}

void VideoCell::prepareForReuse() {
    photoView->setAsset(nullptr);
}

void VideoCell::layoutSubviews() {
    const CGSize size = bounds().size;
    photoView->setFrame(bounds());
    durationLabel->setFrame({8, size.height - 20, size.width - 16, 14});
}
