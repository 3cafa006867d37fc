#include "platform/graphics/ColorGlyphs.h"

#include "platform/graphics/FontFace.h"
#include "platform/graphics/ToQt.h"

#include <QPainter>

#include <hb.h>

#include <unordered_map>

namespace {

// A table of a font, which may be damaged: beyond its end stands nothing but 0.
class Table {
public:
    Table(const FontFace& face, hb_tag_t tag)
        : blob(hb_face_reference_table(hb_font_get_face(face.font()), tag))
        , bytes(reinterpret_cast<const std::uint8_t*>(hb_blob_get_data(blob, &length))) {}
    Table(const Table&) = delete;
    Table& operator=(const Table&) = delete;
    ~Table() { hb_blob_destroy(blob); }

    std::uint32_t u8(std::uint64_t at) const { return at < length ? bytes[at] : 0; }
    std::uint32_t u16(std::uint64_t at) const { return u8(at) << 8 | u8(at + 1); }
    std::uint32_t u24(std::uint64_t at) const { return u16(at) << 8 | u8(at + 2); }
    std::uint32_t u32(std::uint64_t at) const { return u16(at) << 16 | u16(at + 2); }
    double whole(std::uint64_t at) const { return std::int16_t(u16(at)); }
    // With 14 and 16 bits behind the point.
    double small(std::uint64_t at) const { return whole(at) / (1 << 14); }
    double fixed(std::uint64_t at) const { return std::int32_t(u32(at)) / 65536.0; }

private:
    unsigned length = 0;
    hb_blob_t* blob;
    const std::uint8_t* bytes;
};

enum Paint {
    layers = 1,
    solid = 2,
    linearGradient = 4,
    radialGradient = 6,
    filledGlyph = 10,
    transformed = 12,
    translated = 14,
    scaled = 16,
    scaledAroundPoint = 18,
    composite = 32,
};

std::optional<QPainter::CompositionMode> compositionMode(std::uint32_t mode) {
    switch (mode) {
    case 5:
        return QPainter::CompositionMode_SourceIn;
    case 20:
        return QPainter::CompositionMode_SoftLight;
    default:
        return std::nullopt;
    }
}

} // namespace

struct ColorGlyphs::Tables {
    explicit Tables(const FontFace& face)
        : face(face)
        , colr(face, HB_TAG('C', 'O', 'L', 'R'))
        , cpal(face, HB_TAG('C', 'P', 'A', 'L')) {
        if (colr.u16(0) < 1) return;
        const std::uint64_t list = colr.u32(14);
        for (std::uint32_t i = 0, count = std::min(colr.u32(list), 0xFFFFu); i < count; ++i)
            pictures[colr.u16(list + 4 + 6 * i)] = list + colr.u32(list + 6 + 6 * i);
    }

    const FontFace& face;
    Table colr;
    Table cpal;
    // Where the paint of each glyph stands.
    std::unordered_map<std::uint32_t, std::uint64_t> pictures;
};

// Goes through the tree of paints. The font's numbers become ems with y downwards as they are read.
class ColorGlyphs::Drawing {
public:
    explicit Drawing(const Tables& tables)
        : tables(tables)
        , colr(tables.colr)
        , em(tables.face.unitsPerEm()) {}

    void draw(QPainter& painter, std::uint64_t paint, int depth = 0) {
        // A damaged font may hold circles, or trees that grow without measure.
        if (depth > 32 || ++steps > 20000) return;
        switch (colr.u8(paint)) {
        case layers: {
            const std::uint64_t list = colr.u32(18), first = colr.u32(paint + 2);
            for (std::uint32_t i = 0; i < colr.u8(paint + 1); ++i)
                draw(painter, list + colr.u32(list + 4 + 4 * (first + i)), depth + 1);
            break;
        }
        case filledGlyph: {
            const QPainterPath shape = toQt(tables.face.outline(colr.u16(paint + 4)).path);
            QTransform placing;
            std::uint64_t filling = child(paint);
            while (isTransform(filling) && ++steps < 20000) {
                placing = transform(filling) * placing;
                filling = child(filling);
            }
            QBrush brush = fill(filling);
            brush.setTransform(placing);
            painter.fillPath(shape, brush);
            break;
        }
        case transformed:
        case translated:
        case scaled:
        case scaledAroundPoint: {
            const QTransform before = painter.transform();
            painter.setTransform(transform(paint), true);
            draw(painter, child(paint), depth + 1);
            painter.setTransform(before);
            break;
        }
        case composite:
            drawComposite(painter, paint, depth);
            break;
        default:
            // A filling without a shape covers all.
            painter.fillRect(everywhere, fill(paint));
        }
    }

private:
    std::uint64_t child(std::uint64_t paint) const { return paint + colr.u24(paint + 1); }

    bool isTransform(std::uint64_t paint) const {
        const std::uint32_t kind = colr.u8(paint);
        return kind == transformed || kind == translated || kind == scaled || kind == scaledAroundPoint;
    }

    QPointF point(std::uint64_t at) const { return {colr.whole(at) / em, -colr.whole(at + 2) / em}; }

    QTransform transform(std::uint64_t paint) const {
        switch (colr.u8(paint)) {
        case transformed: {
            const std::uint64_t at = paint + colr.u24(paint + 4);
            return {colr.fixed(at),      -colr.fixed(at + 4),      -colr.fixed(at + 8),
                    colr.fixed(at + 12), colr.fixed(at + 16) / em, -colr.fixed(at + 20) / em};
        }
        case translated:
            return QTransform::fromTranslate(point(paint + 4).x(), point(paint + 4).y());
        case scaled:
            return QTransform::fromScale(colr.small(paint + 4), colr.small(paint + 6));
        default: {
            const QPointF center = point(paint + 8);
            return QTransform::fromTranslate(center.x(), center.y())
                .scale(colr.small(paint + 4), colr.small(paint + 6))
                .translate(-center.x(), -center.y());
        }
        }
    }

    QColor color(std::uint64_t at) const {
        const std::uint64_t entry = tables.cpal.u32(8) + 4 * (tables.cpal.u16(12) + colr.u16(at));
        const auto byte = [&](int offset) { return int(tables.cpal.u8(entry + std::uint64_t(offset))); };
        return QColor(byte(2), byte(1), byte(0), int(std::lround(byte(3) * std::clamp(colr.small(at + 2), 0.0, 1.0))));
    }

    QGradientStops stops(std::uint64_t line) const {
        QGradientStops found;
        for (std::uint32_t i = 0; i < colr.u16(line + 1); ++i) {
            const std::uint64_t at = line + 3 + 6 * i;
            found.append({std::clamp(colr.small(at), 0.0, 1.0), color(at + 2)});
        }
        return found;
    }

    QBrush fill(std::uint64_t paint) const {
        const QPointF start = point(paint + 4);
        switch (colr.u8(paint)) {
        case solid:
            return color(paint + 1);
        case linearGradient: {
            // The third point tells which way the stripes run; the colours change at a right angle to them.
            const QPointF end = point(paint + 8), along = point(paint + 12) - start;
            const QPointF across(-along.y(), along.x());
            const double square = QPointF::dotProduct(across, across);
            if (square == 0) return Qt::NoBrush;
            QLinearGradient gradient(start, start + across * (QPointF::dotProduct(end - start, across) / square));
            gradient.setStops(stops(child(paint)));
            return gradient;
        }
        case radialGradient: {
            QRadialGradient gradient(point(paint + 10), colr.u16(paint + 14) / em, start, colr.u16(paint + 8) / em);
            gradient.setStops(stops(child(paint)));
            return gradient;
        }
        default:
            return Qt::NoBrush;
        }
    }

    void drawComposite(QPainter& painter, std::uint64_t paint, int depth) {
        const auto mode = compositionMode(colr.u8(paint + 4));
        QRectF visible = painter.transform().mapRect(everywhere) & QRectF(painter.viewport());
        if (painter.hasClipping()) visible &= painter.transform().mapRect(painter.clipBoundingRect());
        const QRect region = visible.toAlignedRect();
        if (!mode || region.isEmpty()) return;

        const auto apart = [&](std::uint64_t what) {
            QImage image(region.size(), QImage::Format_ARGB32_Premultiplied);
            image.fill(Qt::transparent);
            QPainter inside(&image);
            inside.setRenderHints(painter.renderHints());
            inside.setTransform(painter.transform() * QTransform::fromTranslate(-region.x(), -region.y()));
            draw(inside, what, depth + 1);
            return image;
        };
        QImage group = apart(paint + colr.u24(paint + 5));
        const QImage source = apart(child(paint));
        QPainter joining(&group);
        joining.setCompositionMode(*mode);
        joining.drawImage(0, 0, source);
        joining.end();

        painter.save();
        painter.resetTransform();
        painter.drawImage(region.topLeft(), group);
        painter.restore();
    }

    // Wider than any emoji.
    static constexpr QRectF everywhere{-0.25, -1.25, 2, 1.75};

    const Tables& tables;
    const Table& colr;
    const double em;
    int steps = 0;
};

std::unique_ptr<const ColorGlyphs> ColorGlyphs::of(const FontFace& face) {
    auto tables = std::make_unique<const Tables>(face);
    return tables->pictures.empty() ? nullptr : std::unique_ptr<const ColorGlyphs>(new ColorGlyphs(std::move(tables)));
}

ColorGlyphs::ColorGlyphs(std::unique_ptr<const Tables> tables)
    : tables(std::move(tables)) {}

ColorGlyphs::~ColorGlyphs() = default;

bool ColorGlyphs::contains(std::uint32_t glyph) const {
    return tables->pictures.contains(glyph);
}

void ColorGlyphs::draw(QPainter& painter, std::uint32_t glyph) const {
    const auto picture = tables->pictures.find(glyph);
    if (picture != tables->pictures.end()) Drawing(*tables).draw(painter, picture->second);
}
