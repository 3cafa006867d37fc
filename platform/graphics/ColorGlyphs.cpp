/*
 * Draws colour glyphs from the COLR and CPAL tables of a font. ColorGlyphs::draw looks up where
 * the paint of a glyph stands, and Drawing then walks the tree from there: layers, transforms and
 * composites lead to further paints, outlines and plain fillings end a branch. Places in the
 * tables are plain byte offsets, and since reading past the end gives 0, a missing table means no
 * pictures. Composites, and glyphs for a painter with opacity or another mode, are first painted
 * into an image of their own.
 */
#include "platform/graphics/ColorGlyphs.h"

#include "platform/graphics/Coverage.h"
#include "platform/graphics/FontFace.h"
#include "platform/graphics/ToQt.h"

#include <QPainter>

#include <hb.h>

#include <ranges>

namespace {

// A table of the font. Beyond its end stands nothing but 0.
class Table {
public:
    // The blob is a reference of our own, which the destructor gives back. `length` must stay
    // declared before `bytes`, whose initializer writes it.
    Table(const FontFace& face, hb_tag_t tag)
        : blob(hb_face_reference_table(hb_font_get_face(face.font()), tag))
        , bytes(reinterpret_cast<const std::uint8_t*>(hb_blob_get_data(blob, &length))) {}
    // A copy would give the same blob back twice.
    Table(const Table&) = delete;
    Table& operator=(const Table&) = delete;
    ~Table() { hb_blob_destroy(blob); }

    // All other reads end up here, one byte at a time with the highest first. The 64 bits keep
    // sums of offsets from wrapping around.
    std::uint32_t u8(std::uint64_t at) const { return at < length ? bytes[at] : 0; }
    std::uint32_t u16(std::uint64_t at) const { return u8(at) << 8 | u8(at + 1); }
    std::uint32_t u24(std::uint64_t at) const { return u16(at) << 8 | u8(at + 2); }
    std::uint32_t u32(std::uint64_t at) const { return u16(at) << 16 | u16(at + 2); }
    double whole(std::uint64_t at) const { return std::int16_t(u16(at)); }
    // With 14 and 16 bits behind the point.
    double small(std::uint64_t at) const { return whole(at) / (1 << 14); }
    // 0x00018000 gives 1.5.
    double fixed(std::uint64_t at) const { return std::int32_t(u32(at)) / 65536.0; }

private:
    unsigned length = 0;
    hb_blob_t* blob;
    const std::uint8_t* bytes;
};

// The first byte of a paint tells its kind. A kind that is not listed here paints nothing.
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
        , cpal(face, HB_TAG('C', 'P', 'A', 'L')) {}

    // Where the paint of the glyph stands.
    std::optional<std::uint64_t> picture(std::uint32_t glyph) const {
        // The list has a count of four bytes, then six bytes for each entry: two for the glyph,
        // four for the place of its paint, counted from the list. The search by halves needs the
        // entries sorted by glyph.
        const std::uint64_t list = colr.u32(14);
        const auto entries = std::views::iota(0u, colr.u32(list));
        const auto glyphOf = [&](std::uint32_t entry) { return colr.u16(list + 4 + 6 * entry); };
        const auto found = std::ranges::lower_bound(entries, glyph, {}, glyphOf);
        if (found == entries.end() || glyphOf(*found) != glyph) return std::nullopt;
        return list + colr.u32(list + 6 + 6 * *found);
    }

    const FontFace& face;
    const Table colr;
    const Table cpal;
};

// Goes through the tree of paints. The font's numbers become ems with y downwards as they are read.
class ColorGlyphs::Drawing {
public:
    explicit Drawing(const Tables& tables)
        : tables(tables)
        , colr(tables.colr)
        , em(tables.face.unitsPerEm()) {}

    // Paints apart first; opacity and composition mode then concern the whole.
    template <class Draw>
    void drawGroup(QPainter& painter, Draw draw) const {
        // The group needs an image only as large as what can be seen of it, in pixels of the
        // device.
        QRectF visible = painter.transform().mapRect(everywhere) & QRectF(painter.viewport());
        if (painter.hasClipping()) visible &= painter.transform().mapRect(painter.clipBoundingRect());
        const QRect region = visible.toAlignedRect();
        if (region.isEmpty()) return;
        QImage image(region.size(), QImage::Format_ARGB32_Premultiplied);
        image.fill(Qt::transparent);
        QPainter apart(&image);
        apart.setRenderHints(painter.renderHints());
        // The shift comes after the transform, so it counts in pixels and brings the corner of the
        // region to 0.
        apart.setTransform(painter.transform() * QTransform::fromTranslate(-region.x(), -region.y()));
        draw(apart);
        // The painter has to be done with the image before another one draws it.
        apart.end();

        painter.save();
        // The image is in pixels already; transforming it again would misplace it.
        painter.resetTransform();
        painter.drawImage(region.topLeft(), image);
        painter.restore();
    }

    void draw(QPainter& painter, std::uint64_t paint) const {
        switch (colr.u8(paint)) {
        case layers: {
            // The paint names a first place in the common list of layers and a count. With first =
            // 10, the third layer has its offset at list + 4 + 4 * 12. Later layers cover earlier
            // ones.
            const std::uint64_t list = colr.u32(18), first = colr.u32(paint + 2);
            for (std::uint32_t i = 0; i < colr.u8(paint + 1); ++i)
                draw(painter, list + colr.u32(list + 4 + 4 * (first + i)));
            break;
        }
        case filledGlyph: {
            const GlyphOutline& outline = tables.face.outline(colr.u16(paint + 4));
            QTransform placing;
            std::uint64_t filling = child(paint);
            // Transforms between an outline and its filling move only the filling, so they are
            // gathered for the brush and the outline stays in place.
            while (isTransform(filling)) {
                // The inner transform stands on the left because Qt applies the left factor first.
                placing = transform(filling) * placing;
                filling = child(filling);
            }
            QBrush brush = fill(filling);
            brush.setTransform(placing);
            const PlacedShape shape{outline.path, outline.box, {}};
            ::fill(painter, {&shape, 1}, brush);
            break;
        }
        case transformed:
        case translated:
        case scaled:
        case scaledAroundPoint: {
            // Put back afterwards, so that the next layer does not inherit the transform.
            const QTransform before = painter.transform();
            painter.setTransform(transform(paint), true);
            draw(painter, child(paint));
            painter.setTransform(before);
            break;
        }
        case composite:
            drawComposite(painter, paint);
            break;
        default:
            // A filling without a shape covers all.
            painter.fillRect(everywhere, fill(paint));
        }
    }

private:
    // Offsets of children count from the paint that names them, not from the start of the table.
    std::uint64_t child(std::uint64_t paint) const { return paint + colr.u24(paint + 1); }

    bool isTransform(std::uint64_t paint) const {
        const std::uint32_t kind = colr.u8(paint);
        return kind == transformed || kind == translated || kind == scaled || kind == scaledAroundPoint;
    }

    // With 1024 units to the em, (512, 256) becomes (0.5, -0.25).
    QPointF point(std::uint64_t at) const { return {colr.whole(at) / em, -colr.whole(at + 2) / em}; }

    QTransform transform(std::uint64_t paint) const {
        switch (colr.u8(paint)) {
        case transformed: {
            const std::uint64_t at = paint + colr.u24(paint + 4);
            // Turning the y axis around changes the sign of the two mixed factors and of the
            // vertical shift. Only the shifts are lengths, so only they are divided by the em.
            return {colr.fixed(at),      -colr.fixed(at + 4),      -colr.fixed(at + 8),
                    colr.fixed(at + 12), colr.fixed(at + 16) / em, -colr.fixed(at + 20) / em};
        }
        case translated:
            return QTransform::fromTranslate(point(paint + 4).x(), point(paint + 4).y());
        case scaled:
            return QTransform::fromScale(colr.small(paint + 4), colr.small(paint + 6));
        default: {
            // Only scaledAroundPoint gets here, since callers check the kind first. Qt applies the
            // last step first: the center moves to 0, is scaled there and moves back.
            const QPointF center = point(paint + 8);
            return QTransform::fromTranslate(center.x(), center.y())
                .scale(colr.small(paint + 4), colr.small(paint + 6))
                .translate(-center.x(), -center.y());
        }
        }
    }

    QColor color(std::uint64_t at) const {
        // Four bytes for each colour, counted from where the first palette begins. With colours at
        // 14 and a palette that starts at 0, entry 3 stands at 14 + 4 * 3 = 26.
        const std::uint64_t entry = tables.cpal.u32(8) + 4 * (tables.cpal.u16(12) + colr.u16(at));
        const auto byte = [&](int offset) { return int(tables.cpal.u8(entry + std::uint64_t(offset))); };
        // The bytes stand as blue, green, red, alpha. The paint has an alpha of its own, which
        // lowers that of the palette: 200 at 0.5 gives 100.
        return QColor(byte(2), byte(1), byte(0), int(std::lround(byte(3) * std::clamp(colr.small(at + 2), 0.0, 1.0))));
    }

    QGradientStops stops(std::uint64_t line) const {
        QGradientStops found;
        for (std::uint32_t i = 0; i < colr.u16(line + 1); ++i) {
            // One byte and the count come first, then six bytes for each stop: position, colour,
            // alpha. The third one begins at line + 15.
            const std::uint64_t at = line + 3 + 6 * i;
            found.append({std::clamp(colr.small(at), 0.0, 1.0), color(at + 2)});
        }
        return found;
    }

    QBrush fill(std::uint64_t paint) const {
        // Both gradients begin with this point. For a solid colour the bytes mean something else
        // and the point goes unused.
        const QPointF start = point(paint + 4);
        switch (colr.u8(paint)) {
        case solid:
            return color(paint + 1);
        case linearGradient: {
            // The third point tells which way the stripes run; the colours change at a right angle to them.
            const QPointF end = point(paint + 8), along = point(paint + 12) - start;
            const QPointF across(-along.y(), along.x());
            const double square = QPointF::dotProduct(across, across);
            // The third point lies on the first, so there is no direction, and the division below
            // would be by 0.
            if (square == 0) return Qt::NoBrush;
            // The second point is projected onto the line across the stripes. From (0, 0) to (1,
            // 1) with stripes along (0, 1), the colours run from (0, 0) to (1, 0).
            QLinearGradient gradient(start, start + across * (QPointF::dotProduct(end - start, across) / square));
            gradient.setStops(stops(child(paint)));
            return gradient;
        }
        case radialGradient: {
            // Qt takes the outer circle first and the starting one as the focus, the reverse of
            // their order in the font.
            QRadialGradient gradient(point(paint + 10), colr.u16(paint + 14) / em, start, colr.u16(paint + 8) / em);
            gradient.setStops(stops(child(paint)));
            return gradient;
        }
        default:
            return Qt::NoBrush;
        }
    }

    void drawComposite(QPainter& painter, std::uint64_t paint) const {
        const auto mode = compositionMode(colr.u8(paint + 4));
        // Without a known mode the backdrop is left out as well.
        if (!mode) return;
        // The outer group keeps the mode from touching what the painter already shows; the inner
        // one makes the source act as one picture. The backdrop has to be there before the mode is
        // set.
        drawGroup(painter, [&](QPainter& group) {
            draw(group, paint + colr.u24(paint + 5));
            group.setCompositionMode(*mode);
            drawGroup(group, [&](QPainter& source) { draw(source, child(paint)); });
        });
    }

    // Wider than any emoji.
    static constexpr QRectF everywhere{-0.25, -1.25, 2, 1.75};

    const Tables& tables;
    const Table& colr;
    const double em;
};

std::unique_ptr<const ColorGlyphs> ColorGlyphs::of(const FontFace& face) {
    // The constructor is private, so std::make_unique cannot call it.
    return std::unique_ptr<const ColorGlyphs>(new ColorGlyphs(std::make_unique<const Tables>(face)));
}

ColorGlyphs::ColorGlyphs(std::unique_ptr<const Tables> tables)
    : tables(std::move(tables)) {}

// Stands here because the header knows Tables only by name, and deleting it needs the whole type.
ColorGlyphs::~ColorGlyphs() = default;

void ColorGlyphs::draw(QPainter& painter, std::uint32_t glyph) const {
    const auto picture = tables->picture(glyph);
    if (!picture) return;
    const Drawing drawing(*tables);
    // A plain painter can take the layers directly. With opacity, each layer would let those below
    // it shine through, so they are joined first.
    if (painter.opacity() == 1 && painter.compositionMode() == QPainter::CompositionMode_SourceOver) {
        drawing.draw(painter, *picture);
    } else {
        drawing.drawGroup(painter, [&](QPainter& apart) { drawing.draw(apart, *picture); });
    }
}
