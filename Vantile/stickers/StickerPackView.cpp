#include "Vantile/stickers/StickerPackView.h"

#include "Vantile/canvas/PeelOffInteraction.h"
#include "Vantile/catalogue/StickerCell.h"
#include "Vantile/catalogue/model/StickerModel.h"
#include "Vantile/catalogue/model/StickerPackModel.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIImageView.h"

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

namespace {

const QString stickerCell = u"StickerCell"_s, noneCell = u"ImageCell"_s;
const QString empty = u"empty"_s;

class NoneCell final : public UICollectionViewCell {
public:
    NoneCell() {
        const auto image = make<UIImageView>(UIImage::named(u"bigNoneIcon"_s));
        image->setContentMode(UIViewContentMode::center);
        image->pinToEdges();
        contentView()->addSubview(image);
        setAccessibilityLabel(empty);
    }
};

Ref<PeelOffInteraction> peeling(const Ref<StickerCell>& cell) {
    return make<PeelOffInteraction>([weak = Weak<StickerCell>(cell)] {
        const Ref<StickerCell> living = weak.lock();
        return PeelOffInteraction::Sticker{as<StickerModel>(living->sticker()), living->image()};
    });
}

} // namespace

StickerPackView::StickerPackView(const Ref<StickerPackModel>& pack, bool showEmptySticker)
    : stickerPack(pack) {
    collectionView->registerCell<StickerCell>(stickerCell);
    collectionView->registerCell<NoneCell>(noneCell);
    if (showEmptySticker) items.push_back(make<StickerModel>(empty, empty));
    items.insert(items.end(), pack->stickers.begin(), pack->stickers.end());
    applyCurrentFilter();
}

std::optional<IndexPath> StickerPackView::currentItemIndexPath() const {
    if (!selectedSticker) return std::nullopt;
    const auto& shown = searchedItems();
    const auto found = std::find_if(shown.begin(), shown.end(), [&](const Ref<ItemModel>& item) {
        return as<StickerModel>(item)->stickerId == selectedSticker->stickerId;
    });
    return found == shown.end() ? std::nullopt : std::optional(IndexPath(int(found - shown.begin())));
}

Ref<UICollectionViewCell> StickerPackView::cellForItem(UICollectionView& list, IndexPath path) {
    const Ref<ItemModel>& item = searchedItems()[std::size_t(path.item)];
    if (item->id == empty) return list.dequeueReusableCell<NoneCell>(noneCell);
    const auto cell = list.dequeueReusableCell<StickerCell>(stickerCell);
    cell->show(item);
    if (peelDelegate.isGone() || !cell->interactions().empty()) return cell;
    const Ref<PeelOffInteraction> interaction = peeling(cell);
    interaction->delegate = peelDelegate;
    interaction->clicked = weakly(this, [weak = Weak<StickerCell>(cell)](StickerPackView& self) {
        const auto path = self.collectionView->indexPathForCell(*weak.lock());
        if (path) self.didSelectItem(*self.collectionView, *path);
    });
    cell->addInteraction(interaction);
    return cell;
}

CGSize StickerPackView::sizeForItem(UICollectionView& list, const UICollectionViewFlowLayout&, IndexPath) {
    const double side = std::floor((list.bounds().width() - 32) / 3);
    return {side, side};
}

void StickerPackView::didSelectItem(UICollectionView&, IndexPath path) {
    selectedSticker = as<StickerModel>(searchedItems()[std::size_t(path.item)]);
    if (stickerChanged) stickerChanged(selectedSticker->id == empty ? nullptr : selectedSticker);
}
