#pragma once

#include "platform/ui/UIView.h"

class CollageContainerDivider;
class CollageContainerView;
class CollageInfoItem;
class UIImage;
struct CollageItem;
struct LayerTree;

// The cells of a layout with the lines over them. A touch reaches the media of the cell whose path holds it.
class CollageCanvasView final : public UIView {
public:
    CollageCanvasView(const CollageItem& layout, const UIColor& borderColor, double borderWidth);
    ~CollageCanvasView() override;

    // In the order of the layout.
    const std::vector<Ref<CollageContainerView>> containers;
    const std::vector<Ref<CollageContainerDivider>> dividers;

    // In points, for a point of the canvas on which lines, corners and places are measured: that of a phone.
    double unit() const;

    // What lies in a cell, and how it was moved there.
    struct Content {
        Ref<CollageInfoItem> media;
        CGAffineTransform place;

        // On canvases of different sizes, numbers differ by a hair.
        bool operator==(const Content& other) const;
    };
    std::vector<Content> contents() const;
    void setContents(const std::vector<Content>& contents);

    // Without the empty cells.
    std::vector<Ref<CollageInfoItem>> medias() const;

    // For as long as somebody reads what is to come into a cell: nobody shares the collage without it.
    class Arrival {
    public:
        explicit Arrival(const Ref<CollageCanvasView>& canvas)
            : canvas(canvas) {
            ++canvas->arrivals;
            if (canvas->arrivalBegan) canvas->arrivalBegan();
        }
        ~Arrival() { --canvas->arrivals; }
        Arrival(const Arrival&) = delete;
        Arrival& operator=(const Arrival&) = delete;

    private:
        const Ref<CollageCanvasView> canvas;
    };
    bool isComplete() const { return arrivals == 0; }
    std::function<void()> arrivalBegan;

    // What is seen, with holes for empty cells.
    enum class Films { shown, hidden };
    LayerTree result(Films films = Films::shown);

    Ref<UIView> hitTest(CGPoint point) override;
    void layoutSubviews() override;

private:
    int arrivals = 0;
};

// A canvas as it was, at another width in pixels. For any thread.
Ref<UIImage> renderCollage(const LayerTree& canvas, double width);
