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

    // What is seen, with holes for empty cells.
    enum class Films { shown, hidden };
    LayerTree result(Films films = Films::shown);

    Ref<UIView> hitTest(CGPoint point) override;
    void layoutSubviews() override;
};

// A canvas as it was, at another width in pixels. For any thread.
Ref<UIImage> renderCollage(const LayerTree& canvas, double width);
