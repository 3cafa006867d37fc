/*
 * Carries out what a person can do with projects and folders, and puts the questions and messages
 * for it on the screen. Exporting, saving and duplicating go through `perform`, which runs them as
 * a task and tells of a failure. Questions are answered after the function that asked has
 * returned, so their handlers hold projects, folders and callbacks by value or Ref. Duplicating
 * first passes `withAllItems`, which may ask about missing fonts. New names, new folders and moves
 * change the root folder of ProjectManager in memory, and `saveRootFolder` follows once the change
 * is complete.
 */
#include "Vantile/browser/ProjectActions.h"

#include "OrvaneKit/OrvaneAlert.h"
#include "Vantile/app/AppSession.h"
#include "Vantile/app/FormParts.h"
#include "Vantile/app/SystemPresenters.h"
#include "Vantile/app/WindowLookups.h"
#include "Vantile/imports/BusySign.h"
#include "Vantile/items/Font.h"
#include "Vantile/store/Project.h"
#include "Vantile/store/ProjectFolder.h"
#include "Vantile/store/ProjectManager.h"
#include "Vantile/store/ProjectManagerError.h"
#include "Vantile/store/SharedFiles.h"
#include "Vantile/store/explanation.h"
#include "Vantile/templates/TemplateSender.h"
#include "Vantile/templates/TemplatesNetwork.h"
#include "platform/foundation/Format.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/Logging.h"
#include "platform/ui/UITextField.h"

namespace {

// For texts that lost their own.
constexpr auto standInFont = "Roboto";

// Its callers here are handlers of another alert, so it looks up the screen to show itself over at
// that moment instead of being given one.
void say(const char* title, const char* message) {
    OrvaneAlert(title, message).cancelAction("common.ok_button").show(topPresentedViewController());
}

void tellFailure(const Error& error) {
    print("That could not be done with a project: " + error.localizedDescription());
    OrvaneAlert("error.title", explanation(error)).cancelAction("common.ok_button").show();
}

// Whoever asked for it hears why it was not done.
void perform(std::function<Task<>()> work, std::function<void()> undo = {}) {
    // The task owns both functions, since the caller returns while the work still runs.
    Task<>::start([work = std::move(work), undo = std::move(undo)]() -> Task<> {
        try {
            co_await work();
        } catch (const CancellationError&) {
            // Has to stand before the handler for Error: a cancelled task passes its cancellation
            // on, with no undo and no alert.
            throw;
        } catch (const Error& error) {
            // Undone before the alert, so that the old state is back by the time the person reads
            // the reason.
            if (undo) undo();
            tellFailure(error);
        }
    });
}

// The BusySign lives until the file is there and goes with this coroutine. It is therefore gone
// before the callers present their sheet or form.
Task<QUrl> exportedFile(Ref<Project> project) {
    const BusySign sign;
    co_return co_await archiveToShare(project);
}

// Starts with the current name fully selected, so that typing replaces it. `rename` hears only of
// a trimmed name that is not empty: "  Trip " arrives as "Trip", while three spaces change
// nothing.
void askForName(const QString& current, UIViewController& over, const std::function<void(const QString&)>& rename) {
    OrvaneAlert("menu.rename", "menu.new_name")
        .textField([&](UITextField& field) {
            field.setClearButtonMode(UITextField::ViewMode::always);
            field.setText(current);
            field.setSelectedRange({0, current.size()});
        })
        .cancelAction("common.cancel_button")
        .defaultAction("common.ok_button",
                       [rename](UIAlertAction&) {
                           const QString name = OrvaneAlert::textFieldText().trimmed();
                           if (!name.isEmpty()) rename(name);
                       })
        .show(&over);
}

// `remove` is copied into the destructive action, the only one that calls it; cancelling leaves
// everything as it was.
void askToDelete(const QString& title, const char* message, UIViewController& over,
                 const std::function<void()>& remove) {
    OrvaneAlert(title, message)
        .cancelAction("common.cancel_button")
        .destructiveAction("common.ok_button", [remove](UIAlertAction&) { remove(); })
        .show(&over);
}

// Looks once more for what the catalogue lacked. Whether all is there now.
bool findItems(Project& project) {
    if (project.unloadedItems().empty()) return true;
    // Only pages that are made keep what is found.
    project.models();
    // One item that fails does not stop the others. Its error is kept with it, and it still counts
    // as unloaded below.
    for (const auto& item : project.unloadedItems()) {
        try {
            item->resolveModel();
        } catch (const Error& error) {
            item->loadError = error;
        }
    }
    // Asked anew, because the loop may have resolved some of them.
    return project.unloadedItems().empty();
}

// Missing fonts are picked out because they alone can be imported or replaced; other missing items
// can only be accepted.
std::vector<Ref<Font>> missingFonts(Project& project) {
    std::vector<Ref<Font>> fonts;
    for (const auto& item : project.unloadedItems()) {
        if (const auto font = as<Font>(item)) fonts.push_back(font);
    }
    return fonts;
}

} // namespace

// `goOn` runs at once when nothing is missing, later when an alert is answered, or not at all
// after a cancel. Fonts are settled first. With a font and another item missing, replacing the
// font leads back here, where no font is left and the alert about the other items follows.
void withAllItems(const Ref<Project>& project, UIViewController& over, std::function<void()> goOn) {
    if (findItems(*project) && project->missingItems().empty()) return goOn();
    const auto fonts = missingFonts(*project);
    if (fonts.empty()) {
        // Nobody can bring these along. The pages keep their places for them.
        OrvaneAlert("projects.missing_items_title", "projects.missing_items")
            .cancelAction("common.ok_button", [goOn = std::move(goOn)](UIAlertAction&) { goOn(); })
            .show(&over);
        return;
    }
    QStringList names;
    for (const auto& font : fonts)
        names.append(font->fontID);
    // Several texts may use one font: "A", "A", "B" is shown as "A, B".
    names.removeDuplicates();
    const auto replace = [project, over = Ref(&over), goOn = std::move(goOn)](UIAlertAction&) {
        // The fonts are looked up again, as the alert may have been open for a while and the list
        // made before it may no longer hold.
        for (const auto& font : missingFonts(*project))
            font->fontID = standInFont;
        findItems(*project);
        // Goes no further, and does not save, while a font is still unresolved.
        if (!missingFonts(*project).empty())
            return say("projects.unloaded_items_title", "projects.load_error_some_items");
        perform([project] { return project->save(); });
        withAllItems(project, *over, goOn);
    };
    // Adding a font only opens the import and does not call `goOn`; the person chooses the action
    // again afterwards.
    OrvaneAlert("projects.unloaded_items_title", names.join(", "))
        .defaultAction("projects.add_button", [](UIAlertAction&) { AppSession::shared()->importFont(); })
        .defaultAction("projects.force_load_button", replace)
        .cancelAction("common.cancel_button")
        .show(&over);
}

void shareProject(const Ref<Project>& project) {
    perform([project]() -> Task<> { presentShareSheet(co_await exportedFile(project)); });
}

void sendProject(const Ref<Project>& project) {
    // Checked before the export, so that no file is built when there is no server to send it to.
    if (TemplatesNetwork::shared()->baseURLString.isEmpty()) {
        OrvaneAlert("templateSender.title", "templateSender.off").cancelAction("common.ok_button").show();
        return;
    }
    perform([project]() -> Task<> { presentForm(make<TemplateSender>(co_await exportedFile(project))); });
}

void duplicateProject(const Ref<Project>& project, UIViewController& over) {
    withAllItems(project, over, [project] {
        perform([project]() -> Task<> {
            const BusySign sign;
            co_await ProjectManager::shared()->duplicateProject(project);
        });
    });
}

void renameProject(const Ref<Project>& project, UIViewController& over) {
    askForName(project->name, over, [project](const QString& name) {
        // The new name is set before the save, which writes the project as it is in memory. If
        // that fails, the former name returns.
        const QString former = project->name;
        project->name = name;
        perform([project] { return project->save(); }, [project, former] { project->name = former; });
    });
}

void renameFolder(const Ref<ProjectFolder>& folder, UIViewController& over) {
    askForName(folder->name, over, [folder](const QString& name) {
        const auto& all = ProjectManager::shared()->rootFolder()->folders.get();
        // The folder itself is left out of the comparison, so confirming its unchanged name is no
        // clash. With "Trips" and "Work", "Work" cannot become "Trips" but can stay "Work".
        if (std::ranges::any_of(all, [&](const auto& each) { return each != folder && each->name == name; }))
            return say("projects.cant_rename_folder_title", "projects.cant_create_folder_subtitle");
        folder->name = name;
        ProjectManager::shared()->saveRootFolder();
    });
}

void deleteProjects(const std::vector<Ref<Project>>& projects, UIViewController& over) {
    if (projects.empty()) return;
    const bool isOne = projects.size() == 1;
    const QString title = isOne ? format(localized("projects.delete_project_title"), {projects.front()->name.get()})
                                : localizedCount("projects.delete_projects_title", std::int64_t(projects.size()));
    const auto* message = isOne ? "projects.delete_project_subtitle" : "projects.delete_projects_subtitle";
    askToDelete(title, message, over, [projects] {
        // A project that cannot be deleted does not keep the rest from being deleted. If the
        // second and third of three fail, one alert gives the reason of the third.
        std::optional<Error> failure;
        for (const auto& project : projects) {
            if (const auto reason = ProjectManager::shared()->deleteProject(project->url())) failure = reason;
        }
        if (failure) tellFailure(*failure);
    });
}

void deleteFolder(const Ref<ProjectFolder>& folder, UIViewController& over) {
    askToDelete("projects.delete_folder_title", "projects.delete_folder_subtitle", over,
                [folder] { ProjectManager::shared()->deleteFolder(folder); });
}

void addFolder(UIViewController& over) {
    OrvaneAlert("projects.add_folder_title", "menu.add_folder_subtitle")
        .textField([](UITextField& field) {
            field.setClearButtonMode(UITextField::ViewMode::always);
            field.setPlaceholder(localized("projects.new_folder"));
        })
        .cancelAction("common.cancel_button")
        .defaultAction("common.ok_button",
                       [](UIAlertAction&) {
                           const QString name = OrvaneAlert::textFieldText();
                           if (name.trimmed().isEmpty()) return;
                           try {
                               // Throws when the folder cannot be added, and then the save is
                               // skipped.
                               ProjectManager::shared()->rootFolder()->addFolder(name);
                               ProjectManager::shared()->saveRootFolder();
                           } catch (const ProjectManagerError&) {
                               say("projects.cant_create_folder_title", "projects.cant_create_folder_subtitle");
                           }
                       })
        .show(&over);
}

// The root comes first, then its folders in their order. With folders A and B, something in A can
// go to the root or B, and something in the root to A or B. Empty when the root is the given
// folder and has no others.
std::vector<Ref<ProjectFolder>> moveTargets(const Ref<ProjectFolder>& folder) {
    const auto& root = ProjectManager::shared()->rootFolder();
    std::vector<Ref<ProjectFolder>> targets{root};
    std::ranges::copy(root->folders.get(), std::back_inserter(targets));
    std::erase(targets, folder);
    return targets;
}

void moveProjects(const std::vector<Ref<Project>>& projects, const Ref<ProjectFolder>& target) {
    for (const auto& project : projects) {
        // The temporary project is not listed under any folder by this function, so it is passed
        // over even when it was selected.
        if (project->id == ProjectManager::tempProjectID) continue;
        // Taken out before it is added, so that its id is not listed twice. A project that is
        // already in `target` just moves to the end. One that no folder contains is simply added.
        if (const auto place = ProjectManager::shared()->rootFolder()->folderContaining(project->id))
            place->removeProject(project->id);
        target->projectNames.modify([&](auto& names) { names.push_back(project->id); });
    }
    // Saved once, after all the moves.
    ProjectManager::shared()->saveRootFolder();
}
