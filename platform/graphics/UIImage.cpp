/*
 * Finds, decodes, alters and draws pictures that rest either on a bitmap or on a vector drawing.
 * When `drawing` is set it wins over `bitmap`, and pixels are rendered from it on demand. Small
 * named pictures and symbols are shared between callers through one store, so the methods that
 * alter an image return a new one and leave the shared object as it was. Pixels are stored as
 * decoded, with the orientation kept beside them.
 */
#include "platform/graphics/UIImage.h"

#include "platform/foundation/Bundle.h"
#include "platform/graphics/CGContext.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/CGImageSource.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"
#include "platform/graphics/VectorImage.h"

#include <QFile>
#include <QFileInfo>
#include <QHash>
#include <QUrl>

#include <mutex>

using namespace Qt::StringLiterals;

namespace {

// Cells ask for the same few pictures again and again. Large ones are made for a purpose and not kept.
class Remembered {
public:
    // `make` runs outside the lock, so a slow decoding does not hold up other threads. Two threads
    // that miss the same key at once both make the picture, and the later insert replaces the
    // earlier. A null result is not kept, so a failure is tried again at the next request.
    template <class Make>
    Ref<UIImage> image(const QString& key, Make make) {
        {
            const std::lock_guard guard(lock);
            if (const auto known = images.value(key)) return known;
        }
        auto made = make();
        const std::lock_guard guard(lock);
        constexpr double large = 128;
        // Measured in points: 256 pixels at scale 2 are 128 points and are kept, 258 pixels are
        // not.
        if (made && std::max(made->size().width, made->size().height) <= large) images.insert(key, made);
        return made;
    }

private:
    std::mutex lock;
    QHash<QString, Ref<UIImage>> images;
};

Remembered& remembered() {
    static Remembered all;
    return all;
}

} // namespace

CGAffineTransform uprighting(UIImage::Orientation orientation) {
    switch (orientation) {
    case UIImage::Orientation::up:
        return {};
    case UIImage::Orientation::down:
        return {-1, 0, 0, -1, 1, 1};
    case UIImage::Orientation::left:
        return {0, -1, 1, 0, 0, 1};
    case UIImage::Orientation::right:
        // A stored point (x, y) goes to (1 - y, x): the top left corner (0, 0) lands at the top
        // right (1, 0), a quarter turn clockwise. In each case the last two numbers shift the
        // turned square back into 0…1.
        return {0, 1, -1, 0, 1, 0};
    case UIImage::Orientation::upMirrored:
        return {-1, 0, 0, 1, 1, 0};
    case UIImage::Orientation::downMirrored:
        return {1, 0, 0, -1, 0, 1};
    case UIImage::Orientation::leftMirrored:
        return {0, 1, 1, 0, 0, 0};
    case UIImage::Orientation::rightMirrored:
        return {0, -1, -1, 0, 1, 1};
    }
    return {};
}

// Exif counts in another order than the enum, so a cast would not do: 6 is `right`, whose own
// value is 3.
UIImageOrientation orientationFromExif(int number) {
    using Orientation = UIImageOrientation;
    switch (number) {
    case 2:
        return Orientation::upMirrored;
    case 3:
        return Orientation::down;
    case 4:
        return Orientation::downMirrored;
    case 5:
        return Orientation::leftMirrored;
    case 6:
        return Orientation::right;
    case 7:
        return Orientation::rightMirrored;
    case 8:
        return Orientation::left;
    default:
        return Orientation::up;
    }
}

Ref<UIImage> UIImage::named(const QString& name) {
    // The first extension that has a file decides. An svg goes before a png of the same name, and
    // if the file found cannot be read the result is null, without a try at the others.
    for (const char* extension : {"svg", "png", "webp"}) {
        const auto url = Bundle::main().url(name, QLatin1String(extension), u"images"_s);
        if (!url) continue;
        return remembered().image(url->toLocalFile(), [&]() -> Ref<UIImage> {
            const QString path = url->toLocalFile();
            if (auto drawing = path.endsWith(QLatin1String("svg")) ? svgImage(path) : nullptr)
                return fromDrawing(drawing);
            const auto image = fromFile(path);
            // Wrapped anew at the screen's scale, whatever the file's name says: 60 pixels are 30
            // points even without "@2x".
            return image ? make<UIImage>(image->cgImage(), screenScale) : nullptr;
        });
    }
    return nullptr;
}

Ref<UIImage> UIImage::system(const QString& name, const UIImageSymbolConfiguration& configuration) {
    const auto& [pointSize, weight, scale] = configuration;
    // All that is handed to `systemSymbol` goes into the key, so two weights of one symbol do not
    // get each other's picture. The store is shared with `named`, whose keys are file paths.
    const QString key = u"%1 %2 %3 %4"_s.arg(name).arg(pointSize).arg(int(weight)).arg(int(scale));
    return remembered().image(key, [&]() -> Ref<UIImage> {
        const auto symbol = systemSymbol(name, configuration);
        if (!symbol) return nullptr;
        auto image = fromDrawing(symbol);
        // Makes the image a template as long as its rendering mode is automatic.
        image->isSymbol = true;
        return image;
    });
}

Ref<UIImage> UIImage::fromDrawing(std::shared_ptr<const VectorImage> drawing) {
    // The bitmap stays null and the orientation `up`. So `draw` never takes a drawing into its
    // branch for turned pictures, which reads `bitmap` directly.
    auto image = make<UIImage>(nullptr, screenScale);
    image->drawing = std::move(drawing);
    return image;
}

Ref<UIImage> UIImage::fromFile(const QString& path) {
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly)) return nullptr;
    const QString name = QFileInfo(path).completeBaseName();
    return fromData(file.readAll(), name.endsWith(QLatin1String("@2x"))   ? 2
                                    : name.endsWith(QLatin1String("@3x")) ? 3
                                                                          : 1);
}

Ref<UIImage> UIImage::fromData(const QByteArray& data, double scale) {
    const auto source = CGImageSource::create(data);
    const auto image = source ? source->image(0) : nullptr;
    return image ? make<UIImage>(image, scale, source->orientation()) : nullptr;
}

UIImage::UIImage(const Ref<CGImage>& image, double scale, Orientation orientation)
    : bitmap(image)
    , scale_(scale)
    , orientation_(orientation) {}

// The scale follows from the widths: 100 pixels that stand for 400 points give 0.25.
// `drawStretched` needs it to turn insets in points into pixels.
UIImage::UIImage(const Ref<CGImage>& image, CGSize size)
    : UIImage(image, image->width() / size.width) {
    toldSize = size;
}

// With a told size the scale is worked out from the new pixels; otherwise the old scale stays and
// the size follows from the pixels. Rendering mode and insets go back to their defaults.
Ref<UIImage> UIImage::withPixels(const Ref<CGImage>& pixels) const {
    return toldSize ? make<UIImage>(pixels, *toldSize) : make<UIImage>(pixels, scale_);
}

const Ref<CGImage>& UIImage::cgImage() const {
    return drawing ? drawing->natural() : bitmap;
}

Ref<CGImage> UIImage::cgImage(CGSize shown, double scale) const {
    // A drawing asked for at its own size and scale gives the pixels it already keeps; any other
    // request renders. A bitmap ignores both arguments.
    return drawing && (shown != drawing->size() || scale != scale_) ? drawing->rendered(shown, scale) : cgImage();
}

CGSize UIImage::size() const {
    if (drawing) return drawing->size();
    if (toldSize) return *toldSize;
    // In a quarter turn x no longer depends on x, so `a` is 0 and the sides swap: 4000 by 3000
    // pixels at scale 1, turned `right`, measure 3000 by 4000.
    const bool isLying = uprighting(orientation_).a == 0;
    const double width = bitmap->width() / scale_, height = bitmap->height() / scale_;
    return isLying ? CGSize{height, width} : CGSize{width, height};
}

// Copies field by field. A new field must be added here too, or every altered image loses it.
Ref<UIImage> UIImage::copy() const {
    auto image = make<UIImage>(bitmap, scale_, orientation_);
    image->drawing = drawing;
    image->toldSize = toldSize;
    image->isSymbol = isSymbol;
    image->renderingMode_ = renderingMode_;
    image->capInsets_ = capInsets_;
    image->alignmentRectInsets_ = alignmentRectInsets_;
    return image;
}

bool UIImage::isTemplate() const {
    return renderingMode_ == RenderingMode::alwaysTemplate || (renderingMode_ == RenderingMode::automatic && isSymbol);
}

Ref<UIImage> UIImage::withRenderingMode(RenderingMode mode) const {
    auto image = copy();
    image->renderingMode_ = mode;
    return image;
}

Ref<UIImage> UIImage::withTintColor(const UIColor& color, RenderingMode mode) const {
    auto image = copy();
    image->renderingMode_ = mode;
    // A plain colour leaves a drawing a drawing, sharp at other sizes. A pattern goes by way of
    // pixels and gives a bitmap.
    if (drawing && !color.isPattern()) {
        image->drawing = drawing->tinted(color);
        return image;
    }
    // Counted in stored pixels, not yet turned, so the copied scale and orientation still fit the
    // result.
    CGContext context(cgImage()->width(), cgImage()->height());
    const CGRect all(0, 0, context.width(), context.height());
    context.draw(cgImage(), all);
    // From here on paint lands only in proportion to the alpha already there: a half-covered pixel
    // gets the colour at half strength.
    context.setBlendMode(CGBlendMode::sourceIn);
    context.fill(all, color);
    image->bitmap = context.makeImage();
    // Otherwise the untinted drawing would win over the new bitmap.
    image->drawing = nullptr;
    return image;
}

Ref<UIImage> UIImage::resizableImage(const UIEdgeInsets& capInsets) const {
    auto image = copy();
    image->capInsets_ = capInsets;
    return image;
}

Ref<UIImage> UIImage::withAlignmentRectInsets(const UIEdgeInsets& insets) const {
    auto image = copy();
    image->alignmentRectInsets_ = insets;
    return image;
}

void UIImage::draw(CGContext& context, const CGRect& rect, CGBlendMode mode, double alpha) const {
    context.saveGState();
    context.setBlendMode(mode);
    context.setAlpha(alpha);
    const CGAffineTransform t = context.ctm();
    // The longer image of the two unit vectors, so a drawing has enough pixels even when turned or
    // scaled unevenly: (0, 2) and (-3, 0) give 3.
    const double density = std::max(std::hypot(t.a, t.b), std::hypot(t.c, t.d));
    if (capInsets_ != UIEdgeInsets()) {
        drawStretched(context, rect);
    } else if (orientation_ == Orientation::up) {
        context.draw(cgImage(rect.size, density), rect);
    } else {
        // The transform added last acts first: the bitmap fills the unit square, is turned upright
        // within it, and is then stretched to the rectangle.
        context.concatenate({rect.width(), 0, 0, rect.height(), rect.minX(), rect.minY()});
        context.concatenate(uprighting(orientation_));
        context.draw(bitmap, {0, 0, 1, 1});
    }
    context.restoreGState();
}

// Three columns by three rows, of which only the middle ones stretch.
void UIImage::drawStretched(CGContext& context, const CGRect& rect) const {
    // The four edges of three strips: start 10, length 100 and insets 5 and 20 give 10, 15, 90 and
    // 110.
    const auto parts = [](double start, double length, double before, double after) {
        return std::array{start, start + before, start + length - after, start + length};
    };
    const auto& [top, left, bottom, right] = capInsets_;
    // The same insets divide the picture and the target, which is why corners keep their size in
    // points.
    const auto fromX = parts(0, size().width, left, right), fromY = parts(0, size().height, top, bottom);
    const auto toX = parts(rect.minX(), rect.width(), left, right),
               toY = parts(rect.minY(), rect.height(), top, bottom);
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) {
            const CGRect from = CGRect::fromEdges(fromX[column], fromY[row], fromX[column + 1], fromY[row + 1]);
            // The edges are in points but the crop is in pixels, hence the scale.
            const auto part = cgImage()->cropping(applying(from, CGAffineTransform::scale(scale_, scale_)));
            context.draw(part, CGRect::fromEdges(toX[column], toY[row], toX[column + 1], toY[row + 1]));
        }
    }
}

Ref<UIImage> upright(const Ref<UIImage>& image) {
    if (image->orientation() == UIImage::Orientation::up) return image;
    const QImage& pixels = image->cgImage()->pixels();
    const CGAffineTransform t = uprighting(image->orientation());
    // The shifts made for the unit square are left out, because `transformed` moves the turned
    // picture to the origin by itself.
    return make<UIImage>(make<CGImage>(pixels.transformed(QTransform(t.a, t.b, t.c, t.d, 0, 0))), image->scale());
}
