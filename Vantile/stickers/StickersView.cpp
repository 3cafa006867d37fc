#include "Vantile/stickers/StickersView.h"

#include "OrvaneKit/Controllers.h"
#include "Vantile/catalogue/PhotoStickerCell.h"
#include "Vantile/catalogue/model/ItemType.h"
#include "Vantile/catalogue/model/StickerModel.h"
#include "Vantile/catalogue/model/StickerPackModel.h"
#include "Vantile/imports/PhotoPicker.h"
#include "Vantile/imports/temporaryPicture.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/stickers/StickerPackView.h"
#include "Vantile/stickers/SymbolPickerView.h"
#include "Vantile/stickers/SymbolStickerView.h"
#include "Vantile/toolbars/base/ToolbarHeaderView.h"
#include "platform/declarative/UIHostingController.h"
#include "platform/foundation/Analytics.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"
#include "platform/graphics/symbolBox.h"
#include "platform/ui/KeyboardFocus.h"
#include "platform/ui/UISearchBar.h"
#include "platform/ui/UISegmentedControl.h"
#include "platform/ui/UIWindow.h"

using namespace Qt::StringLiterals;

namespace {

const QString specialCell = u"PhotoStickerCell"_s;
constexpr double slideSeconds = 0.25;
constexpr CGSize segments{270, 32};

} // namespace

StickersView::StickersView(bool includesAnimatedPacks, const Ref<UIImage>& copiedImage)
    : ToolbarView(CGRect(0, 0, 100, 100))
    , itemsView(make<ItemsView>())
    , copiedImage(copiedImage)
    , maskInvertControl(make<UISegmentedControl>()) {
    if (copiedImage) specialCells.push_back(SpecialCell::image);
    specialCells.push_back(SpecialCell::photo);
    specialCells.push_back(SpecialCell::symbol);
    setClipsToBounds(true);

    itemsView->delegate = this;
    itemsView->numberOfCustomItems = int(specialCells.size());
    itemsView->collectionView->registerCell<PhotoStickerCell>(specialCell);
    itemsView->loadItems(ItemType::sticker, includesAnimatedPacks);
    itemsView->itemChanged =
        weakly(this, [](StickersView& self, const Ref<ItemModel>& item) { self.itemChosen(item); });
    itemsView->additionalCellPressed = weakly(
        this, [](StickersView& self, int item) { self.specialCellPressed(self.specialCells[std::size_t(item)]); });
    addSubview(itemsView);

    maskInvertControl->insertSegment(localized("viewer.mask_standart"), 0);
    maskInvertControl->insertSegment(localized("viewer.mask_inverted"), 1);
    maskInvertControl->setSelectedSegmentIndex(0);
    maskInvertControl->setFrame({0, 0, segments.width, segments.height});
    maskInvertControl->on(UIControlEvents::valueChanged, weakly(this, [](StickersView& self) {
                              self.chooseInverted(self.maskInvertControl->selectedSegmentIndex() == 1);
                          }));
}

StickersView::~StickersView() = default;

void StickersView::layoutSubviews() {
    const CGSize size = bounds().size;
    itemsView->setFrame({opened ? -size.width : 0, 0, size.width, size.height});
    if (opened) opened->setFrame(bounds());
}

void StickersView::setHeaderView(const Ref<ToolbarHeaderView>& header) {
    ToolbarView::setHeaderView(header);
    itemsView->setHeaderView(header);
}

void StickersView::updateHeader() {
    const Ref<ToolbarHeaderView>& header = headerView();
    if (!header || !superview()) return;
    header->resetHeader();
    if (opened) {
        header->setCustomView(maskInvertControl);
        maskInvertControl->setHidden(!showEmptySticker);
        if (const auto symbol = as<SymbolStickerView>(opened)) {
            header->filterButton->setHidden(false);
            symbol->setWeightButton(header->filterButton);
        }
    } else {
        itemsView->configureHeader();
        header->searchBar->setPlaceholder(localized("Search stickers"));
        itemsView->updateFilterMenu();
        header->filterButton->setImage(UIImage::system(u"line.3.horizontal.decrease"_s, symbolBox(20)));
    }
    updateHeaderAction();
    header->setNeedsLayout();
}

void StickersView::updateHeaderAction() {
    const Ref<ToolbarHeaderView>& header = headerView();
    if (!header) return;
    if (opened) {
        header->setAction({}, UIImage::system(u"arrow.backward"_s, symbolBox(20)), localized("editor.back"),
                          weakly(this, [](StickersView& self) { self.leave(); }));
    } else if (showEmptySticker) {
        const bool isInverted = maskInvertControl->selectedSegmentIndex() == 1;
        header->setAction({},
                          UIImage::system(isInverted ? u"circle.filled.pattern.diagonalline.rectangle"_s
                                                     : u"circle.rectangle.filled.pattern.diagonalline"_s,
                                          symbolBox(20)),
                          localized("viewer.mask_inverted"), weakly(this, [isInverted](StickersView& self) {
                              self.setMaskIsInverted(!isInverted);
                              self.chooseInverted(!isInverted);
                          }));
    }
}

void StickersView::setMaskIsInverted(bool isInverted) {
    maskInvertControl->setSelectedSegmentIndex(isInverted ? 1 : 0);
    updateHeaderAction();
}

void StickersView::chooseInverted(bool isInverted) {
    if (maskStatusChanged) maskStatusChanged(isInverted);
}

void StickersView::setSticker(const Ref<Sticker>& sticker) {
    selectedSticker = sticker ? sticker->sticker.get() : nullptr;
    const Ref<StickerPackModel> pack = selectedSticker ? selectedSticker->pack.lock() : nullptr;
    if (pack) {
        showPack(pack, window() != nullptr);
    } else if (sticker && sticker->symbolID) {
        showSymbol(*sticker->symbolID, window() != nullptr);
    } else {
        close();
    }
}

void StickersView::markSticker(const Ref<Sticker>& sticker) {
    const Ref<StickerModel> next = sticker->sticker;
    const bool isMarked = next && selectedSticker && next->stickerId == selectedSticker->stickerId;
    // A symbol that was chosen here may have been taken back.
    if (isMarked && !as<SymbolStickerView>(opened)) return;
    const auto shown = as<StickerPackView>(opened);
    if (!shown || !next || shown->stickerPack != next->pack.lock()) return setSticker(sticker);
    selectedSticker = shown->selectedSticker = next;
    shown->markCurrentItem();
}

void StickersView::showPack(const Ref<StickerPackModel>& pack, bool animated) {
    const auto view = make<StickerPackView>(pack, showEmptySticker);
    view->selectedSticker = selectedSticker;
    view->peelDelegate = peelDelegate;
    view->stickerChanged = weakly(this, [](StickersView& self, const Ref<StickerModel>& sticker) {
        self.selectedSticker = sticker;
        if (self.stickerChanged) self.stickerChanged(sticker);
    });
    view->selectCurrentItem();
    open(view, animated);
}

void StickersView::showSymbol(const SymbolStickerID& symbol, bool animated) {
    const auto view = make<SymbolStickerView>();
    view->setSymbol(symbol.id, symbol.weight);
    view->symbolChanged = weakly(this, [](StickersView& self, const StickerURL& sticker) {
        if (self.symbolChanged) self.symbolChanged(sticker);
    });
    open(view, animated);
}

void StickersView::open(const Ref<ToolbarView>& view, bool animated) {
    if (headerView()) headerView()->searchBar->resignFirstResponder();
    if (opened) std::exchange(opened, nullptr)->removeFromSuperview();
    isOpenedByHand = false;
    const CGRect room = bounds();
    view->setFrame(room.offsetBy(room.width(), 0));
    addSubview(view);
    const auto slide = [self = Ref(this), view, room] {
        self->itemsView->setFrame(room.offsetBy(-room.width(), 0));
        self->itemsView->setAlpha(0);
        view->setFrame(room);
    };
    opened = view;
    updateHeader();
    if (animated) {
        UIView::animate(slideSeconds, slide);
    } else {
        slide();
    }
}

bool StickersView::goBack() {
    if (!opened || !isOpenedByHand) return false;
    leave();
    return true;
}

void StickersView::leave() {
    window()->endEditing(*opened);
    if (headerView()) window()->endEditing(*headerView());
    close();
    returnKeysTo(Weak<UIView>(itemsView->collectionView));
}

void StickersView::close() {
    if (!opened) return;
    const Ref<ToolbarView> view = std::exchange(opened, nullptr);
    updateHeader();
    UIView::animate(
        slideSeconds,
        [self = Ref(this), view] {
            const CGRect room = self->bounds();
            self->itemsView->setFrame(room);
            self->itemsView->setAlpha(1);
            view->setFrame(room.offsetBy(room.width(), 0));
        },
        [view](bool) { view->removeFromSuperview(); });
}

Ref<UICollectionViewCell> StickersView::customItemCell(UICollectionView& list, IndexPath path) {
    const auto cell = list.dequeueReusableCell<PhotoStickerCell>(specialCell);
    switch (specialCells[std::size_t(path.item)]) {
    case SpecialCell::image:
        cell->show(copiedImage, localized("viewer.imageMask"), nullptr, UIColor::white());
        break;
    case SpecialCell::photo:
        cell->show(UIImage::named(u"photoMask"_s), localized("viewer.photoMask"),
                   UIImage::system(u"photo.badge.plus"_s), UIColor::black());
        break;
    case SpecialCell::symbol:
        cell->show(
            UIImage::named(u"pickerSymbol"_s), localized("viewer.symbolMask"),
            UIImage::named(u"smallToolbarSymbolStickers"_s)->withRenderingMode(UIImageRenderingMode::alwaysTemplate),
            UIColor::white());
        break;
    }
    return cell;
}

void StickersView::itemChosen(const Ref<ItemModel>& item) {
    reportEvent(u"List Item Pressed"_s, {{item->versionDescription(), item->id}});
    const auto pack = as<StickerPackModel>(item);
    if (!pack || !item->isDownloaded) return;
    showPack(pack, true);
    isOpenedByHand = true;
    window()->endEditing(*itemsView);
    expectEntry(*opened);
}

void StickersView::specialCellPressed(SpecialCell cell) {
    switch (cell) {
    case SpecialCell::image:
        if (const auto file = temporaryPicture(copiedImage); file && imageChanged) imageChanged({.url = *file});
        break;
    case SpecialCell::photo:
        pickPhoto();
        break;
    case SpecialCell::symbol:
        pickSymbol();
        break;
    }
}

void StickersView::pickPhoto() {
    const Ref<UIViewController> top = topController();
    if (!top) return;
    const auto picked = weakly(this, [](StickersView& self, const std::vector<PickedAsset>& assets) {
        if (assets.empty() || assets.front().isVideo || !self.imageChanged) return;
        self.imageChanged(StickerURL::of(assets.front()));
    });
    top->present(
        make<UIHostingController>(PhotoPicker{.maxCount = 1, .filter = PHPickerFilter::images, .assetsPicked = picked}),
        true);
}

void StickersView::pickSymbol() {
    const Ref<UIViewController> top = topController();
    if (!top) return;
    const auto picked = weakly(this, [](StickersView& self, const QString& name) {
        const SymbolStickerID symbol{name, UIImageSymbolWeight::regular};
        const auto sticker = makeSymbolSticker(symbol);
        if (sticker && self.symbolChanged) self.symbolChanged(*sticker);
        self.showSymbol(symbol, true);
    });
    top->present(makeSymbolPicker({{}, picked, showEmptySticker, peelDelegate}), true);
}
