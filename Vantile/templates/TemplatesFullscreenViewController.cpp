#include "Vantile/templates/TemplatesFullscreenViewController.h"

#include "PellamComponents/FadingView.h"
#include "PellamComponents/ToastView.h"
#include "Vantile/app/AnalyticsProvider.h"
#include "Vantile/app/AppSession.h"
#include "Vantile/app/SystemPresenters.h"
#include "Vantile/backend/DownloadManager.h"
#include "Vantile/store/Project.h"
#include "Vantile/templates/CatalogueParts.h"
#include "Vantile/templates/FullscreenTemplateCell.h"
#include "Vantile/templates/TemplatesNetwork.h"
#include "Vantile/templates/templateFileURL.h"
#include "Vantile/templates/templatesErrorMessage.h"
#include "gradients/GradientView.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/Logging.h"
#include "platform/foundation/PlainFileName.h"
#include "platform/foundation/URL.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/RemoteImageView.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UIFeedbackGenerator.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UIScreen.h"

using namespace Qt::StringLiterals;

namespace {

constexpr double barHeight = 60, useBarHeight = 128;
constexpr double pagerSpacing = 20, besidePage = 120;
constexpr double gridMargin = 16, gridSpacing = 10;
constexpr int columns = 3;
const QString templateCell = u"FullscreenTemplateCell"_s;

double screenWidth() {
    return UIScreen::main().bounds().width();
}
double pageWidth() {
    return screenWidth() - besidePage;
}
CGSize gridItemSize() {
    const double width = std::floor((screenWidth() - 2 * gridMargin - (columns - 1) * gridSpacing) / columns);
    return {width, width * 16 / 9};
}

void showError(const QString& reason) {
    showToast(localized("status.error"), reason);
}

} // namespace

TemplatesFullscreenViewController::TemplatesFullscreenViewController(const BaseModel& row, std::optional<int> selected,
                                                                     OpenTemplateProject openProject)
    : row(row)
    , selected(selected)
    , openProject(std::move(openProject))
    , layout(make<UICollectionViewFlowLayout>()) {}

TemplatesFullscreenViewController::~TemplatesFullscreenViewController() = default;

void TemplatesFullscreenViewController::viewDidLoad() {
    view()->setBackgroundColor(UIColor::black());
    const auto list = make<components::FadingCollectionView>(view()->bounds(), layout);
    list->setFadeTop(barHeight);
    list->setFadeBottom(0);
    collectionView = list;
    collectionView->setAutoresizingMask(UIViewAutoresizing::flexibleSize);
    collectionView->showsHorizontalScrollIndicator = false;
    collectionView->decelerationRate = UIScrollView::DecelerationRate::fast;
    collectionView->registerCell<FullscreenTemplateCell>(templateCell);
    collectionView->dataSource = this;
    collectionView->delegate = this;
    view()->addSubview(collectionView);
    addBars();

    const bool isEmpty = row.previewProjects().empty();
    if (isEmpty) loadMoreProjects();
    select(isEmpty ? std::nullopt : std::optional(selected.value_or(0)));
    updateFullscreenMode();
    if (selected) collectionView->scrollToItem(IndexPath(*selected), ListView::ScrollPosition::centered, false);
}

void TemplatesFullscreenViewController::addBars() {
    const auto titleLabel = make<UILabel>();
    titleLabel->setText(row.displayTitle());
    titleLabel->setFont(UIFont::system(17, UIFont::Weight::semibold));
    titleLabel->setTextColor(UIColor::white());
    titleLabel->pin(Anchor::centerX);
    titleLabel->pin(Anchor::top, 14);
    view()->addSubview(titleLabel);

    const auto closeButton = make<UIButton>(UIButtonConfiguration::barIcon());
    closeButton->setImage(UIImage::system("xmark"));
    closeButton->setAccessibilityLabel("xmark");
    closeButton->on(UIControlEvents::touchUpInside, [this] { dismiss(true); });
    closeButton->pin(Anchor::left, 4);
    closeButton->pin(Anchor::top, 3);
    view()->addSubview(closeButton);

    editProjectView = make<GradientView>();
    editProjectView->setLeftToRight(1);
    editProjectView->setLeftColor(UIColor::gray(0, 0));
    editProjectView->setRightColor(UIColor::black());
    editProjectView->pin(Anchor::left);
    editProjectView->pin(Anchor::right);
    editProjectView->pin(Anchor::bottom);
    editProjectView->pin(Anchor::height, useBarHeight);
    view()->addSubview(editProjectView);

    UIButtonConfiguration look = UIButtonConfiguration::quiet();
    look.foregroundColor = catalogueOrange();
    const auto editProjectButton = make<UIButton>(look, localized("button.useTemplate"));
    editProjectButton->on(UIControlEvents::touchUpInside, [this] { useSelectedTemplate(); });
    editProjectButton->pin(Anchor::centerX);
    editProjectButton->pin(Anchor::bottom, -40);
    editProjectView->addSubview(editProjectButton);
}

void TemplatesFullscreenViewController::viewDidLayoutSubviews() {
    if (isFullscreen) layout->setItemSize({pageWidth(), view()->bounds().height() - barHeight - useBarHeight});
}

bool TemplatesFullscreenViewController::keyPressed(const UIKey& key) {
    if (key.code != UIKey::Code::escape) return UIViewController::keyPressed(key);
    dismiss(true);
    return true;
}

void TemplatesFullscreenViewController::updateFullscreenMode() {
    collectionView->performBatchUpdates([this] {
        using Direction = UICollectionViewFlowLayout::ScrollDirection;
        const double beside = (view()->bounds().width() - pageWidth()) / 2;
        layout->setScrollDirection(isFullscreen ? Direction::horizontal : Direction::vertical);
        layout->setMinimumLineSpacing(isFullscreen ? pagerSpacing : gridSpacing);
        layout->setMinimumInteritemSpacing(isFullscreen ? pagerSpacing : gridSpacing);
        layout->setItemSize(isFullscreen ? CGSize{pageWidth(), view()->bounds().height() - barHeight - useBarHeight}
                                         : gridItemSize());
        collectionView->setContentInset(isFullscreen ? UIEdgeInsets{barHeight, beside, useBarHeight, beside}
                                                     : UIEdgeInsets{barHeight, gridMargin, gridMargin, gridMargin});
    });
    select(selected);
}

// The one in the middle is what the button below takes.
void TemplatesFullscreenViewController::select(std::optional<int> item) {
    selected = item;
    editProjectView->setHidden(!isFullscreen || !selected);
}

double TemplatesFullscreenViewController::offsetOf(int item) const {
    return (pageWidth() + pagerSpacing) * item - (screenWidth() - pageWidth()) / 2;
}

CGPoint TemplatesFullscreenViewController::targetContentOffset(UICollectionView& list, CGPoint proposed) {
    if (!selected) return proposed;
    if (isFullscreen) return {offsetOf(*selected), -barHeight};
    const double line = gridItemSize().height + gridSpacing;
    return list.withinContents({-gridMargin, line * (*selected / columns) - barHeight - line / 2});
}

// One swipe leads to the next one at most, and so does a notch of a wheel, which moves less than half of the way.
void TemplatesFullscreenViewController::scrollViewWillEndDragging(UIScrollView& list, CGPoint, CGPoint& target) {
    if (!isFullscreen) return;
    const double pitch = pageWidth() + pagerSpacing;
    const int last = int(row.previewProjects().size()) - 1;
    int next = std::clamp(int(std::round((target.x - offsetOf(0)) / pitch)), 0, std::max(last, 0));
    if (selected) {
        constexpr double notch = 50;
        const double moved = list.contentOffset().x - offsetOf(*selected);
        if (next == *selected && std::abs(moved) >= notch) next += moved > 0 ? 1 : -1;
        next = std::clamp(next, std::max(*selected - 1, 0), std::min(last, *selected + 1));
    }
    target.x = offsetOf(next);
    if (selected == next) return;
    UISelectionFeedbackGenerator().selectionChanged();
    select(next);
}

// The list

int TemplatesFullscreenViewController::numberOfItems(UICollectionView&, int) {
    return int(row.previewProjects().size());
}

Ref<UICollectionViewCell> TemplatesFullscreenViewController::cellForItem(UICollectionView& list, IndexPath item) {
    const auto cell = list.dequeueReusableCell<FullscreenTemplateCell>(templateCell);
    cell->configure(*row.previewProjects()[std::size_t(item.item)]);
    cell->imageView->layer()->setCornerRadius(14);
    return cell;
}

void TemplatesFullscreenViewController::didSelectItem(UICollectionView&, IndexPath item) {
    isFullscreen = !isFullscreen;
    selected = item.item;
    updateFullscreenMode();
}

void TemplatesFullscreenViewController::willDisplayCell(UICollectionView&, UICollectionViewCell&, IndexPath item) {
    if (item.item + 1 == int(row.previewProjects().size())) loadMoreProjects();
}

void TemplatesFullscreenViewController::loadMoreProjects() {
    const Ref<OldTemplatesSearchModel> search = row.makeSearchModel();
    if (isAllDataDisplayed || isUpdating || !search) return;
    isUpdating = true;
    search->offset = qint64(row.previewProjects().size());
    Task<>::start([self = Ref(this), search]() -> Task<> {
        try {
            self->add(co_await TemplatesNetwork::shared()->searchProjects(search));
        } catch (const Error& error) {
            self->isUpdating = false;
            print(u"Error fetching projects: "_s + error.localizedDescription());
            if (self->row.previewProjects().empty()) showError(templatesErrorMessage(error));
        }
    });
}

void TemplatesFullscreenViewController::add(const std::vector<Ref<ProjectModel>>& page) {
    isUpdating = false;
    isAllDataDisplayed = page.empty();
    collectionView->performBatchUpdates([&] {
        const auto before = row.previewProjects().size();
        row.appendPreviewProjects(page);
        std::vector<IndexPath> added;
        for (auto i = before; i < row.previewProjects().size(); ++i)
            added.emplace_back(int(i));
        if (!selected && !added.empty()) select(0);
        collectionView->insertItems(added);
    });
}

// The choice

void TemplatesFullscreenViewController::useSelectedTemplate() {
    if (!selected || isOpening) return;
    const ProjectModel& project = *row.previewProjects()[std::size_t(*selected)];
    AnalyticsProvider::reportEvent("Templates", "Export Project", project._id);
    TemplatesNetwork::shared()->updateRank(project);
    const auto address = templateFileURL(project, project.projectUrl);
    // Two projects may call their files alike.
    const auto name = address ? plainFileName(project._id + u'_' + lastPathComponent(*address)) : std::nullopt;
    if (!name) return showError(localized("template.error.invalidProjectURL"));
    isOpening = true;
    const QUrl file = appendingPathComponent(FileManager::temporaryDirectory(), *name);
    if (!FileManager::fileExists(file)) return download(*address, file);
    Task<>::start([self = Ref(this), file] { return self->open(file); });
}

void TemplatesFullscreenViewController::download(const QUrl& address, const QUrl& file) {
    const auto toast = showToast(localized("viewer.downloading"), u"0%"_s, 0);
    const auto response = DownloadManager::download({absoluteString(address), {{address, file}}});
    response->downloadingProgressHandler = [toast](int percentage) {
        toast->setMessage(QString::number(percentage) + u'%');
    };
    response->onCompletion([self = Ref(this), toast, file](const std::optional<Error>& error) {
        toast->hide();
        if (!error) {
            Task<>::start([self, file] { return self->open(file); });
            return;
        }
        self->isOpening = false;
        showError(localized("template.error.unknown"));
    });
}

Task<> TemplatesFullscreenViewController::open(QUrl file) {
    const Ref<Project> project = co_await AppSession::shared()->importProject(file, true);
    isOpening = false;
    if (project) co_return openProject(project);
    // The next try downloads it anew.
    FileManager::removeItem(file);
    showError(localized("template.error.importFailed"));
}
