/*
 * Builds photos and stickers for the rendering tests and paints them, as on the canvas or as
 * exported, on a striped page. Pictures are written to a project folder and wrapped in models
 * whose frames are shares of the page. For the canvas, a PreviewRenderView is made, its pending
 * pictures are awaited and it is laid out on the page; for an export, exportView() supplies the
 * view. Both ways end in painted(), which turns the page's layers into an image that difference()
 * can compare.
 */
#include "tests/rendering/Elements.h"

#include "PellamFoundation/Rects.h"
#include "PellamFoundation/Transforms.h"
#include "Vantile/document/ElementImages.h"
#include "Vantile/items/ImageItem.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/rendering/ElementExport.h"
#include "Vantile/rendering/ElementLayers.h"
#include "Vantile/rendering/PreviewRenderView.h"
#include "animated-image/ZqImageEncoder.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/UUID.h"
#include "platform/graphics/ImageData.h"
#include "platform/layers/draw.h"

#include <QPainter>
#include <QPainterPath>

#include <cmath>

using namespace Qt::StringLiterals;

namespace {

// The picture has the size of the usual canvas and is stretched to the page, so the stripes grow
// with it: 20 high at the usual size, 60 at three times the size. Anything that reaches beyond the
// page is cut off.
Ref<UIView> stripes(CGSize size) {
    QImage picture(int(canvas.width), int(canvas.height), QImage::Format_RGB32);
    picture.fill(QColor(240, 200, 60));
    QPainter painter(&picture);
    for (int y = 0; y < picture.height(); y += 40)
        painter.fillRect(0, y, picture.width(), 20, QColor(40, 110, 160));
    painter.end();
    const auto ground = make<UIView>(CGRect({}, size));
    ground->layer()->setContents(make<CGImage>(picture));
    ground->layer()->setMasksToBounds(true);
    return ground;
}

// Layout has to be finished before the snapshot, and the image is cleared because a new QImage
// holds arbitrary pixels.
QImage painted(UIView& page, double scale, double time) {
    page.layoutIfNeeded();
    QImage result(int(page.bounds().width() * scale), int(page.bounds().height() * scale),
                  QImage::Format_ARGB32_Premultiplied);
    result.fill(0);
    draw(snapshot(*page.layer()), time, result, scale, page.bounds());
    return result;
}

CGRect placed(const EditorPreviewModel& element, double size) {
    return scaled(element.normFrame, canvas.width * size, canvas.height * size);
}

} // namespace

Elements::Elements()
    : project(appendingPathComponent(FileManager::documentDirectory(), u"project"_s)) {
    FileManager::createDirectory(project);
}

// Returns the bare name, to be looked up in the project folder. A fresh UUID keeps files apart;
// the ending is the same for PNG data.
QString Elements::write(const QByteArray& file) {
    const QString name = uuidString() + u".webp"_s;
    FileManager::write(file, appendingPathComponent(project, name));
    return name;
}

Ref<Sticker> Elements::stickerItem(const QByteArray& file) {
    return Sticker::withPicture(StickerKind::photo, write(file), project);
}

Ref<EditorPreviewModel> Elements::element(const Ref<ItemIdentifiable>& item, QSize picture, double width) {
    // Keeps the picture's proportions although width and height are shares of different sides. A
    // 240 by 180 picture of width 0.5 gets 0.375 on a square canvas, and starts at 0.25 and 0.3125
    // to be centred.
    const double height = width * picture.height() / picture.width() * canvas.width / canvas.height;
    return make<EditorPreviewModel>(item, make<ItemAdditionalInfo>(), CATransform3D(),
                                    CGRect((1 - width) / 2, (1 - height) / 2, width, height));
}

Ref<EditorPreviewModel> Elements::photo(const QImage& picture, double width) {
    const auto item = make<ImageItem>(write(pngData(make<CGImage>(picture))));
    item->projectURL = project;
    return element(item, picture.size(), width);
}

Ref<EditorPreviewModel> Elements::sticker(const QImage& picture, double width) {
    return element(stickerItem(pngData(make<CGImage>(picture))), picture.size(), width);
}

// Needs at least one frame, as the first one sets the proportions. Each is shown for 0.1 seconds,
// and lossless encoding keeps its pixels exact.
Ref<EditorPreviewModel> Elements::movingSticker(const std::vector<QImage>& frames, double width) {
    ZqImageEncoder file(ZqImageType::webp);
    file.lossless = true;
    for (const QImage& frame : frames)
        file.addImage(make<UIImage>(make<CGImage>(frame)), 0.1);
    return element(stickerItem(file.encode()), frames.front().size(), width);
}

namespace {

QImage seen(const std::vector<Ref<PreviewRenderView>>& views, double size, double scale, double time) {
    const auto page = stripes(canvas * size);
    for (const auto& view : views) {
        const CGRect frame = placed(*view->model, size);
        view->setPageWidth(usualPageWidth * size);
        view->setBounds({{}, frame.size});
        // Bounds and centre are set instead of the frame, which is not meaningful for a view with
        // a transform.
        view->setCenter(center(frame));
        view->currentTime = CMTime::fromSeconds(time, 600);
        // The view itself is moved to the requested time, so the layers are then drawn at 0. In
        // exported() it is the other way round: the time goes to the drawing.
        view->updateForCurrentTime();
        page->addSubview(view);
    }
    return painted(*page, scale, 0);
}

} // namespace

QImage onCanvas(const std::vector<Ref<PreviewRenderView>>& views, double scale, double time) {
    return seen(views, 1, scale, time);
}

QImage onLargeCanvas(const Ref<EditorPreviewModel>& element, double size) {
    const auto view = make<PreviewRenderView>(element);
    finishPictures(view);
    // The page grows and the scale stays 1, unlike onCanvas(), which draws the usual page with
    // more pixels.
    return seen({view}, size, 1, 0);
}

QImage onCanvas(const Ref<EditorPreviewModel>& element, double scale, double time) {
    const auto view = make<PreviewRenderView>(element);
    finishPictures(view);
    return onCanvas(std::vector{view}, scale, time);
}

QImage exported(const Ref<EditorPreviewModel>& element, double size, double time) {
    const auto page = stripes(canvas * size);
    const CGRect frame = placed(*element, size);
    // The export gets a frame that already includes the element's own enlargement, around the same
    // centre. With a scale of 1.3, a frame 100 wide becomes 130. The horizontal scale is used for
    // both sides.
    const double grown = decomposed(element->transform).scale[0];
    page->addSubview(exportView(element, centered({{}, frame.size * grown}, center(frame)), size));
    return painted(*page, 1, time);
}

// Waits for what a view makes in the background, first the outline, then the frames of a moving
// picture; painting earlier would miss them. ASSERT_TRUE needs a function that returns nothing,
// and on failure it leaves this function but not the caller.
void finishPictures(const Ref<PreviewRenderView>& view) {
    const auto settings = view->model->additionalInfo.get();
    const auto outline = view->animationLayer->sublayers().front();
    ASSERT_TRUE(runUntil([&] { return !settings->outlineEnabled || outline->contents(); }));
    // The qualified name is needed because the variable hides the function from its own
    // declaration on.
    const bool isMoving = ::isMoving(view->realtimePreviewImage());
    ASSERT_TRUE(runUntil([&] { return !isMoving || !view->contentLayer->animationKeys().empty(); }));
}

QImage landscape(int width, int height) {
    QImage image(width, height, QImage::Format_RGB32);
    QPainter painter(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    // Everything is painted in units of 240 by 180, so any size shows the same scene, only with
    // more or fewer pixels.
    painter.scale(width / 240.0, height / 180.0);
    QLinearGradient sky(0, 0, 0, 180);
    sky.setColorAt(0, QColor(70, 130, 220));
    sky.setColorAt(1, QColor(250, 220, 190));
    painter.fillRect(0, 0, 240, 180, sky);
    painter.setPen(Qt::NoPen);
    painter.setBrush(QColor(255, 240, 170));
    painter.drawEllipse(QPointF(180, 45), 20, 20);
    for (const auto [x, y, shade] : {std::tuple(70, 60, 110), {170, 90, 80}, {20, 110, 50}}) {
        painter.setBrush(QColor(shade / 2, shade, shade / 2 + 20));
        painter.drawPolygon(QPolygonF({{x - 120.0, 180.0}, {double(x), double(y)}, {x + 120.0, 180.0}}));
    }
    return image;
}

QImage star(const QColor& color, int size) {
    QImage image(size, size, QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    QPainter painter(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.scale(size / 2.0, size / 2.0);
    painter.translate(1, 1);
    QPolygonF corners;
    for (int i = 0; i < 10; ++i) {
        // Ten corners, 36 degrees apart, alternate between the outer and the inner radius. The
        // first has angle 0 and points straight up, as y grows downwards.
        const double angle = i * M_PI / 5, radius = i % 2 ? 0.45 : 0.95;
        corners << QPointF(radius * std::sin(angle), -radius * std::cos(angle));
    }
    QPainterPath path;
    path.addPolygon(corners);
    painter.fillPath(path, color);
    return image;
}

double difference(const QImage& one, const QImage& other) {
    // Pictures of different sizes count as entirely different, which fails every bound the tests
    // set.
    if (one.size() != other.size()) return 1;
    int different = 0;
    for (int y = 0; y < one.height(); ++y) {
        for (int x = 0; x < one.width(); ++x) {
            const QColor a = one.pixelColor(x, y), b = other.pixelColor(x, y);
            const int most =
                std::max({std::abs(a.red() - b.red()), std::abs(a.green() - b.green()), std::abs(a.blue() - b.blue())});
            // A pixel counts if one of its colours is off by more than 12; being off by 12 in all
            // three still passes. Of the 43,200 pixels in a 240 by 180 picture, a bound of 0.002
            // allows 86. Alpha is not compared.
            different += most > 12;
        }
    }
    return double(different) / (one.width() * one.height());
}
