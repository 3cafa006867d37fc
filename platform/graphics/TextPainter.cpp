/*
 * Paints runs of glyphs in separate steps for background, letters and lines, so the caller decides
 * what lies over what. One transform brings outlines from ems to points, and measuring and
 * painting both use it. A shadow is made by painting the same glyphs into a bitmap, blurring their
 * alpha and dyeing the result before the letters go on top. When glyphs are drawn, attachments and
 * faces with colour pictures branch off before the outlines are filled or stroked.
 */
#include "platform/graphics/TextPainter.h"

#include "platform/graphics/Blur.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/ColorGlyphs.h"
#include "platform/graphics/Coverage.h"
#include "platform/graphics/FontFace.h"
#include "platform/graphics/ToQt.h"
#include "platform/graphics/UIImage.h"

#include <QPainter>

namespace {

// How far the letters of an italic font lean over.
constexpr double slant = 0.2;

// Pixels of a point.
double density(const QPainter& painter) {
    // The root of the determinant is the mean scale of both axes: a painter scaled by 2 and 8
    // gives 4. Turning does not change it, and abs drops the sign that mirroring brings.
    return std::sqrt(std::abs(painter.transform().determinant()));
}

// The result may refer into `look`, so it must not outlive it.
const UIColor& color(const TextAttributes& look) {
    static const UIColor black = UIColor::black();
    return look.foregroundColor ? *look.foregroundColor : black;
}

// From the ems of the font to the points of the painter.
CGAffineTransform placing(const CTRun& run, const CTRun::Glyph& glyph, CGPoint at) {
    const double size = run.font.pointSize();
    // y grows downwards, so the negative c pushes what is above the baseline to the right: at 10
    // points, a spot half an em up (y = -0.5) moves by -0.2 * 10 * -0.5 = 1 point.
    return {.a = run.font.isExpanded() ? size * UIFont::expansion : size,
            .c = run.font.isItalic() ? -slant * size : 0,
            .d = size,
            .tx = at.x + run.x + glyph.x + glyph.offset.x,
            .ty = at.y + glyph.offset.y};
}

std::vector<PlacedShape> shapes(const CTRun& run, CGPoint at) {
    std::vector<PlacedShape> found;
    if (run.isAttachment) return found;
    for (const CTRun::Glyph& glyph : run.glyphs) {
        const GlyphOutline& outline = run.font.face().outline(glyph.id);
        // Glyphs without ink, such as spaces, are left out, so positions in the result do not
        // match those in `run.glyphs`.
        if (!outline.box.isNull()) found.push_back({outline.path, outline.box, placing(run, glyph, at)});
    }
    return found;
}

} // namespace

CGRect TextPainter::bounds(const CTRun& run, CGPoint at) {
    const TextAttributes& look = *run.attributes;
    // The box of the line is the least that counts, because the background fills it; letters that
    // reach beyond it are added below.
    CGRect ink = {at.x + run.x, at.y - run.ascent, run.width, run.ascent + run.descent};
    for (const PlacedShape& shape : shapes(run, at))
        ink = ink.union_(applying(shape.box, shape.place));
    // A pen puts only half its width outside the outline, so growing by all of it leaves room to
    // spare.
    const double stroke = std::abs(look.strokeWidth.value_or(0));
    ink = ink.insetBy(-stroke, -stroke);
    if (!look.shadow) return ink;
    // drawShadow takes half the radius as sigma too. The two must agree, or these bounds would
    // miss part of the shadow.
    const double reach = blurReach(look.shadow->blurRadius / 2);
    return ink.union_(ink.offsetBy(look.shadow->offset.width, look.shadow->offset.height).insetBy(-reach, -reach));
}

void TextPainter::drawBackground(const CTRun& run, CGPoint at) {
    if (const auto& background = run.attributes->backgroundColor) {
        painter.fillRect(QRectF(at.x + run.x, at.y - run.ascent, run.width, run.ascent + run.descent),
                         brushes(*background));
    }
}

void TextPainter::drawLetters(const CTRun& run, CGPoint at) {
    if (run.attributes->shadow) drawShadow(run, at, *run.attributes->shadow);
    drawGlyphs(run, at);
}

// Offset and softness belong to the text: they grow and turn with it.
void TextPainter::drawShadow(const CTRun& run, CGPoint at, const NSShadow& shadow) {
    // The shadow is made in pixels, so softness and offset are converted first. Subtracting the
    // mapped origin removes the painter's translation: with a scale of 2 and a shift of 100, an
    // offset of 3 gives 106 - 100 = 6.
    const QTransform toPixels = painter.transform();
    const double sigma = shadow.blurRadius / 2 * density(painter);
    const QPointF offset =
        toPixels.map(QPointF(shadow.offset.width, shadow.offset.height)) - toPixels.map(QPointF(0, 0));
    const auto grown = [reach = blurReach(sigma)](const QRect& area) {
        return area.adjusted(-reach, -reach, reach, reach);
    };

    // Letters beyond the edge may throw their shadow inside.
    const QRect letters = toPixels.mapRect(toQt(bounds(run, at))).toAlignedRect() &
                          grown(painter.viewport().translated((-offset).toPoint()));
    // The part of the painter that the shadow can touch: letters from 0 to 50 with an offset of 10
    // and a reach of 6 give 4 to 66, cut to the viewport.
    const QRect area = grown(letters.translated(offset.toPoint())) & painter.viewport();
    if (letters.isEmpty() || area.isEmpty()) return;
    Bitmap picture(letters);
    QPainter apart(&picture.image);
    apart.setRenderHints(painter.renderHints());
    // Qt applies the left factor first, so the shift comes last and is in whole pixels. The
    // letters keep the pixel grid that they have on the painter.
    apart.setTransform(toPixels * QTransform::fromTranslate(-letters.x(), -letters.y()));
    // This must not be drawLetters: it would draw the shadow again and never come to an end.
    TextPainter(apart, brushes).drawGlyphs(run, at);
    apart.end();

    Bitmap soft = Blur{.sigmaX = sigma, .sigmaY = sigma, .offset = offset, .alphaOnly = true}.of(picture, area);
    QPainter dyeing(&soft.image);
    // SourceIn keeps the blurred alpha and replaces the colour: half coverage under a colour of
    // alpha 0.5 becomes 0.25.
    dyeing.setCompositionMode(QPainter::CompositionMode_SourceIn);
    dyeing.fillRect(soft.image.rect(), toQt(shadow.color));
    dyeing.end();
    painter.save();
    // `area` is already in pixels, so the painter's own transform must not be applied a second
    // time.
    painter.resetTransform();
    painter.drawImage(area.topLeft(), soft.image);
    painter.restore();
}

void TextPainter::drawGlyphs(const CTRun& run, CGPoint at) {
    if (run.isAttachment) return drawAttachment(run, at);
    if (const ColorGlyphs* pictures = run.font.face().colors()) {
        const UIColor& text = color(*run.attributes);
        painter.save();
        // The pictures bring their own colours, so only the alpha of the text colour has a say, on
        // top of the opacity already set.
        if (!text.isPattern()) painter.setOpacity(painter.opacity() * text.alpha());
        const QTransform before = painter.transform();
        for (const CTRun::Glyph& glyph : run.glyphs) {
            // Each glyph starts again from `before`; otherwise the placings would pile up from
            // glyph to glyph.
            painter.setTransform(toQt(placing(run, glyph, at)) * before);
            pictures->draw(painter, glyph.id);
        }
        painter.restore();
        return;
    }

    const TextAttributes& look = *run.attributes;
    const auto letters = shapes(run, at);
    const double width = look.strokeWidth.value_or(0);
    // The sign chooses the style: none or 0 only fills, 3 only strokes, and -3 fills and then
    // strokes with a pen of 3.
    if (width <= 0) fill(painter, letters, brushes(color(look)));
    if (width == 0) return;
    const QPen pen(brushes(look.strokeColor.value_or(color(look))), std::abs(width), Qt::SolidLine, Qt::FlatCap,
                   Qt::RoundJoin);
    // The path is brought to points before it is stroked, so the pen's width is in points and not
    // in ems.
    for (const PlacedShape& letter : letters)
        painter.strokePath(toQt(letter.path.applying(letter.place)), pen);
}

void TextPainter::drawAttachment(const CTRun& run, CGPoint at) {
    // Here `bounds` is the rectangle of the attachment, counted from the start of the run on the
    // baseline. It hides the method of that name.
    const auto& [image, bounds] = *run.attributes->attachment;
    if (!image) return;
    const auto shown = upright(image->isTemplate() ? image->withTintColor(color(*run.attributes)) : image);
    painter.drawImage(toQt(bounds.offsetBy(at.x + run.x, at.y)),
                      shown->cgImage(bounds.size, density(painter))->pixels());
}

void TextPainter::drawLines(const CTRun& run, CGPoint at) {
    const TextAttributes& look = *run.attributes;
    const double size = run.font.pointSize();
    // `line` is in ems from the baseline, so both its numbers are multiplied by the font size. A
    // double line has a gap as wide as itself: with a thickness of 1.5 the parts cover 0 to 1.5
    // and 3 to 4.5.
    const auto draw = [&](std::optional<NSUnderlineStyle> style, FontFace::Line line, const UIColor& color) {
        if (style.value_or(NSUnderlineStyle::none) == NSUnderlineStyle::none) return;
        const double thickness = line.thickness * size * (style == NSUnderlineStyle::thick ? 2 : 1);
        const QRectF first(at.x + run.x, at.y + line.top * size, run.width, thickness);
        painter.fillRect(first, brushes(color));
        if (style == NSUnderlineStyle::double_) painter.fillRect(first.translated(0, 2 * thickness), brushes(color));
    };
    draw(look.underlineStyle, run.font.face().underline(), color(look));
    draw(look.strikethroughStyle, run.font.face().strikethrough(), look.strikethroughColor.value_or(color(look)));
}
