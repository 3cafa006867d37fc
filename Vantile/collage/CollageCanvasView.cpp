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

#include <algorithm>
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

double CollageCanvasView::unit() const {
    constexpr double usualWidth = 374;
    const double width = bounds().width();
    return width > 0 ? width / usualWidth : 1;
}

bool CollageCanvasView::Content::operator==(const Content& other) const {
    const auto isNear = [](double a, double b) { return std::abs(a - b) < 1e-4; };
    const CGAffineTransform &a = place, &b = other.place;
    return media == other.media && isNear(a.a, b.a) && isNear(a.b, b.b) && isNear(a.c, b.c) && isNear(a.d, b.d) &&
           isNear(a.tx, b.tx) && isNear(a.ty, b.ty);
}

std::vector<CollageCanvasView::Content> CollageCanvasView::contents() const {
    std::vector<Content> all;
    for (const auto& cell : containers) {
        all.push_back({cell->mediaView->media(), cell->mediaView->transform()});
        all.back().place.tx /= unit();
        all.back().place.ty /= unit();
    }
    return all;
}

void CollageCanvasView::setContents(const std::vector<Content>& contents) {
    for (std::size_t i = 0; i < std::min(contents.size(), containers.size()); ++i) {
        CGAffineTransform place = contents[i].place;
        place.tx *= unit();
        place.ty *= unit();
        containers[i]->show(contents[i].media, place);
    }
}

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
