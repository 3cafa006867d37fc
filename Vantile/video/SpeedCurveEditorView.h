#pragma once

#include "Vantile/video/model/SpeedCurvePoint.h"
#include "platform/ui/UIView.h"

#include <QString>

#include <optional>

class UIPanGestureRecognizer;

// The speed of a clip from its start to its end. A person drags the points of the curve; there are always as many.
class SpeedCurveEditorView final : public UIView {
public:
    SpeedCurveEditorView();

    // When a finger has left its point.
    std::function<void(const std::vector<SpeedCurvePoint>& points)> onCommit;

    // Sorted by position.
    void setPoints(const std::vector<SpeedCurvePoint>& points);
    // Of the clip at normal speed, in seconds.
    void setSourceDuration(double seconds);

    void draw(CGContext& context, const CGRect& rect) override;
    bool yieldsToScrolling() const override { return false; }

    // How high a speed lies, from 0 (a tenth) to 1 (five times).
    static double heightOf(double speed);

private:
    void pan(UIPanGestureRecognizer& pan);
    std::optional<std::size_t> pointNear(CGPoint finger) const;
    void moveDraggedPoint(CGPoint finger);

    CGRect plot() const;
    CGPoint placeOf(const SpeedCurvePoint& point) const;
    // How long the clip plays up to there.
    double playedUntil(double position) const;

    void drawGrid(CGContext& context) const;
    void drawCurve(CGContext& context) const;
    void drawDraggedPoint(CGContext& context) const;
    void drawBadge(CGContext& context, const QString& text, CGPoint middle) const;

    std::vector<SpeedCurvePoint> points;
    double sourceDuration = 0;
    std::optional<std::size_t> draggingIndex;
};
