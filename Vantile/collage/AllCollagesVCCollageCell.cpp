#include "Vantile/collage/AllCollagesVCCollageCell.h"

#include "PellamFoundation/HexColors.h"
#include "Vantile/catalogue/model/CollageItem.h"
#include "Vantile/collage/CollageCanvasView.h"
#include "Vantile/collage/CollageContainerView.h"
#include "Vantile/items/CollageInfo.h"
#include "platform/graphics/UIImage.h"
#include "platform/layers/LayerTree.h"
#include "platform/ui/UIScreen.h"

namespace {

constexpr double lineWidth = 3, cornerRadius = 26;

// Films stand still here, and small pictures do.
Ref<CollageInfoItem> still(const CollageInfoItem& media) {
    const auto picture = media.copy();
    picture->type = CollageInfoItem::CollageInfoItemType::image;
    picture->image = media.previewImage;
    return picture;
}

} // namespace

// Painted once: while the list scrolls, the cell is a plain picture.
void AllCollagesVCCollageCell::show(const CollageItem& layout, const std::vector<Ref<CollageInfoItem>>& medias,
                                    CGSize size) {
    const UIColor line = rgb(0x7F7F7F);
    const auto canvas = make<CollageCanvasView>(layout, line, lineWidth);
    canvas->setFrame({{}, size});
    canvas->layer()->setCornerRadius(cornerRadius);
    canvas->layer()->setBorderWidth(lineWidth);
    canvas->layer()->setBorderColor(line);
    canvas->layoutIfNeeded();
    for (std::size_t i = 0; i < medias.size(); ++i)
        canvas->containers[i]->replaceMedia(still(*medias[i]));
    contentView()->layer()->setContents(
        renderCollage(canvas->result(), size.width * UIScreen::main().scale())->cgImage());
}
