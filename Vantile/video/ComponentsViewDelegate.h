#pragma once

class CMTime;
class ComponentView;

// The end of a bar that is being dragged, or the bar with both of them.
enum class PullViewPosition { none, left, right, whole };

// Hears how a person changes when an element is seen.
class ComponentsViewDelegate {
public:
    virtual void componentTimingDidBegin() = 0;
    // The bar has its new frame already.
    virtual void componentEdgeDidMove(ComponentView& bar, PullViewPosition edge) = 0;
    virtual void componentEdgeDidEndMoving(ComponentView& bar, PullViewPosition edge) = 0;
    // Where the next picture begins, or the one before: there a key moves an edge.
    virtual double pictureBeside(double time, int way) const = 0;
    virtual CMTime playhead() const = 0;

protected:
    ~ComponentsViewDelegate() = default;
};
