#include "Vantile/collage/CollageCanvasView.h"

#include "Vantile/catalogue/model/CollageItem.h"
#include "Vantile/collage/CircleButton.h"
#include "Vantile/collage/CollageContainerDivider.h"
#include "Vantile/collage/CollageContainerView.h"
#include "Vantile/collage/CollageMediaItemView.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "platform/layers/draw.h"

#include <QImage>

#include <cmath>
#include <ranges>

namespace {

template <class Part, class... Look>
std::vector<Ref<Part>> parts(const std::vector<CollageOutline>& outlines, const Look&... look) {
    std::vector<Ref<Part>> all;
    for (const CollageOutline& outline : outlines)
        all.push_back(make<Part>(outline.svgPath, look...));
    return all;
}

} // namespace

CollageCanvasView::CollageCanvasView(const CollageItem& layout, const UIColor& borderColor, double borderWidth)
    : containers(parts<CollageContainerView>(layout.placeholders))
    , dividers(parts<CollageContainerDivider>(layout.dividers, borderColor, borderWidth)) {
    setClipsToBounds(true);
    for (const auto& cell : containers)
        addSubview(cell);
    for (const auto& line : dividers)
        addSubview(line);
}

CollageCanvasView::~CollageCanvasView() = default;

std::vector<Ref<CollageInfoItem>> CollageCanvasView::medias() const {
    std::vector<Ref<CollageInfoItem>> all;
    for (const auto& cell : containers) {
        if (cell->mediaView->media()) all.push_back(cell->mediaView->media());
    }
    return all;
}

LayerTree CollageCanvasView::result(Films films) {
    layoutIfNeeded();
    for (const auto& cell : containers)
        cell->setHidden(!cell->mediaView->media() || (films == Films::hidden && cell->mediaView->isVideo()));
    const LayerTree tree = snapshot(*layer());
    for (const auto& cell : containers)
        cell->setHidden(false);
    return tree;
}

Ref<UIView> CollageCanvasView::hitTest(CGPoint point) {
    if (!isUserInteractionEnabled() || isHidden()) return nullptr;
    for (const auto& cell : std::views::reverse(containers)) {
        if (cell->currentBezierPath().contains(point)) return cell->mediaView;
    }
    return nullptr;
}

void CollageCanvasView::layoutSubviews() {
    for (const auto& part : subviews())
        part->setFrame(bounds());
}

Ref<UIImage> renderCollage(const LayerTree& canvas, double width) {
    const CGRect page = canvas.root->values.bounds;
    const double scale = width / page.width();
    QImage pixels(int(std::lround(width)), int(std::lround(page.height() * scale)),
                  QImage::Format_ARGB32_Premultiplied);
    draw(canvas, 0, pixels, scale, page);
    return make<UIImage>(make<CGImage>(std::move(pixels)));
}
