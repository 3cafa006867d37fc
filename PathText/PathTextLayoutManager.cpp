/*
 * Turns a text into runs of glyphs, stands them on a path and paints them.
 * `generateGlyphsIfNeeded` rebuilds the runs, `layoutIfNeeded` calls it before it places them, and
 * `draw` lays out before it paints. The bounds, `boxLocations` and `paint` are const and use the
 * last layout.
 */
#include "PathText/PathTextLayoutManager.h"

#include "platform/graphics/CGContext.h"
#include "platform/graphics/CTLine.h"

#include <algorithm>

PathTextLayoutManager::PathTextLayoutManager(const NSAttributedString& text, const CGPath& path)
    : needsGlyphGeneration(true)
    , needsLayout(true)
    , text_(text)
    , path_(path) {
    layoutIfNeeded();
}

void PathTextLayoutManager::setText(const NSAttributedString& text) {
    text_ = text;
    needsGlyphGeneration = true;
}

void PathTextLayoutManager::setPath(const CGPath& path) {
    path_ = path;
    needsLayout = true;
}

void PathTextLayoutManager::generateGlyphsIfNeeded() {
    if (!std::exchange(needsGlyphGeneration, false)) return;
    runs.clear();
    for (const CTRun& run : CTLine(text_).runs())
        runs.emplace_back(run, text_);
}

void PathTextLayoutManager::layoutIfNeeded() {
    if (!std::exchange(needsLayout, false)) return;
    generateGlyphsIfNeeded();
    // One generator serves all runs and goes on from where the run before ended, so the runs must
    // stay in their order on the line.
    TangentGenerator places(path_);
    for (GlyphRun& run : runs)
        run.place(places);
}

std::vector<PathBoxLocation> PathTextLayoutManager::boxLocations() const {
    // They are kept as they lie on the line.
    std::vector<const GlyphRun*> inOrder;
    for (const GlyphRun& run : runs)
        inOrder.push_back(&run);
    // Only pointers are sorted, since `runs` itself must keep the order that placing needs.
    std::ranges::sort(inOrder, {}, [](const GlyphRun* run) { return run->run.range.location; });
    std::vector<PathBoxLocation> letters;
    for (const GlyphRun* run : inOrder)
        std::ranges::move(run->letters(), std::back_inserter(letters));
    return letters;
}

CGRect PathTextLayoutManager::textBounds() const {
    CGRect bounds = CGRect::null();
    for (const GlyphRun& run : runs)
        bounds = bounds.union_(run.typographicBounds);
    return bounds;
}

CGRect PathTextLayoutManager::inkBounds() const {
    CGRect bounds = CGRect::null();
    for (const GlyphRun& run : runs)
        bounds = bounds.union_(run.inkBounds());
    return bounds;
}

void PathTextLayoutManager::draw(CGContext& context, CGBlendMode blendMode, CGPoint offset) {
    layoutIfNeeded();
    const CGRect ink = inkBounds();
    // Without ink the context is left untouched.
    if (ink.isNull()) return;
    context.saveGState();
    context.setBlendMode(blendMode);
    context.translateBy(offset.x, offset.y);
    context.paint(ink, [this](QPainter& painter) { paint(painter); });
    context.restoreGState();
}

void PathTextLayoutManager::paint(QPainter& painter) const {
    // One origin for all runs, so that a pattern does not start anew with each.
    const CGPoint patternOrigin = textBounds().origin;
    for (const GlyphRun& run : runs)
        run.paint(painter, patternOrigin);
}
