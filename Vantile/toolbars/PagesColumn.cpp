#include "Vantile/toolbars/PagesColumn.h"

#include "Vantile/document/EditorModel.h"
#include "Vantile/rendering/GestureStates.h"
#include "Vantile/toolbars/PageThumbView.h"
#include "platform/ui/KeyboardFocus.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UIContextMenuInteraction.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UIPanGestureRecognizer.h"
#include "platform/ui/UITouch.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr double pageWidth = 58, lowest = 33, highest = 120, around = 6, top = 10, addSize = 32;
const QString cellName = u"page"_s;

class PageCell final : public UICollectionViewCell {
public:
    PageCell() {
        constexpr double radius = 16;
        layer()->setBorderColor(UIColor::white());
        layer()->setCornerRadius(radius);
    }

    void show(const Ref<EditorModel>& page, int number) {
        if (thumb) thumb->removeFromSuperview();
        thumb = make<PageThumbView>(page);
        thumb->setUserInteractionEnabled(false);
        thumb->setNumber(number);
        setAccessibilityLabel(QString::number(number));
        contentView()->addSubview(thumb);
        setNeedsLayout();
    }

    void setSelected(bool isSelected) override {
        UICollectionViewCell::setSelected(isSelected);
        layer()->setBorderWidth(isSelected ? 3 : 0);
    }

    void layoutSubviews() override {
        UICollectionViewCell::layoutSubviews();
        if (thumb) thumb->setFrame(contentView()->bounds().insetBy(around, around));
    }

private:
    Ref<PageThumbView> thumb;
};

} // namespace

PagesColumn::PagesColumn(const Ref<UIButton>& addButton)
    : list(make<UICollectionView>(CGRect(), make<UICollectionViewFlowLayout>()))
    , foot(make<UIView>())
    , addButton(addButton) {
    const auto layout = as<UICollectionViewFlowLayout>(list->collectionViewLayout());
    layout->setMinimumLineSpacing(2);
    list->setBackgroundColor(UIColor::clear());
    list->setContentInset({top, 0, top, 0});
    list->showsVerticalScrollIndicator = false;
    // Other keys turn the pages, too.
    list->remembersLastFocusedIndexPath = false;
    list->registerCell<PageCell>(cellName);
    list->dataSource = this;
    list->delegate = this;
    const auto mouseDrag = make<UIPanGestureRecognizer>(this, &PagesColumn::dragged);
    mouseDrag->mouseThreshold = 8;
    mouseDrag->delegate = this;
    list->addGestureRecognizer(mouseDrag);
    list->panGestureRecognizer()->requireToFail(mouseDrag);
    foot->addSubview(addButton);
    addSubview(list);
}

void PagesColumn::setPages(std::vector<Ref<EditorModel>> next) {
    pages = std::move(next);
    // The button at the foot may have been what was pressed.
    const auto returnKeys = keptPlaceOfKeys(*foot);
    list->reloadData();
    list->layoutIfNeeded();
    returnKeys();
}

void PagesColumn::select(int page) {
    if (page < 0 || page >= int(pages.size())) return;
    list->layoutIfNeeded();
    const auto seen = list->indexPathsForVisibleItems();
    const bool isSeen = std::ranges::count(seen, IndexPath(page)) > 0;
    list->selectItem(IndexPath(page), !isSeen,
                     isSeen ? ListView::ScrollPosition::none : ListView::ScrollPosition::centered);
    // Else the Delete key would take another page than the one that has just come.
    if (list->itemOfKeys()) list->focus(IndexPath(page));
}

void PagesColumn::layoutSubviews() {
    UIView::layoutSubviews();
    list->setFrame(bounds());
    addButton->setFrame({(bounds().width() - addSize) / 2, top, addSize, addSize});
}

Ref<UICollectionViewCell> PagesColumn::cellForItem(UICollectionView&, IndexPath item) {
    const auto cell = list->dequeueReusableCell<PageCell>(cellName);
    cell->show(pages[std::size_t(item.item)], item.item + 1);
    return cell;
}

CGSize PagesColumn::sizeForItem(UICollectionView&, const UICollectionViewFlowLayout&, IndexPath item) {
    const double height = std::clamp(pageWidth / pages[std::size_t(item.item)]->aspectRatio(), lowest, highest);
    return {pageWidth + 2 * around, height + 2 * around};
}

CGSize PagesColumn::sizeForFooter(UICollectionView&, const UICollectionViewFlowLayout&, int) {
    return {bounds().width(), addSize + 2 * top};
}

void PagesColumn::didSelectItem(UICollectionView&, IndexPath item) {
    if (chosen) chosen(item.item);
}

void PagesColumn::moveItem(UICollectionView&, IndexPath from, IndexPath to) {
    const auto first = pages.begin();
    if (from.item < to.item) {
        std::rotate(first + from.item, first + from.item + 1, first + to.item + 1);
    } else {
        std::rotate(first + to.item, first + from.item, first + from.item + 1);
    }
    if (moved) moved(from.item, to.item);
}

bool PagesColumn::shouldReceiveTouch(const UIGestureRecognizer&, const UITouch& touch) {
    return touch.isMouse();
}

void PagesColumn::dragged(UIPanGestureRecognizer& pan) {
    if (hasBegun(pan)) {
        const auto page = list->indexPathForItemAt(pan.locationIn(list.get()) - pan.translationIn(list.get()));
        if (!page || !list->beginInteractiveMovementForItem(*page)) return;
        const auto cell = list->cellForItem(*page);
        place = list->convertTo(nullptr, cell->center());
    }
    if (isOver(pan)) return isCancelled(pan) ? list->cancelInteractiveMovement() : list->endInteractiveMovement();
    list->updateInteractiveMovementTargetPosition(list->convertFrom(nullptr, place + pan.translationIn(nullptr)));
}

bool PagesColumn::keyPressed(const UIKey& key) {
    using enum UIKey::Code;
    const auto page = list->itemOfKeys();
    if (!page || key.control) return UIView::keyPressed(key);
    if (key.code == backspace || key.code == deleteForward) {
        if (deleted) deleted(page->item);
        return true;
    }
    if (!key.alt || (key.code != up && key.code != down)) return UIView::keyPressed(key);
    const IndexPath to(page->item + (key.code == up ? -1 : 1));
    if (to.item < 0 || to.item >= int(pages.size())) return true;
    list->performBatchUpdates([&] {
        moveItem(*list, *page, to);
        list->moveItem(*page, to);
    });
    list->focus(to);
    return true;
}

Ref<UIContextMenuConfiguration> PagesColumn::contextMenuForItem(UICollectionView&, IndexPath item, CGPoint) {
    if (!menu) return nullptr;
    if (chosen) chosen(item.item);
    return make<UIContextMenuConfiguration>([menu = menu, page = item.item] { return menu(page); });
}
