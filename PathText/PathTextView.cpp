/*
 * Lays out a text on a path and hands its layer a drawing of both. The setters only mark what is
 * out of date; `display` and the two queries bring the layout up to date first.
 */
#include "PathText/PathTextView.h"

#include "platform/graphics/ToQt.h"
#include "platform/layers/LayerDrawing.h"

#include <QPainter>
#include <QPen>

namespace {

class PathTextDrawing final : public LayerDrawing {
public:
    // The box of the path is grown by 1 on each side, as the pen reaches half its width beyond the
    // line.
    explicit PathTextDrawing(const PathTextLayoutManager& text)
        : text(text)
        , ink(text.inkBounds().union_(text.path().controlPointBox().insetBy(-1, -1))) {}

    CGRect bounds() const override { return ink; }

    void paint(QPainter& painter) const override {
        painter.strokePath(toQt(text.path()), QPen(Qt::black, 1));
        text.paint(painter);
    }

private:
    // A copy, so later changes to the view do not reach a drawing already made.
    const PathTextLayoutManager text;
    const CGRect ink;
};

} // namespace

PathTextView::PathTextView(const NSAttributedString& text, const CGPath& path, const CGRect& frame)
    : UIView(frame)
    , layoutManager(text, path) {
    setNeedsDisplay();
}

void PathTextView::setText(const NSAttributedString& text) {
    layoutManager.setText(text);
    // New glyphs are made only as part of a layout.
    layoutManager.needsLayout = true;
    setNeedsDisplay();
}

void PathTextView::setPath(const CGPath& path) {
    layoutManager.setPath(path);
    setNeedsDisplay();
}

CGRect PathTextView::textBounds() {
    layoutManager.layoutIfNeeded();
    return layoutManager.textBounds();
}

std::vector<PathBoxLocation> PathTextView::boxLocations() {
    layoutManager.layoutIfNeeded();
    return layoutManager.boxLocations();
}

void PathTextView::display() {
    layoutManager.layoutIfNeeded();
    const bool isEmpty = layoutManager.path().isEmpty();
    layer()->setDrawing(isEmpty ? nullptr : std::make_shared<PathTextDrawing>(layoutManager));
}
