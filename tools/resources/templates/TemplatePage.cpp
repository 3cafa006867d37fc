/*
 * Turns calls with measures in page units into elements of an EditorModel and into the files they
 * need. Pictures are painted or cut in memory, encoded and written into the project's folder under
 * a numbered name; a Sticker then refers to that name, and `add` converts its frame into parts of
 * the page and appends it. Shapes are painted in white and get their colour as a tint. Backdrops
 * and clips skip `add` and go to the page directly. Elements lie in the order of the calls, and
 * the returned settings are the element's own, so they can still be changed after it has been
 * added.
 */
#include "tools/resources/templates/TemplatePage.h"

#include "PellamFoundation/HexColors.h"
#include "PellamFoundation/Rects.h"
#include "Vantile/catalogue/model/BackgroundPackModel.h"
#include "Vantile/catalogue/model/FontModel.h"
#include "Vantile/catalogue/model/ItemsManager.h"
#include "Vantile/catalogue/model/StickerModel.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/Backdrop.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/items/VideoItem.h"
#include "animated-image/ZqImageEncoder.h"
#include "platform/foundation/Bundle.h"
#include "platform/foundation/FileManager.h"
#include "platform/graphics/CGImage.h"
#include "platform/media/VideoEncoder.h"

#include <QPainter>

#include <algorithm>
#include <cmath>
#include <numbers>

using namespace Qt::StringLiterals;

namespace {

constexpr double shorterSide = 270;
constexpr double pixelsPerUnit = 4; // pages are at least 1080 wide

CATransform3D turned(double degrees) {
    return CATransform3D().rotatedBy(degrees * std::numbers::pi / 180, 0, 0, 1);
}

// What is seen of a picture through a frame of that shape.
QRectF seenPart(QSizeF picture, double ratio, PhotoPart part) {
    // The largest part of the given shape that fits, divided by the zoom. From 3000 × 2000 with a
    // ratio of 0.5625 that is 1125 × 2000, or 562.5 × 1000 at a zoom of 2. A middle near the
    // border is pushed inward rather than showing emptiness. The zoom must not be below 1: the
    // part would outgrow the picture and clamp would get reversed limits.
    const double width = std::min(picture.width(), picture.height() * ratio) / part.zoom, height = width / ratio;
    return {std::clamp(picture.width() * part.middle.x - width / 2, 0.0, picture.width() - width),
            std::clamp(picture.height() * part.middle.y - height / 2, 0.0, picture.height() - height), width, height};
}

QImage readPhoto(const QDir& photos, const char* name) {
    const QString path = photos.filePath(QLatin1StringView(name) + u".jpg"_s);
    const auto photo = UIImage::fromFile(path);
    // qFatal ends the program, so a misspelt name stops the whole run and callers need no check of
    // their own.
    if (!photo) qFatal("There is no photo %s", qPrintable(path));
    return photo->cgImage()->pixels();
}

CGRect frameOf(const QPainterPath& path) {
    const QRectF bounds = path.boundingRect();
    return {bounds.x(), bounds.y(), bounds.width(), bounds.height()};
}

// Moves the corner of the path's bounds to the origin. frameOf takes the same bounds for the
// element's frame, so the picture covers exactly the place where the path was described.
void fill(QPainter& painter, const QPainterPath& path) {
    painter.translate(-path.boundingRect().topLeft());
    painter.fillPath(path, Qt::white);
}

// From the top of a text's picture down to its first base line, in letters of that size.
double ascent(const Ref<Font>& font) {
    // An "n" has nothing below the base line, so the row after its lowest ink is the base line.
    // The result is in pixels of the text's picture, and `text` still has to scale it.
    const QRect ink = inkOf(textElement(u"n"_s, font, {}, 0)->baseImage->cgImage()->pixels());
    return ink.y() + ink.height();
}

} // namespace

TemplatePage::TemplatePage(const Ref<EditorModel>& page, const QDir& photos)
    : page(page)
    , photos(photos) {}

CGSize TemplatePage::size() const {
    const double ratio = page->aspectRatio();
    // The shorter side is fixed and the other follows: 16:9 gives 480 × 270, 9:16 gives 270 × 480.
    // A square takes the second branch.
    return ratio > 1 ? CGSize{shorterSide * ratio, shorterSide} : CGSize{shorterSide, shorterSide / ratio};
}

void TemplatePage::setBackdrop(const Ref<Backdrop>& backdrop) {
    const auto model =
        make<EditorPreviewModel>(backdrop, make<ItemAdditionalInfo>(), CATransform3D(), CGRect(0, 0, 1, 1));
    // The frame of 0, 0, 1, 1 is the whole page, and the image is made before the page receives
    // the model.
    model->regenerateImage(nullptr, false);
    page->setBackdropModel(model);
}

void TemplatePage::ground(std::uint32_t color) {
    setBackdrop(
        make<Backdrop>(make<BackgroundModel>(u"CustomBackground"_s, u"CustomBackground"_s), Gradient(rgb(color))));
}

void TemplatePage::ground(GradientType gradient) {
    setBackdrop(make<Backdrop>(make<BackgroundModel>(u"CustomBackground"_s, u"CustomBackground"_s),
                               Gradient(gradient, UIColor::white())));
}

void TemplatePage::ground(const char* pack, const char* picture, std::optional<std::uint32_t> tint) {
    const auto model =
        as<BackgroundModel>(ItemsManager::shared()->item(QString::fromLatin1(pack), QString::fromLatin1(picture)));
    // A given tint replaces the one of the catalogue; without it the model's own is passed on.
    setBackdrop(make<Backdrop>(model, std::nullopt, tint ? std::optional(Gradient(rgb(*tint))) : model->tintColor()));
}

// Files

QString TemplatePage::write(const QString& name, const QByteArray& bytes) {
    // The number rises with every file, so two boxes or the same photo twice don't overwrite each
    // other. The result is a bare name, which has a meaning only together with the project's URL.
    const QString file = u"%1-%2"_s.arg(++files).arg(name);
    FileManager::write(bytes, appendingPathComponent(*page->projectURL, file));
    return file;
}

QString TemplatePage::drawn(const QString& name, CGSize size, const std::function<void(QPainter&)>& draw) {
    QImage picture(std::max(1, int(std::lround(size.width * pixelsPerUnit))),
                   std::max(1, int(std::lround(size.height * pixelsPerUnit))), QImage::Format_ARGB32_Premultiplied);
    picture.fill(Qt::transparent);
    QPainter painter(&picture);
    painter.setRenderHint(QPainter::Antialiasing);
    // Scales by the rounded size, not by `pixelsPerUnit`, so that the drawing reaches the edges. A
    // width of 10.1 becomes 40 pixels, which makes 3.96 pixels per unit.
    painter.scale(picture.width() / size.width, picture.height() / size.height);
    draw(painter);
    // Painting must have ended before the picture is shared with the encoder.
    painter.end();
    ZqImageEncoder encoder(ZqImageType::webp);
    // Keeps edges and transparency exact, which matters for masks; photos are compressed with loss
    // in cutPhoto.
    encoder.lossless = true;
    encoder.addImage(make<UIImage>(make<CGImage>(picture)), 0);
    return write(name + u".webp"_s, encoder.encode());
}

QString TemplatePage::cutPhoto(const char* name, CGSize size, PhotoPart part) {
    const QImage whole = readPhoto(photos, name);
    const QRect seen = seenPart(whole.size(), size.width / size.height, part).toRect();
    const QImage cut = whole.copy(seen);
    // A photo is made smaller but never larger. For a frame of 200 × 100 and a cut 600 pixels
    // wide, 600 wins over 800 and the height becomes 300.
    const int width = std::min(cut.width(), int(std::lround(size.width * pixelsPerUnit)));
    // Taken from the frame's shape and not from the cut, whose sides were rounded to whole pixels.
    // The scaling may therefore ignore the cut's own ratio.
    const int height = int(std::lround(width * size.height / size.width));
    const QImage small = cut.scaled(width, height, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    const auto image = make<UIImage>(make<CGImage>(small));
    return write(QLatin1StringView(name) + u".webp"_s, ZqImageEncoder::encodeImage(image, ZqImageType::webp, 0.74));
}

// Films

void TemplatePage::setClip(const QString& name) {
    const auto clip = make<VideoItem>(name);
    // The clip knows its file by name only, so it needs the project's URL to find it.
    clip->projectURL = page->projectURL;
    page->setBackground(
        make<EditorPreviewModel>(clip, make<ItemAdditionalInfo>(), CATransform3D(), CGRect(0, 0, 1, 1)));
}

void TemplatePage::evening() {
    // The shipped clip is copied into the project, so that the page refers to a file of its own.
    setClip(write(u"evening.mov"_s, FileManager::read(Bundle::main().url(u"clips/evening.mov"_s).value())));
}

void TemplatePage::film(const char* photo, PhotoPart from, PhotoPart to) {
    constexpr int framesPerSecond = 30, count = 5 * framesPerSecond;
    const CGSize page = size();
    // Doubling after the rounding makes both sides even, as video with halved colour planes needs.
    // A page of 270 × 480 gives 360 × 640 and then 720 × 1280.
    const QSize frame = QSize(int(std::lround(page.width * 4 / 3)), int(std::lround(page.height * 4 / 3))) * 2;
    const QImage whole = readPhoto(photos, photo);
    // The name is made here because the film is encoded straight into its file and doesn't pass
    // through `write`. It takes its number from the same counter, so the names stay distinct.
    const QString name = u"%1-%2.mov"_s.arg(++files).arg(QLatin1StringView(photo));
    MediaOutput output(appendingPathComponent(*this->page->projectURL, name), AVFileType::mov);
    VideoEncoder encoder(output, frame, {1, framesPerSecond}, framesPerSecond);
    const EncoderFrames frames(frame);
    output.begin(true);
    for (int i = 0; i < count; ++i) {
        // Dividing by count - 1 lets the last frame reach `to` exactly. The way is eased: after a
        // quarter of the time it has covered 0.156, so the movement starts and stops gently.
        const double time = double(i) / (count - 1), way = time * time * (3 - 2 * time);
        const auto between = [&](double a, double b) { return a + (b - a) * way; };
        const PhotoPart part{{between(from.middle.x, to.middle.x), between(from.middle.y, to.middle.y)},
                             between(from.zoom, to.zoom)};
        QImage picture(frame, QImage::Format_RGB32);
        QPainter painter(&picture);
        painter.setRenderHint(QPainter::SmoothPixmapTransform);
        // The part stays fractional here, unlike in cutPhoto. Rounded to whole pixels, a movement
        // this slow would advance in jumps.
        painter.drawImage(QRectF({}, frame), whole, seenPart(whole.size(), page.width / page.height, part));
        painter.end();
        encoder.encode(frames.make(picture).get(), i, 1);
    }
    // The encoder finishes before the output it writes to, and the page gets the clip only after
    // both.
    encoder.finish();
    output.finish();
    setClip(name);
}

Effects TemplatePage::arriving(AnimationEffect effect, double seconds) {
    // Captures by value, since the function is called later, when `add` or the text element makes
    // the settings.
    return [=](ItemAdditionalInfo& settings) {
        settings.animationIn = effect;
        settings.animationInDuration = seconds;
    };
}

// Elements

ItemAdditionalInfo& TemplatePage::add(const Ref<EditorPreviewModel>& element, const CGRect& frame) {
    const CGSize whole = size();
    // On a page of 270 × 480 a frame of 27, 48, 135, 240 becomes 0.1, 0.1, 0.5, 0.5.
    element->normFrame = CGRect(frame.minX() / whole.width, frame.minY() / whole.height, frame.width() / whole.width,
                                frame.height() / whole.height);
    // Counted before the element joins the list, so the first one on an empty page is element-1.
    // Adding it first would shift the numbers.
    element->id = u"element-%1"_s.arg(page->previewModels->size() + 1);
    ItemAdditionalInfo& settings = *element->additionalInfo.get();
    settings.timeInitialized = true;
    // Read at the moment of adding: if the page's duration changes later, this end does not
    // follow.
    settings.endTime = page->pageDuration();
    page->addModel(element);
    return settings;
}

ItemAdditionalInfo& TemplatePage::add(const Ref<Sticker>& sticker, const CGRect& frame, double turn,
                                      const Effects& effects) {
    const auto settings = make<ItemAdditionalInfo>();
    // An empty function would throw when called, and `shape` and `shade` pass one. The effects are
    // applied before the element exists, so its image is made with them already in the settings.
    if (effects) effects(*settings);
    const auto element = make<EditorPreviewModel>(sticker, settings, turned(turn), CGRect(0, 0, 1, 1));
    element->regenerateImage(nullptr, false);
    return add(element, frame);
}

ItemAdditionalInfo& TemplatePage::text(const char* words, CGPoint place, const Letters& letters) {
    const auto model = as<FontModel>(ItemsManager::shared()->item(QString::fromLatin1(letters.font)));
    const Gradient color =
        letters.gradient ? Gradient(*letters.gradient, UIColor::white()) : Gradient(rgb(letters.color));
    const auto alignment = letters.side == Letters::Side::left     ? NSTextAlignment::left
                           : letters.side == Letters::Side::middle ? NSTextAlignment::center
                                                                   : NSTextAlignment::right;
    // The natural leading of 1 gives an extra line distance of 0, and 0.9 gives -26.
    const auto font = make<Font>(model, color, alignment, (letters.leading - 1) * 260, letters.spacing);
    const auto element = textElement(QString::fromUtf8(words), font, letters.effects, letters.turn);
    const QImage picture = element->baseImage->cgImage()->pixels();
    const QRectF ink = inkOf(picture);
    constexpr double lettersOfPictures = 200;
    // The text's picture has letters of size 200, so 30 units need a scale of 0.15. Position and
    // size below use this same scale.
    const double scale = letters.size / lettersOfPictures;
    // Measured at the ink and not at the picture's edge, which may have a margin. If the ink
    // begins at pixel 20 and the scale is 0.15, the picture starts 3 units left of `place`, and
    // the letters stand exactly there.
    const double start = letters.side == Letters::Side::left     ? ink.left()
                         : letters.side == Letters::Side::middle ? ink.center().x()
                                                                 : ink.right();
    return add(element, {place.x - start * scale, place.y - ascent(font) * scale, picture.width() * scale,
                         picture.height() * scale});
}

Ref<Sticker> TemplatePage::picture(const QString& file, bool isPhoto) const {
    return Sticker::withPicture(isPhoto ? StickerKind::photo : StickerKind::symbol, file, page->projectURL);
}

ItemAdditionalInfo& TemplatePage::photo(const char* name, const CGRect& frame, const PhotoFrame& look) {
    const auto sticker = picture(cutPhoto(name, frame.size, look.part), true);
    sticker->contentMode = UIViewContentMode::scaleAspectFill;
    ItemAdditionalInfo& settings = add(sticker, frame, look.turn, look.effects);
    // The radius is stored as a part of the shorter side: 12 units on a frame of 120 × 200 become
    // 0.1. Neither side may be 0.
    settings.cornerRadius = look.corner / std::min(frame.width(), frame.height());
    return settings;
}

ItemAdditionalInfo& TemplatePage::photo(const char* name, const QPainterPath& shape, const PhotoFrame& look) {
    const CGRect frame = frameOf(shape);
    ItemAdditionalInfo& settings = photo(name, frame, look);
    // The mask is drawn in the size of the photo's frame, so the two cover each other. It can be
    // set after the photo was added because `settings` refers to the element's own.
    settings.mask = picture(drawn(u"mask"_s, frame.size, [&](QPainter& painter) { fill(painter, shape); }), false);
    return settings;
}

ItemAdditionalInfo& TemplatePage::shape(const QPainterPath& path, std::uint32_t color, double opacity) {
    const CGRect frame = frameOf(path);
    const auto sticker = picture(drawn(u"shape"_s, frame.size, [&](QPainter& painter) { fill(painter, path); }), false);
    sticker->tintColor = Gradient(rgb(color));
    ItemAdditionalInfo& settings = add(sticker, frame, 0, {});
    settings.alpha = opacity;
    return settings;
}

ItemAdditionalInfo& TemplatePage::box(const CGRect& frame, std::uint32_t color, double corner, double turn,
                                      const Effects& effects) {
    // Painted with sharp corners right to the edge; the rounding comes from `cornerRadius` below.
    const auto white = [&](QPainter& painter) {
        painter.fillRect(QRectF(0, 0, frame.width(), frame.height()), Qt::white);
    };
    const auto sticker = picture(drawn(u"box"_s, frame.size, white), false);
    sticker->tintColor = Gradient(rgb(color));
    ItemAdditionalInfo& settings = add(sticker, frame, turn, effects);
    settings.cornerRadius = corner / std::min(frame.width(), frame.height());
    return settings;
}

ItemAdditionalInfo& TemplatePage::line(CGPoint from, CGPoint to, double width, std::uint32_t color) {
    const double length = std::hypot(to.x - from.x, to.y - from.y);
    const double turn = std::atan2(to.y - from.y, to.x - from.x) * 180 / std::numbers::pi;
    const CGPoint middle{(from.x + to.x) / 2, (from.y + to.y) / 2};
    // A level box around the middle, turned about it. From 0, 0 to 30, 40 the length is 50, the
    // middle 15, 20 and the turn about 53 degrees, so the box starts at x = -10. The ends must lie
    // apart, since `box` divides by its shorter side.
    return box({middle.x - length / 2, middle.y - width / 2, length, width}, color, 0, turn);
}

ItemAdditionalInfo& TemplatePage::shade(const CGRect& frame, Toward side, double opacity, std::uint32_t color) {
    const auto sticker = picture(
        drawn(u"shade"_s, frame.size * 0.25,
              [&](QPainter& painter) {
                  // A quarter of the frame, just like the size given to `drawn`; both must change
                  // together. It leaves one pixel per unit, enough for something this soft.
                  const QRectF area(0, 0, frame.width() * 0.25, frame.height() * 0.25);
                  QLinearGradient light(area.topLeft(), area.bottomLeft());
                  // Eased at both ends, so that nobody sees where it begins.
                  for (int i = 0; i <= 8; ++i) {
                      // Qt blends linearly between stops, so nine of them imitate the curve.
                      // Toward the top the way is reversed. With an opacity of 0.6 the middle stop
                      // has 0.3.
                      const double t = i / 8.0, way = side == Toward::top ? 1 - t : t;
                      light.setColorAt(t, QColor::fromRgbF(1, 1, 1, float(opacity * way * way * (3 - 2 * way))));
                  }
                  painter.fillRect(area, light);
              }),
        false);
    sticker->tintColor = Gradient(rgb(color));
    return add(sticker, frame, 0, {});
}

ItemAdditionalInfo& TemplatePage::sticker(const char* pack, const char* picture, CGPoint middle, double width,
                                          const StickerLook& look) {
    const auto model =
        as<StickerModel>(ItemsManager::shared()->item(QString::fromLatin1(pack), QString::fromLatin1(picture)));
    const auto sticker =
        make<Sticker>(model, std::nullopt, look.tint ? std::optional(Gradient(rgb(*look.tint))) : model->tintColor());
    // The height follows from the picture's shape: 60 wide at a ratio of 1.5 is 40 high, so
    // nothing is distorted.
    const double height = width / sticker->aspectRatio();
    return add(sticker, {middle.x - width / 2, middle.y - height / 2, width, height}, look.turn, look.effects);
}

void TemplatePage::finish() {
    // Leaves the page with no element in focus.
    page->focusedModelID = std::nullopt;
}

// Shapes

QPainterPath rectangle(const CGRect& frame, double corner) {
    QPainterPath path;
    path.addRoundedRect(frame.minX(), frame.minY(), frame.width(), frame.height(), corner, corner);
    return path;
}

QPainterPath circle(CGPoint middle, double radius) {
    QPainterPath path;
    path.addEllipse(QPointF(middle.x, middle.y), radius, radius);
    return path;
}

QPainterPath arch(const CGRect& frame) {
    const double radius = frame.width() / 2;
    QPainterPath path(QPointF(frame.minX(), frame.maxY()));
    path.lineTo(frame.minX(), frame.minY() + radius);
    // Qt counts angles counterclockwise from the right, so this goes from the left end over the
    // top to the right one. The frame must be at least half as high as it is wide to hold the half
    // circle.
    path.arcTo(frame.minX(), frame.minY(), 2 * radius, 2 * radius, 180, -180);
    path.lineTo(frame.maxX(), frame.maxY());
    path.closeSubpath();
    return path;
}

QPainterPath burst(CGPoint middle, double radius, int rays, double depth) {
    QPolygonF corners;
    for (int i = 0; i < 2 * rays; ++i) {
        // Tips and notches alternate, beginning with a tip that points straight up. With 12 rays,
        // a radius of 50 and a depth of 0.2 they are 15 degrees apart, at 50 and 40 from the
        // middle.
        const double angle = std::numbers::pi * i / rays, length = i % 2 ? radius * (1 - depth) : radius;
        corners << QPointF(middle.x + length * std::sin(angle), middle.y - length * std::cos(angle));
    }
    QPainterPath path;
    path.addPolygon(corners);
    path.closeSubpath();
    return path;
}

QPainterPath polygon(std::initializer_list<CGPoint> corners) {
    QPolygonF polygon;
    for (const CGPoint& corner : corners)
        polygon << QPointF(corner.x, corner.y);
    QPainterPath path;
    path.addPolygon(polygon);
    // addPolygon leaves the outline open, so the last side has to be closed here.
    path.closeSubpath();
    return path;
}

QPainterPath blob(const std::vector<CGPoint>& points) {
    // Wraps around the end, so the curve can ask for neighbours beyond the last point. At least
    // one point is needed, as the count is the divisor.
    const auto at = [&](std::size_t i) {
        const CGPoint& point = points[i % points.size()];
        return QPointF(point.x, point.y);
    };
    QPainterPath path(at(0));
    for (std::size_t i = 0, count = points.size(); i < count; ++i) {
        // Each control point lies a sixth of the distance between its point's two neighbours away,
        // along their direction. Both curves that meet in a point thus share a tangent, and no
        // corner shows. Adding count - 1 reaches the previous point without taking the unsigned
        // index below zero.
        path.cubicTo(at(i) + (at(i + 1) - at(i + count - 1)) / 6, at(i + 1) - (at(i + 2) - at(i)) / 6, at(i + 1));
    }
    path.closeSubpath();
    return path;
}
