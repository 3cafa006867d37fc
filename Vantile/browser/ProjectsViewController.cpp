#include "Vantile/browser/ProjectsViewController.h"

#include "OrvaneKit/OrvaneAlert.h"
#include "PellamFoundation/views/Views.h"
#include "Vantile/app/AppSession.h"
#include "Vantile/app/EditorScreen.h"
#include "Vantile/app/WindowLookups.h"
#include "Vantile/browser/FolderCell.h"
#include "Vantile/browser/PresentProjectAnimator.h"
#include "Vantile/browser/ProjectActions.h"
#include "Vantile/browser/ProjectOutlines.h"
#include "Vantile/browser/ProjectsDataSourceItem.h"
#include "Vantile/browser/ProjectsViewDelegate.h"
#include "Vantile/browser/SmallProjectCell.h"
#include "Vantile/store/Project.h"
#include "Vantile/store/ProjectFolder.h"
#include "Vantile/store/ProjectManager.h"
#include "gradients/GradientView.h"
#include "justified-layout/QorFlexibleCollectionViewDataSource.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/NotificationCenter.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIActivityIndicatorView.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UINavigationBar.h"
#include "platform/ui/UIScreen.h"
#include "platform/ui/UIStackView.h"

#include <list>

namespace {

constexpr double spacing = 16;
constexpr UIEdgeInsets margin{16, 16, 100, 16};
constexpr double floatingHeight = 52, floatingBottom = 20, fadeHeight = 100;

constexpr auto projectCell = "SmallProjectCell", folderCell = "FolderCell";

UIColor floorColor() {
    return UIColor::named("settingsBackground");
}

void castShadow(const UIView& view) {
    view.layer()->setShadowOpacity(0.35);
    view.layer()->setShadowOffset({0, 8});
    view.layer()->setShadowRadius(12);
}

Ref<UIButton> floatingButton(UIButtonConfiguration look, const char* title, const char* symbol) {
    look.cornerRadius = floatingHeight / 2;
    look.minimumSize = {0, floatingHeight};
    look.contentInsets = {0, 24, 0, 24};
    look.imagePadding = 10;
    const auto button = make<UIButton>(look, localized(title));
    button->setImage(UIImage::system(symbol, {.pointSize = 17}));
    castShadow(*button);
    return button;
}

// Pictures scroll below the bar.
void addHairline(UIView& bar) {
    const auto line = make<UIView>();
    line->setBackgroundColor(UIColor::gray(1, 0.08));
    line->pin(Anchor::left);
    line->pin(Anchor::right);
    line->pin(Anchor::bottom);
    line->pin(Anchor::height, 0.5);
    bar.addSubview(line);
}

Ref<UIAction> action(const char* title, const char* symbol, std::function<void()> handler) {
    return make<UIAction>(localized(title), UIImage::system(symbol), std::move(handler));
}

Ref<UIAction> deleteAction(std::function<void()> handler) {
    const auto made = action("common.delete_button", "trash.fill", std::move(handler));
    made->isDestructive = true;
    return made;
}

} // namespace

ProjectsViewController::ProjectsViewController()
    : outlines(make<ProjectOutlines>())
    , sortOrder(loadProjectsSortOrder()) {}

ProjectsViewController::~ProjectsViewController() = default;

void ProjectsViewController::viewDidLoad() {
    view()->setBackgroundColor(floorColor());
    setTitle(localized("projects.projects_title"));
    addGrid();
    addMessages();
    addButtons();
    if (const auto stack = navigationController()) addHairline(*stack->navigationBar()->backgroundView());
    const auto goBack = make<UIBarButtonItem>(UIImage::named("backIcon"), UIBarButtonItem::Style::plain,
                                              weakly(this, [](ProjectsViewController& self) { self.back(); }));
    goBack->accessibilityLabel = "Back";
    navigationItem().setLeftBarButtonItem(goBack);
    reloads = NotificationCenter::default_().addObserver(
        "ReloadProjects", weakly(this, [](ProjectsViewController& self, const auto&) { self.reload(); }));
    setEditEnabled(false);
}

void ProjectsViewController::addGrid() {
    const auto layout = make<UICollectionViewFlowLayout>();
    collectionView = make<UICollectionView>(view()->bounds(), layout);
    collectionView->setAutoresizingMask(UIViewAutoresizing::flexibleSize);
    collectionView->alwaysBounceVertical = true;
    view()->addSubview(collectionView);
    dataSource = make<QorFlexibleCollectionViewDataSource>(collectionView, projectCell);
    dataSource->setSpacing(spacing);
    dataSource->setMargin(margin);
    dataSource->setMaximumRowHeight((UIScreen::main().bounds().width() - 2 * spacing) * 2 / 3);
    collectionView->registerCell<SmallProjectCell>(projectCell);
    collectionView->registerCell<FolderCell>(folderCell);
    collectionView->dataSource = this;
    collectionView->delegate = this;
}

void ProjectsViewController::addMessages() {
    activityIndicator = make<UIActivityIndicatorView>();
    activityIndicator->pin(Anchor::centerX);
    activityIndicator->pin(Anchor::centerY);
    activityIndicator->startAnimating();
    view()->addSubview(activityIndicator);

    const auto sign = make<UIImageView>(UIImage::system("folder", {.pointSize = 32}));
    sign->setTintColor(UIColor::named("secondaryLabel"));
    sign->setContentMode(UIViewContentMode::center);
    const auto title = make<UILabel>(), hint = make<UILabel>();
    title->setText(localized("projects.empty_title"));
    title->setFont(UIFont::system(17, UIFont::Weight::semibold));
    hint->setText(localized("projects.empty_subtitle"));
    hint->setFont(UIFont::system(15));
    hint->setTextColor(UIColor::named("secondaryLabel"));
    hint->setNumberOfLines(0);
    for (const auto& label : {title, hint})
        label->setTextAlignment(NSTextAlignment::center);
    emptyMessage = make<UIStackView>(std::vector<Ref<UIView>>{sign, title, hint});
    emptyMessage->setAxis(UIStackView::Axis::vertical);
    emptyMessage->setSpacing(8);
    emptyMessage->setUserInteractionEnabled(false);
    emptyMessage->setHidden(true);
    emptyMessage->pin(Anchor::left, 48);
    emptyMessage->pin(Anchor::right, -48);
    emptyMessage->pin(Anchor::centerY, -24);
    view()->addSubview(emptyMessage);
}

void ProjectsViewController::addButtons() {
    newProjectView = make<GradientView>();
    newProjectView->setLeftToRight(1);
    newProjectView->setLeftColor(floorColor().withAlphaComponent(0));
    newProjectView->setRightColor(floorColor());
    newProjectView->setUserInteractionEnabled(false);
    newProjectView->pin(Anchor::left);
    newProjectView->pin(Anchor::right);
    newProjectView->pin(Anchor::bottom);
    newProjectView->pin(Anchor::height, fadeHeight);
    view()->addSubview(newProjectView);

    newProjectButton = floatingButton(UIButtonConfiguration::nextStep(), "mainview.new_project", "plus");
    newProjectButton->on(UIControlEvents::touchUpInside, weakly(this, [](ProjectsViewController& self) {
                             if (const auto opener = self.delegate.lock()) opener->newProject(self.folder);
                         }));
    newProjectButton->pin(Anchor::centerX);
    newProjectButton->pin(Anchor::bottom, -floatingBottom);
    view()->addSubview(newProjectButton);

    moveButton = floatingButton(UIButtonConfiguration::quiet(), "menu.move", "folder");
    moveButton->on(UIControlEvents::touchUpInside, weakly(this, [](ProjectsViewController& self) { addFolder(self); }));
    deleteButton = floatingButton(UIButtonConfiguration::quiet(), "common.delete_button", "trash");
    auto look = *deleteButton->configuration();
    look.foregroundColor = UIColor::named("systemRed");
    deleteButton->setConfiguration(look);
    deleteButton->on(UIControlEvents::touchUpInside,
                     weakly(this, [](ProjectsViewController& self) { deleteProjects(self.selectedProjects(), self); }));
    moveProjectsView = make<UIStackView>(std::vector<Ref<UIView>>{moveButton, deleteButton});
    moveProjectsView->setSpacing(12);
    moveProjectsView->pin(Anchor::centerX);
    moveProjectsView->pin(Anchor::bottom, -floatingBottom);
    view()->addSubview(moveProjectsView);
}

void ProjectsViewController::viewWillAppear(bool) {
    // Pages may have changed in the editor.
    if (folder) return reload();
    enter(ProjectManager::shared()->rootFolder());
}

void ProjectsViewController::viewDidLayoutSubviews() {
    const double width = collectionView->bounds().width();
    if (width != std::exchange(gridWidth, width)) dataSource->refresh();
}

// What is shown

bool ProjectsViewController::isRootFolder() const {
    return folder == ProjectManager::shared()->rootFolder();
}

void ProjectsViewController::enter(const Ref<ProjectFolder>& next) {
    folder = next;
    // After the event that led here.
    DispatchQueue::main().async(weakly(this, [](ProjectsViewController& self) { self.bindFolder(); }));
}

void ProjectsViewController::bindFolder() {
    const auto& store = *ProjectManager::shared();
    const auto& main = DispatchQueue::main();
    subscriptions.clear();
    subscriptions.add(merge(std::vector{
                                folder->projects.publisher().map([](const auto&) { return 0; }),
                                folder->folders.publisher().map([](const auto&) { return 0; }),
                                store.tempProject.publisher().map([](const auto&) { return 0; }),
                                store.isLoaded.publisher().map([](bool) { return 0; }),
                                sortOrder.publisher().map([](const auto&) { return 0; }),
                            })
                          .receive(main)
                          .sink(weakly(this, [](ProjectsViewController& self, int) { self.reload(); })));
    subscriptions.add(folder->folders.publisher().receive(main).sink(
        weakly(this, [](ProjectsViewController& self, const auto&) { self.updateMoveMenu(); })));
    setTitle(isRootFolder() ? localized("projects.projects_title") : folder->name.get());
    updateNavigationItems();
}

void ProjectsViewController::reload() {
    // Many things change together, as at the start.
    if (std::exchange(isReloading, true)) return;
    Task<>::start([weak = Weak<ProjectsViewController>(this)]() -> Task<> {
        const auto self = weak.lock();
        if (!self) co_return;
        self->isReloading = false;
        if (!self->folder) co_return;
        co_await self->outlines->read(self->folder->projects);
        self->showItems();
    });
}

void ProjectsViewController::showItems() {
    const auto& store = *ProjectManager::shared();
    // A list keeps the folder's own order among equals.
    std::list<Ref<ProjectsDataSourceItem>> projects;
    for (const auto& project : folder->projects.get())
        projects.push_back(make<ProjectsDataSourceItem>(project, outlines->of(*project)));
    projects.sort([&](const auto& first, const auto& second) {
        return sortOrder->isBefore(*first->project, first->outline, *second->project, second->outline);
    });
    std::vector<Ref<DataSourceItem>> items;
    for (const auto& each : folder->folders.get())
        items.push_back(make<ProjectsDataSourceItem>(each));
    if (const Ref<Project> scratch = store.tempProject; scratch && isRootFolder())
        items.push_back(make<ProjectsDataSourceItem>(scratch, outlines->of(*scratch)));
    std::ranges::copy(projects, std::back_inserter(items));

    if (store.isLoaded) activityIndicator->stopAnimating();
    emptyMessage->setHidden(!store.isLoaded || !items.empty());
    dataSource->setDataItems(std::move(items));
}

Ref<ProjectsDataSourceItem> ProjectsViewController::itemAt(IndexPath place) const {
    return as<ProjectsDataSourceItem>(dataSource->dataItems().at(place.item));
}

void ProjectsViewController::back() {
    const bool leaves = !folder || isRootFolder();
    setEditEnabled(false);
    if (leaves) {
        dismiss(true);
    } else {
        enter(ProjectManager::shared()->rootFolder());
    }
}

// The grid

int ProjectsViewController::numberOfItems(UICollectionView&, int) {
    return int(dataSource->dataItems().size());
}

Ref<UICollectionViewCell> ProjectsViewController::cellForItem(UICollectionView& list, IndexPath place) {
    const auto item = itemAt(place);
    if (item->folder) {
        const auto cell = list.dequeueReusableCell<FolderCell>(folderCell);
        cell->show(item->folder);
        return cell;
    }
    const auto cell = list.dequeueReusableCell<SmallProjectCell>(projectCell);
    cell->setSelectable(editEnabled && item->project->id != ProjectManager::tempProjectID);
    cell->show(item->project, item->outline);
    return cell;
}

CGSize ProjectsViewController::sizeForItem(UICollectionView&, const UICollectionViewFlowLayout&, IndexPath place) {
    const auto& sizes = dataSource->cellSizes();
    return std::cmp_less(place.item, sizes.size()) ? sizes[place.item] : CGSize();
}

double ProjectsViewController::minimumLineSpacing(UICollectionView&, const UICollectionViewFlowLayout&, int) {
    return dataSource->spacing();
}

bool ProjectsViewController::shouldSelectItem(UICollectionView&, IndexPath place) {
    const auto item = itemAt(place);
    return !editEnabled || (item->project && item->project->id != ProjectManager::tempProjectID);
}

void ProjectsViewController::didSelectItem(UICollectionView&, IndexPath place) {
    if (editEnabled) return;
    const auto item = itemAt(place);
    if (item->folder) {
        enter(item->folder);
    } else {
        open(item->project, place);
    }
}

// Opening

void ProjectsViewController::open(const Ref<Project>& project, IndexPath place) {
    project->loadModels();
    // Its cell offers the download.
    if (!missingItems(*project).empty()) return;
    const std::function<void()> goOn = weakly(this, [project, place](ProjectsViewController& self) {
        self.selectedCell = self.collectionView->cellForItem(place);
        self.openEditor(project);
    });
    const std::function<void()> open =
        weakly(this, [project, goOn](ProjectsViewController& self) { withAllItems(project, self, goOn); });
    if (!project->loadError()) return open();
    OrvaneAlert("projects.load_error", "projects.load_error_project")
        .cancelAction("common.ok_button", [open](UIAlertAction&) { open(); })
        .show(topPresentedViewController());
}

void ProjectsViewController::openEditor(const Ref<Project>& project) {
    const auto editor = makeEditor(project);
    if (!editor) return;
    editor->setModalPresentationStyle(UIModalPresentationStyle::fullScreen);
    editor->transitioningDelegate = this;
    present(editor, true);
}

Ref<UIViewControllerAnimatedTransitioning> ProjectsViewController::animatorForPresenting(UIViewController&) {
    if (!selectedCell || !selectedCell->superview()) return nullptr;
    return make<PresentProjectAnimator>(view()->convertFrom(selectedCell->superview(), selectedCell->frame()));
}

// Choosing several

void ProjectsViewController::setEditEnabled(bool isEnabled) {
    editEnabled = isEnabled;
    collectionView->allowsMultipleSelection = editEnabled;
    collectionView->reloadData();
    const bool offersNew = !editEnabled && canEdit();
    newProjectView->setHidden(!offersNew);
    newProjectButton->setHidden(!offersNew);
    moveProjectsView->setHidden(!editEnabled);
    updateNavigationItems();
}

void ProjectsViewController::selectAll() {
    setEditEnabled(!editEnabled);
    if (!editEnabled) return;
    for (int item = 0; item < numberOfItems(*collectionView, 0); ++item) {
        if (shouldSelectItem(*collectionView, IndexPath(item, 0))) collectionView->selectItem(IndexPath(item, 0), true);
    }
}

std::vector<Ref<Project>> ProjectsViewController::selectedProjects() const {
    std::vector<Ref<Project>> projects;
    for (const IndexPath& place : collectionView->indexPathsForSelectedItems()) {
        if (const auto item = itemAt(place); item->project) projects.push_back(item->project);
    }
    return projects;
}

// Menus

void ProjectsViewController::updateNavigationItems() {
    const auto toggle = weakly(this, [](ProjectsViewController& self) { self.setEditEnabled(!self.editEnabled); });
    const auto all = weakly(this, [](ProjectsViewController& self) { self.selectAll(); });
    const auto load = weakly(this, [](ProjectsViewController& self) { self.pickProjectFiles(); });
    const auto menu = make<UIMenu>(UIMenuElements{
        action("projects.select_projects", editEnabled ? "circlebadge.fill" : "circlebadge", toggle),
        action("projects.select_all_projects", editEnabled ? "circlebadge.2.fill" : "circlebadge.2", all),
        action("projects.load_new_projects", "square.and.arrow.down.on.square.fill", load),
        sortMenu(),
    });
    const auto yellow = UIImage::system("ellipsis.circle")
                            ->withTintColor(UIColor::named("systemYellow"), UIImageRenderingMode::alwaysOriginal);
    const auto more = make<UIBarButtonItem>(yellow, menu);
    more->accessibilityLabel = "ellipsis.circle";
    UINavigationItem::Items items{more};
    if (folder && isRootFolder()) {
        const auto add =
            make<UIBarButtonItem>(UIImage::system("plus.rectangle.on.folder.fill"), UIBarButtonItem::Style::plain,
                                  weakly(this, [](ProjectsViewController& self) { addFolder(self); }));
        add->accessibilityLabel = localized("projects.add_folder_title");
        items.push_back(add);
    }
    for (const auto& item : items)
        item->setTintColor(UIColor::white());
    navigationItem().setRightBarButtonItems(items);
}

Ref<UIMenu> ProjectsViewController::sortMenu() {
    using Order = ProjectsSortOrder;
    const auto entry = [this](Order::Key key, const char* title, const char* symbol) {
        const auto made = make<UIAction>(localized(title), symbol ? UIImage::system(symbol) : nullptr,
                                         weakly(this, [key](ProjectsViewController& self) { self.choose(key); }));
        made->isOn = sortOrder->key == key;
        return made;
    };
    const auto arrow = [this](Order::Key key, const char* up, const char* down) {
        const auto direction = sortOrder->direction(key);
        return direction ? (*direction ? up : down) : nullptr;
    };
    return make<UIMenu>(localized("projects.sort_projects"), UIImage::system("arrow.up.arrow.down"),
                        UIMenuElements{
                            entry(Order::addedDate, "projects.sort_projects_date_down",
                                  arrow(Order::addedDate, "chevron.up", "chevron.down")),
                            entry(Order::modifiedDate, "projects.sort_projects_date_added_up",
                                  arrow(Order::modifiedDate, "arrow.up.doc", "arrow.down.doc")),
                            entry(Order::favorites, "projects.sort_projects_favorites", "heart.fill"),
                            entry(Order::aspect, "projects.sort_projects_aspect", "aspectratio.fill"),
                        });
}

void ProjectsViewController::choose(ProjectsSortOrder::Key key) {
    sortOrder = sortOrder->afterChoosing(key);
    saveProjectsSortOrder(sortOrder);
    updateNavigationItems();
}

void ProjectsViewController::updateMoveMenu() {
    const auto targets = moveActions({});
    moveButton->setMenu(targets.empty() ? nullptr
                                        : make<UIMenu>(localized("projects.move_projects_title"), nullptr, targets));
}

UIMenuElements ProjectsViewController::moveActions(const std::vector<Ref<Project>>& projects) {
    UIMenuElements actions;
    for (const auto& target : moveTargets(folder)) {
        const QString title =
            target == ProjectManager::shared()->rootFolder() ? localized("projects.root_folder") : target->name.get();
        actions.push_back(make<UIAction>(title, nullptr, weakly(this, [projects, target](ProjectsViewController& self) {
                                             moveProjects(projects.empty() ? self.selectedProjects() : projects,
                                                          target);
                                             self.setEditEnabled(false);
                                         })));
    }
    return actions;
}

Ref<UIContextMenuConfiguration> ProjectsViewController::contextMenuForItem(UICollectionView&, IndexPath place,
                                                                           CGPoint) {
    return make<UIContextMenuConfiguration>([weak = Weak<ProjectsViewController>(this), item = itemAt(place)] {
        const auto self = weak.lock();
        return item->folder ? self->menuFor(item->folder) : self->menuFor(item->project);
    });
}

Ref<UIMenu> ProjectsViewController::menuFor(const Ref<Project>& project) {
    const auto over = [this, project](auto run) {
        return weakly(this, [project, run](ProjectsViewController& self) { run(project, self); });
    };
    UIMenuElements actions{
        action("menu.duplicate", "plus.square.fill.on.square.fill", over(duplicateProject)),
        action("menu.share", "arrow.up.doc.fill", [project] { shareProject(project); }),
        action("menu.send_to_pellam", "arrow.up.heart.fill", [project] { sendProject(project); }),
    };
    if (project->id != ProjectManager::tempProjectID) {
        actions.push_back(action("menu.rename", "pencil.circle.fill", over(renameProject)));
        if (const auto targets = moveActions({project}); !targets.empty())
            actions.push_back(
                make<UIMenu>(localized("projects.move_project"), UIImage::system("folder.circle.fill"), targets));
    }
    actions.push_back(
        deleteAction(over([](const Ref<Project>& doomed, UIViewController& self) { deleteProjects({doomed}, self); })));
    return make<UIMenu>(actions);
}

Ref<UIMenu> ProjectsViewController::menuFor(const Ref<ProjectFolder>& which) {
    const auto over = [this, which](auto run) {
        return weakly(this, [which, run](ProjectsViewController& self) { run(which, self); });
    };
    return make<UIMenu>(UIMenuElements{action("menu.rename", "pencil.circle.fill", over(renameFolder)),
                                       deleteAction(over(deleteFolder))});
}

// Project files

void ProjectsViewController::pickProjectFiles() {
    const auto picker = make<UIDocumentPickerViewController>(QStringList{"orvane.pellamproj"});
    picker->delegate = this;
    picker->allowsMultipleSelection = true;
    present(picker, true);
}

void ProjectsViewController::documentPickerDidPickDocuments(UIDocumentPickerViewController&,
                                                            const std::vector<QUrl>& files) {
    AppSession::shared()->importAndTell(files);
}
