// The menus of the screen, and those of its projects and folders.

#include "OrvaneKit/MenuEntries.h"
#include "Vantile/browser/ProjectActions.h"
#include "Vantile/browser/ProjectsDataSourceItem.h"
#include "Vantile/browser/ProjectsViewController.h"
#include "Vantile/store/Project.h"
#include "Vantile/store/ProjectFolder.h"
#include "Vantile/store/ProjectManager.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIButton.h"

namespace {

Ref<UIAction> deleteAction(std::function<void()> handler) {
    return destructiveEntry("common.delete_button", "trash.fill", std::move(handler));
}

} // namespace

// Builds the buttons and the menu from the present state. Symbols, ticks and arrows are fixed when
// they are made, so this has to run again after `editEnabled` or the sort order changes.
void ProjectsViewController::updateNavigationItems() {
    const auto toggle = weakly(this, [](ProjectsViewController& self) { self.setEditEnabled(!self.editEnabled); });
    const auto all = weakly(this, [](ProjectsViewController& self) { self.selectAll(); });
    const auto load = weakly(this, [](ProjectsViewController& self) { self.pickProjectFiles(); });
    const auto menu = make<UIMenu>(UIMenuElements{
        menuEntry("projects.select_projects", editEnabled ? "circlebadge.fill" : "circlebadge", toggle),
        menuEntry("projects.select_all_projects", editEnabled ? "circlebadge.2.fill" : "circlebadge.2", all),
        menuEntry("projects.load_new_projects", "square.and.arrow.down.on.square.fill", load),
        sortMenu(),
    });
    // The symbol carries its own colour and is drawn as it is, so the white tint set on the button
    // below does not recolour it.
    const auto yellow = UIImage::system("ellipsis.circle")
                            ->withTintColor(UIColor::named("systemYellow"), UIImageRenderingMode::alwaysOriginal);
    const auto more = make<UIBarButtonItem>(yellow, menu);
    more->accessibilityLabel = "ellipsis.circle";
    more->setTintColor(UIColor::white());
    UINavigationItem::Items items{more};
    // While editing, a done button that calls the same `toggle` as the menu entry stands before
    // the menu button. Otherwise the root folder gets a button for new folders, since `addFolder`
    // puts them into the root. Inside another folder, or with no folder, the menu button stands
    // alone.
    if (editEnabled) {
        items.insert(items.begin(),
                     make<UIBarButtonItem>(localized("common.done_button"), UIBarButtonItem::Style::done, toggle));
    } else if (folder && isRootFolder()) {
        const auto add =
            make<UIBarButtonItem>(UIImage::system("plus.rectangle.on.folder.fill"), UIBarButtonItem::Style::plain,
                                  weakly(this, [](ProjectsViewController& self) { addFolder(self); }));
        add->accessibilityLabel = localized("projects.add_folder_title");
        add->setTintColor(UIColor::white());
        items.push_back(add);
    }
    navigationItem().setRightBarButtonItems(items);
}

// One entry for each key, with a mark at the one in use. For the two dates the symbol also gives
// the direction; the other two have a fixed symbol.
Ref<UIMenu> ProjectsViewController::sortMenu() {
    using Order = ProjectsSortOrder;
    const auto entry = [this](Order::Key key, const char* title, const char* symbol) {
        const auto made =
            menuEntry(title, symbol, weakly(this, [key](ProjectsViewController& self) { self.choose(key); }));
        made->isOn = sortOrder->key == key;
        return made;
    };
    // For the date in use this is its present direction, for the other date the one that choosing
    // it would bring. With modified dates sorted newest first, the entry for added dates shows
    // "chevron.up", and choosing it does sort oldest first. A date in use without a stored
    // direction gets no symbol.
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

// The order is changed before it is saved and before the menu is rebuilt, as both take it from
// `sortOrder`. Without the rebuild the mark and the arrows would still show the former order.
void ProjectsViewController::choose(ProjectsSortOrder::Key key) {
    sortOrder = sortOrder->afterChoosing(key);
    saveProjectsSortOrder(sortOrder);
    updateNavigationItems();
}

void ProjectsViewController::updateMoveMenu() {
    // The empty list means whatever is selected when a target is chosen, not what is selected now.
    // So the menu need not be rebuilt with each change of the selection, but it does when the
    // folders change.
    const auto targets = moveActions({});
    moveButton->setMenu(targets.empty() ? nullptr
                                        : make<UIMenu>(localized("projects.move_projects_title"), nullptr, targets));
}

// One action for each place that `moveTargets` gives for the open folder. An empty `projects`
// stands for the selection, so a caller that means particular projects must pass at least one.
UIMenuElements ProjectsViewController::moveActions(const std::vector<Ref<Project>>& projects) {
    UIMenuElements actions;
    for (const auto& target : moveTargets(folder)) {
        // The root is shown under a localized title instead of its own name.
        const QString title =
            target == ProjectManager::shared()->rootFolder() ? localized("projects.root_folder") : target->name.get();
        actions.push_back(make<UIAction>(title, nullptr, weakly(this, [projects, target](ProjectsViewController& self) {
                                             // The selection is read here, at the moment of the
                                             // choice, and before editing ends below.
                                             moveProjects(projects.empty() ? self.selectedProjects() : projects,
                                                          target);
                                             // Ends editing also after a move from a context menu.
                                             self.setEditEnabled(false);
                                         })));
    }
    return actions;
}

Ref<UIContextMenuConfiguration> ProjectsViewController::contextMenuForItem(UICollectionView&, IndexPath place,
                                                                           CGPoint) {
    // The item is looked up now and kept, so the menu stays with the same project or folder even
    // if the grid is sorted anew and `place` comes to mean another one.
    return make<UIContextMenuConfiguration>([weak = Weak<ProjectsViewController>(this), item = itemAt(place)] {
        const auto self = weak.lock();
        // An item has either a folder or a project, so a null folder means that the project is
        // set.
        return item->folder ? self->menuFor(item->folder) : self->menuFor(item->project);
    });
}

Ref<UIMenu> ProjectsViewController::menuFor(const Ref<Project>& project) {
    // Fits functions that take the project and the screen to ask over, such as `duplicateProject`,
    // into menu entries. Sharing and sending take no screen and are called directly.
    const auto over = [this, project](auto run) {
        return weakly(this, [project, run](ProjectsViewController& self) { run(project, self); });
    };
    UIMenuElements actions{
        menuEntry("menu.duplicate", "plus.square.fill.on.square.fill", over(duplicateProject)),
        menuEntry("menu.share", "arrow.up.doc.fill", [project] { shareProject(project); }),
        menuEntry("menu.send_to_pellam", "arrow.up.heart.fill", [project] { sendProject(project); }),
    };
    // The temporary project can be neither renamed nor moved, and `moveProjects` would pass it
    // over anyway. Duplicating, sharing, sending and deleting remain.
    if (project->id != ProjectManager::tempProjectID) {
        actions.push_back(menuEntry("menu.rename", "pencil.circle.fill", over(renameProject)));
        // The submenu is left out when there is nowhere to go, as in a root without folders.
        if (const auto targets = moveActions({project}); !targets.empty())
            actions.push_back(
                make<UIMenu>(localized("projects.move_project"), UIImage::system("folder.circle.fill"), targets));
    }
    // `deleteProjects` takes a list, so the one project is wrapped in it. It asks back before
    // anything is deleted.
    actions.push_back(
        deleteAction(over([](const Ref<Project>& doomed, UIViewController& self) { deleteProjects({doomed}, self); })));
    return make<UIMenu>(actions);
}

Ref<UIMenu> ProjectsViewController::menuFor(const Ref<ProjectFolder>& which) {
    // The same binding as for projects, here with the folder as the first argument.
    const auto over = [this, which](auto run) {
        return weakly(this, [which, run](ProjectsViewController& self) { run(which, self); });
    };
    return make<UIMenu>(UIMenuElements{menuEntry("menu.rename", "pencil.circle.fill", over(renameFolder)),
                                       deleteAction(over(deleteFolder))});
}
