#include "Vantile/catalogue/ItemCell.h"

#include "Vantile/catalogue/DownloadSigns.h"
#include "Vantile/catalogue/ImageItemView.h"
#include "Vantile/catalogue/model/ItemReports.h"
#include "Vantile/catalogue/model/ItemsManager.h"
#include "Vantile/catalogue/model/TextFontModel.h"
#include "platform/foundation/OpenURL.h"
#include "platform/foundation/UserDefaults.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UIFeedbackGenerator.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UILabel.h"

#include <QUrl>

using namespace Qt::StringLiterals;

namespace {

constexpr double authorLine = 24, badgeSize = 20;

// What a person wants to open as soon as it has arrived: the last item whose download they started.
struct PendingOpening {
    QString id;
    std::function<void()> open;
};

std::optional<PendingOpening>& pendingOpenAfterDownload() {
    static auto& pending = *new std::optional<PendingOpening>;
    return pending;
}

void openIfWaitedFor(const ItemModel& item) {
    auto& pending = pendingOpenAfterDownload();
    if (!item.isDownloaded || !pending || pending->id != item.id) return;
    std::exchange(pending, std::nullopt)->open();
}

} // namespace

ItemCell::ItemCell()
    : titleLabel(make<UILabel>()) {
    titleLabel->setFont(UIFont::system(11, UIFont::Weight::medium));
    contentView()->addSubview(titleLabel);
}

ItemCell::~ItemCell() = default;

void ItemCell::setCellType(ItemCellType next) {
    type = next;
    if (type != ItemCellType::small) isSelectable = false;
    setNeedsLayout();
}

void ItemCell::setSelected(bool isSelected) {
    if (isSelected == this->isSelected()) return;
    UICollectionViewCell::setSelected(isSelected);
    updateSelectionAppearance();
}

void ItemCell::updateSelectionAppearance() {
    const bool isFramed = isSelected() && isSelectable;
    if (isFramed) {
        setClipsToBounds(true);
        layer()->setCornerRadius(12);
        layer()->setBorderColor(UIColor::white());
    }
    layer()->setBorderWidth(isFramed ? 2 : 0);
}

void ItemCell::prepareForReuse() {
    setSelected(false);
}

UIColor ItemCell::signColor() const {
    return showsItemBackgrounds() && currentItem ? UIColor::named(currentItem->abcColorText) : UIColor::white();
}

double ItemCell::authorHeight() const {
    return authorButton && !authorButton->isHidden() ? authorLine : 0;
}

void ItemCell::configureForCurrentItem() {
    if (!currentItem) return;
    bindDownloadState();
    showAuthor();
    showBadge();
    setNeedsLayout();
}

void ItemCell::showAuthor() {
    const bool hasRoom = type == ItemCellType::normal || type == ItemCellType::medium;
    const bool isShown = currentItem->authorName && hasRoom;
    if (isShown && !authorButton) {
        authorButton = make<UIButton>();
        authorButton->titleLabel()->setFont(UIFont::system(11, UIFont::Weight::medium));
        authorButton->setTitleColor(UIColor::named(u"secondaryLabel"_s));
        authorButton->on(UIControlEvents::touchUpInside, weakly(this, [](ItemCell& self) { self.openAuthorPage(); }));
        contentView()->addSubview(authorButton);
    }
    if (!authorButton) return;
    authorButton->setHidden(!isShown);
    authorButton->setTitle(currentItem->authorName.value_or(QString()));
}

void ItemCell::showBadge() {
    const auto font = as<TextFontModel>(currentItem);
    const bool isShown = font && font->isCustom && type != ItemCellType::small;
    if (isShown && !badgeImageView) {
        badgeImageView = make<UIImageView>(UIImage::named(u"mainCustomBadge"_s));
        contentView()->addSubview(badgeImageView);
    }
    if (badgeImageView) badgeImageView->setHidden(!isShown);
}

void ItemCell::bindDownloadState() {
    if (!currentItem) return;
    if (!currentItem->isDownloaded && !download) {
        download = make<DownloadSigns>(weakly(this, [](ItemCell& self) { self.startDownload(); }), isOneTarget());
        download->pinToEdges();
        contentView()->addSubview(download);
    }
    if (download) {
        download->setHidden(currentItem->isDownloaded);
        download->setColor(signColor());
        download->show(*currentItem);
    }
    // The item keeps these closures, so they must not keep it.
    const auto ifStillShown = [cell = Weak<ItemCell>(this), id = currentItem->id](auto&& action) {
        const auto self = cell.lock();
        if (self && self->currentItem && self->currentItem->id == id) action(*self);
    };
    if (currentItem->isDownloading || currentItem->isInitialDownloading) {
        currentItem->progressUpdateHandler = [ifStillShown] {
            ifStillShown([](ItemCell& self) {
                if (self.download) self.download->showProgress(*self.currentItem);
            });
        };
    }
    currentItem->downloadingStateUpdateHandler = [ifStillShown, item = Weak<ItemModel>(currentItem)] {
        ifStillShown([](ItemCell& self) { self.configureForCurrentItem(); });
        if (const auto changed = item.lock()) openIfWaitedFor(*changed);
    };
}

void ItemCell::startDownload(const Ref<ItemModel>& part) {
    if (!currentItem) return;
    if (itemPressed) {
        pendingOpenAfterDownload() =
            PendingOpening{currentItem->id, [open = itemPressed, item = part ? part : currentItem] { open(item); }};
    }
    ItemsManager::shared()->downloadItem(currentItem, false);
    bindDownloadState();
}

void ItemCell::openAuthorPage() {
    if (currentItem && currentItem->authorURL) openURL(QUrl(*currentItem->authorURL));
}

void ItemCell::setLikeStatus(int status) {
    UISelectionFeedbackGenerator().selectionChanged();
    if (!currentItem) return;
    UserDefaults::standard().set(status, currentItem->id + u"_likeStatus"_s);
    sendItemLikeStatus(currentItem->id, currentItem->likeStatus(), currentItem->itemType());
}

void ItemCell::layoutSubviews() {
    const CGSize size = bounds().size;
    const double shrinking = type == ItemCellType::medium ? 0.6 : 1;
    if (badgeImageView) {
        const double side = badgeSize * shrinking, margin = type == ItemCellType::medium ? 8 : 10;
        badgeImageView->setFrame({margin, margin, side, side});
    }
    if (authorHeight() > 0) {
        const double width = std::min(authorButton->intrinsicContentSize().width, size.width - 24);
        authorButton->setFrame({12, 4, width, authorLine});
    }
}
