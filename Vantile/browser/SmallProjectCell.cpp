#include "Vantile/browser/SmallProjectCell.h"

#include "PellamComponents/CircularProgressView.h"
#include "Vantile/browser/ProjectThumbnails.h"
#include "Vantile/catalogue/model/FavoritesManager.h"
#include "Vantile/catalogue/model/ItemModel.h"
#include "Vantile/catalogue/model/fetchItem.h"
#include "Vantile/store/Project.h"
#include "Vantile/store/ProjectManager.h"
#include "platform/foundation/DateTexts.h"
#include "platform/foundation/Timer.h"
#include "platform/graphics/UIImage.h"
#include "platform/layers/CAGradientLayer.h"
#include "platform/ui/UIActivityIndicatorView.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UIFeedbackGenerator.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UILabel.h"

#include <numeric>

namespace {

constexpr double cornerRadius = 16, scrimHeight = 84, scrimStrength = 0.72;
constexpr double textMargin = 10, dateHeight = 12, titleHeight = 17;
constexpr double signMargin = 8, signSize = 20, signGap = 4;
constexpr double ringSize = 44, cloudSize = 28;
constexpr double secondsBetweenChecks = 1;
constexpr int mostPagesWithSign = 50;

Ref<UIImageView> sign(const char* symbol = nullptr) {
    const auto view = make<UIImageView>(symbol ? UIImage::system(symbol) : nullptr);
    view->setContentMode(UIViewContentMode::scaleAspectFit);
    view->setTintColor(UIColor::white());
    // On pictures of any colour.
    view->layer()->setShadowOpacity(0.6);
    view->layer()->setShadowRadius(1);
    view->layer()->setShadowOffset({0, 1});
    return view;
}

Ref<UILabel> line(double size, UIFont::Weight weight) {
    const auto label = make<UILabel>();
    label->setFont(UIFont::system(size, weight));
    label->setTextColor(UIColor::white());
    return label;
}

Ref<UIView> darkness() {
    const auto gradient = make<CAGradientLayer>();
    gradient->setColors({UIColor::gray(0, 0), UIColor::gray(0, scrimStrength)});
    gradient->setStartPoint({0.5, 0});
    gradient->setEndPoint({0.5, 1});
    const auto view = make<UIView>(CGRect(), gradient);
    view->setUserInteractionEnabled(false);
    return view;
}

} // namespace

SmallProjectCell::SmallProjectCell()
    : picture(make<UIImageView>())
    , scrim(darkness())
    , titleLabel(line(13, UIFont::Weight::semibold))
    , dateLabel(line(10, UIFont::Weight::medium))
    , pagesBadge(sign())
    , filmSign(sign("video"))
    , selectionMark(sign())
    , cloud(sign("cloud.download"))
    , favoriteButton(make<UIButton>())
    , downloadButton(make<UIButton>())
    , downloadProgress(make<CircularProgressView>(CGRect(0, 0, ringSize, ringSize)))
    , spinner(make<UIActivityIndicatorView>()) {
    const auto& content = contentView();
    content->setClipsToBounds(true);
    content->layer()->setCornerRadius(cornerRadius);
    content->layer()->setBorderWidth(0.5);
    content->layer()->setBorderColor(UIColor::gray(1, 0.12));
    content->setBackgroundColor(UIColor::named("fontBackground"));
    picture->setContentMode(UIViewContentMode::scaleAspectFill);
    dateLabel->setTextColor(UIColor::gray(1, 0.8));
    downloadProgress->setProgressLineColor(UIColor::white());
    downloadProgress->setProgressLineWidth(4);
    downloadProgress->setUserInteractionEnabled(false);
    for (const Ref<UIView>& part :
         std::vector<Ref<UIView>>{picture, scrim, titleLabel, dateLabel, pagesBadge, filmSign, favoriteButton,
                                  selectionMark, downloadButton, downloadProgress, cloud, spinner})
        content->addSubview(part);
    favoriteButton->setAccessibilityLabel("heart");
    favoriteButton->addTarget(this, &SmallProjectCell::toggleFavorite, UIControlEvents::touchUpInside);
    favoriteButton->layer()->setShadowOpacity(0.6);
    favoriteButton->layer()->setShadowRadius(1);
    favoriteButton->layer()->setShadowOffset({0, 1});
    downloadButton->setAccessibilityLabel("cloud.download");
    downloadButton->addTarget(this, &SmallProjectCell::download, UIControlEvents::touchUpInside);
    updateSelection();
}

SmallProjectCell::~SmallProjectCell() {
    if (timer) timer->invalidate();
}

void SmallProjectCell::show(const Ref<Project>& next, const ProjectOutline& nextOutline) {
    project = next;
    outline = nextOutline;
    showPicture();
    dateLabel->setText(dateText(project->createdDate, "dd MMM, y").toUpper());
    const int pages = std::min(outline.pageCount, mostPagesWithSign);
    pagesBadge->setImage(
        UIImage::system(QString::number(pages) + ".square", {.weight = UIImageSymbolWeight::semibold}));
    checkDownloadStatus();

    subscriptions.clear();
    subscriptions.add(project->name.sink(
        weakly(this, [](SmallProjectCell& self, const QString& name) { self.titleLabel->setText(name); })));
    subscriptions.add(project->isFavorite.sink(weakly(this, [](SmallProjectCell& self, bool isFavorite) {
        self.favoriteButton->setImage(UIImage::named(isFavorite ? "favoriteItemIcon" : "not_favoriteItemIcon"));
    })));
}

void SmallProjectCell::showPicture() {
    picture->setImage(nullptr);
    loadProjectThumbnail(project, weakly(this, [id = project->id](SmallProjectCell& self, const Ref<UIImage>& image) {
                             // Meanwhile the cell may serve another project.
                             if (self.project && self.project->id == id) self.picture->setImage(image);
                         }));
}

void SmallProjectCell::prepareForReuse() {
    if (timer) std::exchange(timer, nullptr)->invalidate();
    setOpening(false);
    subscriptions.clear();
    project = nullptr;
    isIncomplete = wasTried = false;
    picture->setImage(nullptr);
    updateSelection();
}

// Downloads

void SmallProjectCell::checkDownloadStatus() {
    const auto missing = project->missingItems();
    // Without all items it may have had no picture.
    if (std::exchange(isIncomplete, !missing.empty()) && !isIncomplete) showPicture();
    if (isIncomplete && !timer) {
        timer = make<Timer>(secondsBetweenChecks, Timer::repeating,
                            weakly(this, [](SmallProjectCell& self) { self.checkDownloadStatus(); }));
    } else if (!isIncomplete && timer) {
        std::exchange(timer, nullptr)->invalidate();
    }
    const bool isLoading = std::ranges::any_of(missing, [](const auto& item) { return item->isDownloading; });
    isStuck = isIncomplete && wasTried && !isLoading;
    if (isLoading) {
        const double sum = std::accumulate(missing.begin(), missing.end(), 0.0, [](double all, const auto& item) {
            return all + item->currentDownloadingProgress;
        });
        downloadProgress->setProgress(sum / double(missing.size()) / 100);
    }
    downloadProgress->setHidden(!isLoading);
    cloud->setHidden(!isIncomplete || isLoading);
    updateSigns();
    updateSelection();
}

void SmallProjectCell::download() {
    wasTried = true;
    std::ranges::for_each(project->missingItems(), fetchItem);
    checkDownloadStatus();
}

void SmallProjectCell::toggleFavorite() {
    UISelectionFeedbackGenerator().selectionChanged();
    const bool isFavorite = !project->isFavorite;
    project->isFavorite = isFavorite;
    auto names = FavoritesManager::favoriteProjectNames();
    if (isFavorite) {
        names.push_back(project->id);
    } else if (const auto found = std::ranges::find(names, project->id); found != names.end()) {
        names.erase(found);
    }
    FavoritesManager::setFavoriteProjectNames(names);
}

// Looks

void SmallProjectCell::setRoomForName(double height) {
    if (height == std::exchange(roomForName, height)) return;
    const Ref<UIView> holder = height > 0 ? Ref<UIView>(this) : contentView();
    scrim->setHidden(height > 0);
    for (const Ref<UILabel>& label : {titleLabel, dateLabel})
        holder->insertSubviewAbove(label, height > 0 ? *contentView() : *scrim);
    setNeedsLayout();
}

void SmallProjectCell::setSelectable(bool next) {
    isSelectable = next;
    updateSigns();
    updateSelection();
}

void SmallProjectCell::setOpening(bool isOpening) {
    isOpening ? spinner->startAnimating() : spinner->stopAnimating();
    picture->setAlpha(isOpening ? 0.55 : 1);
}

void SmallProjectCell::setSelected(bool isSelected) {
    UICollectionViewCell::setSelected(isSelected);
    updateSelection();
}

void SmallProjectCell::updateSigns() {
    const bool isPlain = !project || isSelectable || project->id == ProjectManager::tempProjectID;
    pagesBadge->setHidden(isPlain || outline.pageCount < 2);
    filmSign->setHidden(isPlain || !outline.showsFilm);
    favoriteButton->setHidden(isPlain || isIncomplete);
    downloadButton->setHidden(!isIncomplete || isSelectable);
    setNeedsLayout();
}

void SmallProjectCell::updateSelection() {
    const bool isChosen = isSelected() && isSelectable;
    picture->setAlpha(isSelectable && !isChosen ? 0.5 : isIncomplete ? 0.55 : 1);
    selectionMark->setHidden(!isSelectable);
    selectionMark->setImage(UIImage::system(isChosen ? "circlebadge.fill" : "circlebadge"));
    selectionMark->setTintColor(isChosen ? UIColor::named("systemYellow") : UIColor::white());
}

void SmallProjectCell::layoutSubviews() {
    UICollectionViewCell::layoutSubviews();
    contentView()->setFrame({0, 0, bounds().width(), bounds().height() - roomForName});
    const CGRect room = contentView()->bounds();
    picture->setFrame(room);
    scrim->setFrame({0, room.height() - scrimHeight, room.width(), scrimHeight});
    const double dateTop = roomForName > 0 ? bounds().height() - dateHeight : room.height() - textMargin - dateHeight;
    const double left = roomForName > 0 ? 2 : textMargin, width = room.width() - 2 * left;
    dateLabel->setFrame({left, dateTop, width, dateHeight});
    titleLabel->setFrame({left, dateTop - titleHeight, width, titleHeight});

    const CGRect corner(room.width() - signMargin - signSize, signMargin, signSize, signSize);
    // A story in one row with a panorama is so narrow that only the heart has room.
    const auto place = [&](UIView& sign, double x) {
        sign.setFrame({x, signMargin, signSize, signSize});
        sign.setAlpha(x + signSize <= corner.minX() ? 1 : 0);
    };
    place(*pagesBadge, signMargin);
    place(*filmSign, pagesBadge->isHidden() ? signMargin : signMargin + signSize + signGap);
    favoriteButton->setFrame(corner);
    selectionMark->setFrame(corner);

    // At first a tap anywhere on the picture.
    const CGRect middle(room.midX() - ringSize / 2, room.midY() - ringSize / 2, ringSize, ringSize);
    downloadButton->setFrame(isStuck ? middle : room);
    downloadProgress->setCenter({room.midX(), room.midY()});
    spinner->setBounds({{}, spinner->intrinsicContentSize()});
    spinner->setCenter({room.midX(), room.midY()});
    cloud->setFrame({room.midX() - cloudSize / 2, room.midY() - cloudSize / 2, cloudSize, cloudSize});
}
