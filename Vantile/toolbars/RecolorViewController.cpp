#include "Vantile/toolbars/RecolorViewController.h"

#include "Vantile/catalogue/StickerCell.h"
#include "Vantile/catalogue/model/ItemModel.h"
#include "Vantile/catalogue/model/PackModel.h"
#include "Vantile/toolbars/ColorPickerView.h"
#include "Vantile/toolbars/base/ToolbarHeaderView.h"
#include "animated-image/ZqImage.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UISheetPresentationController.h"

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

namespace {

constexpr double closeSide = 44, side = 128, stripTop = 64, headerHeight = 68;
const QString cellName = u"StickerCell"_s;

Ref<UICollectionViewFlowLayout> row() {
    const auto layout = make<UICollectionViewFlowLayout>();
    layout->setScrollDirection(UICollectionViewFlowLayout::ScrollDirection::horizontal);
    layout->setItemSize({side, side});
    layout->setMinimumLineSpacing(8);
    return layout;
}

} // namespace

RecolorViewController::RecolorViewController(const Ref<ItemModel>& modelPack)
    : modelPack(modelPack)
    , stickers(dynamic_cast<const PackModel&>(*modelPack).members())
    , stickersCollectionView(make<UICollectionView>(CGRect(0, 0, 390, side), row()))
    , headerView(make<ToolbarHeaderView>())
    , colorPicker(make<ColorPickerView>())
    , closeButton(make<UIButton>(UIButtonConfiguration::barIcon())) {
    const auto sheet = sheetPresentationController();
    sheet->setDetents({UISheetPresentationController::Detent::large()});
    sheet->setPrefersGrabberVisible(true);
}

RecolorViewController::~RecolorViewController() = default;

void RecolorViewController::viewDidLoad() {
    view()->setBackgroundColor(UIColor::named(u"toolbarBackgroundColor"_s));
    stickersCollectionView->registerCell<StickerCell>(cellName);
    stickersCollectionView->dataSource = this;
    stickersCollectionView->delegate = this;
    stickersCollectionView->allowsSelection = false;
    stickersCollectionView->setBackgroundColor(UIColor::clear());
    stickersCollectionView->showsHorizontalScrollIndicator = false;
    stickersCollectionView->setContentInset({0, 16, 0, 16});

    closeButton->setImage(UIImage::system(u"xmark"_s));
    closeButton->setAccessibilityLabel(u"xmark"_s);
    closeButton->on(UIControlEvents::touchUpInside,
                    weakly(this, [](RecolorViewController& self) { self.dismiss(true); }));

    colorPicker->fontSupportsBlendmode = modelPack->blendmodeAvailable;
    colorPicker->setCurrentColor(modelPack->tintColor());
    colorPicker->chosen = weakly(this, [](RecolorViewController& self, const std::optional<Gradient>& color) {
        self.modelPack->saveTintColor(color);
        self.stickersCollectionView->reloadData();
        if (self.colorChanged) self.colorChanged();
    });
    select(stickers.empty() ? nullptr : stickers.front());
    for (const Ref<UIView>& part :
         std::vector<Ref<UIView>>{colorPicker, headerView, stickersCollectionView, closeButton})
        view()->addSubview(part);
    colorPicker->setHeaderView(headerView);
}

void RecolorViewController::viewDidLayoutSubviews() {
    const CGSize all = view()->bounds().size;
    const double headerTop = stripTop + side, colorsTop = headerTop + headerHeight;
    closeButton->setFrame({all.width - 4 - closeSide, 12, closeSide, closeSide});
    stickersCollectionView->setFrame({0, stripTop, all.width, side});
    headerView->setFrame({0, headerTop, all.width, headerHeight});
    colorPicker->setFrame({0, colorsTop, all.width, all.height - colorsTop});
    colorPicker->configureHeader();
}

bool RecolorViewController::keyPressed(const UIKey& key) {
    if (key.code != UIKey::Code::escape) return UIViewController::keyPressed(key);
    dismiss(true);
    return true;
}

Ref<UICollectionViewCell> RecolorViewController::cellForItem(UICollectionView& list, IndexPath path) {
    const auto cell = list.dequeueReusableCell<StickerCell>(cellName);
    cell->show(stickers[std::size_t(path.item)]);
    return cell;
}

void RecolorViewController::scrollViewDidEndDragging(UIScrollView&, bool willDecelerate) {
    if (!willDecelerate) selectCenteredSticker();
}

void RecolorViewController::selectCenteredSticker() {
    const double middle = stickersCollectionView->bounds().midX();
    const auto distance = [&](IndexPath item) {
        return std::abs(stickersCollectionView->cellForItem(item)->frame().midX() - middle);
    };
    const auto visible = stickersCollectionView->indexPathsForVisibleItems();
    const auto nearest = std::ranges::min_element(visible, {}, distance);
    if (nearest != visible.end()) select(stickers[std::size_t(nearest->item)]);
}

void RecolorViewController::select(const Ref<ItemModel>& sticker) {
    if (!sticker || selectedSticker == sticker) return;
    selectedSticker = sticker;
    colorPicker->preview = [sticker](const Gradient& color) -> Ref<UIImage> { return sticker->thumbnail(color); };
    // Its samples show the sticker.
    colorPicker->setCurrentColor(modelPack->tintColor());
}
