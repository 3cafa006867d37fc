#include "platform/screens/PKCanvasView.h"

#include "platform/foundation/UndoManager.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UIScreen.h"
#include "platform/ui/UIWindow.h"

#include <algorithm>

namespace {

// Nearer places say nothing new about a line.
constexpr double smallestStep = 1.5;
// Of the eraser, beside the stroke itself.
constexpr double eraserRadius = 8;

void showStroke(UIImageView& view, const PKStroke& stroke) {
    const PKDrawing alone({stroke});
    const CGRect place = alone.bounds();
    view.setFrame(place);
    view.setImage(alone.image(place, UIScreen::main().scale()));
}

double distanceToLine(CGPoint point, CGPoint from, CGPoint to) {
    const CGPoint way = to - from, toPoint = point - from;
    const double length = way.x * way.x + way.y * way.y;
    const double part = length > 0 ? std::clamp((toPoint.x * way.x + toPoint.y * way.y) / length, 0.0, 1.0) : 0;
    return distance(point, from + way * part);
}

bool isMet(const PKStroke& stroke, CGPoint place) {
    const auto& points = stroke.points;
    for (std::size_t i = 0; i < points.size(); ++i) {
        const PKStrokePoint& next = points[std::min(i + 1, points.size() - 1)];
        if (distanceToLine(place, points[i].location, next.location) < points[i].width / 2 + eraserRadius) return true;
    }
    return false;
}

} // namespace

PKCanvasView::PKCanvasView(const CGRect& frame)
    : UIView(frame)
    , history(make<UndoManager>())
    , strokePicture(make<UIImageView>()) {
    addSubview(strokePicture);
}

void PKCanvasView::setDrawing(const PKDrawing& drawing) {
    history->removeAllActions();
    show(drawing);
}

void PKCanvasView::tell() {
    if (const auto told = delegate.lock()) told->canvasViewDrawingDidChange(*this);
}

void PKCanvasView::change(const PKDrawing& next) {
    history->registerUndo(this, [before = current](PKCanvasView& self) { self.change(before); });
    show(next);
}

void PKCanvasView::show(const PKDrawing& next) {
    const std::vector<PKStroke>&old = current.strokes(), &strokes = next.strokes();
    const auto same = std::size_t(std::ranges::mismatch(old, strokes).in1 - old.begin());
    for (std::size_t i = same; i < pictures.size(); ++i)
        pictures[i]->removeFromSuperview();
    pictures.resize(same);
    for (std::size_t i = same; i < strokes.size(); ++i) {
        pictures.push_back(make<UIImageView>());
        showStroke(*pictures.back(), strokes[i]);
        insertSubview(pictures.back(), int(i));
    }
    current = next;
    tell();
}

bool PKCanvasView::keyPressed(const UIKey& key) {
    const bool isBack = key.isShortcut(u'z') && !key.shift;
    if (!isBack && !key.isShortcut(u'z') && !key.isShortcut(u'y')) return UIView::keyPressed(key);
    if (finger) {
        // What is still held is the last thing that was done.
        if (isBack) window()->cancelTouches();
        return true;
    }
    isBack ? history->undo() : history->redo();
    // Only now the history knows the way back.
    tell();
    return true;
}

// Strokes

void PKCanvasView::touchesBegan(const UITouches& touches, const UIEvent&) {
    if (finger || touches.front()->isWheel()) return;
    finger = touches.front();
    beforeErasing = current;
    stroke = {.ink = tool.ink};
    const CGPoint place = finger->locationIn(this);
    tool.isEraser ? erase(place) : addPoint(place);
}

void PKCanvasView::touchesMoved(const UITouches&, const UIEvent&) {
    if (!finger) return;
    const CGPoint place = finger->locationIn(this);
    if (tool.isEraser) return erase(place);
    if (distance(stroke.points.back().location, place) >= smallestStep) addPoint(place);
}

void PKCanvasView::addPoint(CGPoint place) {
    stroke.points.push_back({.location = place, .width = tool.width});
    showStroke(*strokePicture, stroke);
}

void PKCanvasView::erase(CGPoint place) {
    std::vector<PKStroke> left = current.strokes();
    if (std::erase_if(left, [&](const PKStroke& each) { return isMet(each, place); })) show(PKDrawing(std::move(left)));
}

void PKCanvasView::touchesEnded(const UITouches& touches, const UIEvent&) {
    if (!finger || std::ranges::find(touches, finger) == touches.end()) return;
    if (tool.isEraser) {
        if (current == beforeErasing) return endStroke();
        // All that one movement took away comes back together.
        history->registerUndo(this, [before = beforeErasing](PKCanvasView& self) { self.change(before); });
        history->closeGroup();
        tell();
    } else {
        std::vector<PKStroke> strokes = current.strokes();
        strokes.push_back(stroke);
        change(PKDrawing(std::move(strokes)));
        history->closeGroup();
    }
    endStroke();
}

void PKCanvasView::touchesCancelled(const UITouches&, const UIEvent&) {
    if (!finger) return;
    if (tool.isEraser) show(beforeErasing);
    endStroke();
}

void PKCanvasView::endStroke() {
    finger = nullptr;
    strokePicture->setImage(nullptr);
}
