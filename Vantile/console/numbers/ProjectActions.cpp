/*
 * Builds the menus for a project and the screens they lead to. Entries either call the backend
 * through AdminStatsActionsViewModel or put a project into one of its targets.
 * projectActionScreens watches those targets and the messages, so a screen that offers the menus
 * needs it around its content, with the same actions object.
 */
#include "Vantile/console/numbers/ProjectActions.h"

#include "Vantile/console/AdminParts.h"
#include "Vantile/console/projects/AdminProjectDetailView.h"
#include "Vantile/console/projects/AdminProjectUploadSheet.h"
#include "platform/declarative/declarative.h"
#include "platform/graphics/symbolBox.h"
#include "platform/ui/UIPasteboard.h"

using namespace Qt::StringLiterals;

namespace {

using Actions = Ref<AdminStatsActionsViewModel>;

// Only sets the target; the navigation happens in projectActionScreens.
View openEntry(const Actions& actions, const V2Project& project) {
    return Button("admin.stats.action.openEditor", u"slider.horizontal.3"_s,
                  [actions, project] { actions->projectEditorTarget = project; });
}

View tagsEntry(const Actions& actions, const V2Project& project) {
    return Button("admin.stats.action.editTags", u"tag"_s,
                  [actions, project] { actions->projectTagEditContext = project; });
}

// Needs just the id, which each entry keeps for itself. The calls go through the lock in the view
// model, so a second one does nothing while the first runs.
View backendEntries(const Actions& actions, const QString& id) {
    return Group(
        {Button("admin.projects.action.publishNow", u"paperplane"_s, [actions, id] { return actions->publishNow(id); }),
         Button("admin.projects.action.unschedule", u"calendar.badge.minus"_s,
                [actions, id] { return actions->unschedule(id); }),
         Button("admin.stats.action.reindex", u"arrow.triangle.2.circlepath"_s,
                [actions, id] { return actions->reindex(id); })});
}

} // namespace

Views projectActionsMenuItems(const Actions& actions, const V2Project& project) {
    return {openEntry(actions, project), tagsEntry(actions, project), Divider(), backendEntries(actions, project.id)};
}

// The same entries without the one that opens the project and without the divider.
Views projectChangesMenuItems(const Actions& actions, const V2Project& project) {
    return {tagsEntry(actions, project), backendEntries(actions, project.id)};
}

View projectActionsMenu(const Actions& actions, const V2Project& project) {
    const View sign = Symbol(u"ellipsis.circle"_s)
                          .font(UIFont::system(symbolBox(22).pointSize))
                          .foreground(UIColor::named(u"secondaryLabel"_s))
                          .frame(36, 36);
    // The disc is drawn behind the sign only while it is pressed, so the 36 by 36 frame keeps its
    // size.
    const auto disc = [](const View& label, bool isPressed) {
        return label.background(when(isPressed, [] { return Circle().fill(UIColor::gray(1, 0.08)); }));
    };
    // Dimmed and disabled during an action, since perform would drop another one anyway.
    return Menu(sign.opacity(actions->isPerforming ? 0.4 : 1),
                [actions, project] { return projectActionsMenuItems(actions, project); })
        .buttonStyle(disc)
        .disabled(actions->isPerforming)
        .accessibilityLabel(localized("admin.projectAnalytics.actions"));
}

// None of these entries calls the backend, so this menu does not depend on isPerforming.
Views projectRowContextMenu(const Actions& actions, const V2Project& project) {
    return {openEntry(actions, project), tagsEntry(actions, project),
            copyButton("admin.stats.action.copyProjectId", project.id)};
}

View copyButton(const char* title, const QString& text) {
    return Button(title, u"doc.on.doc"_s, [text] { UIPasteboard::general().setString(text); });
}

// The sheet and the detail screen share the one AdminProjectsViewModel of the actions, so its
// errors, warnings and status appear here, over the screen that opened them. Errors come from two
// places, the actions and that model, and each has its own alert.
View projectActionScreens(const View& screen, const Actions& actions) {
    const Ref<AdminProjectsViewModel> projects = actions->projects;
    return screen
        .sheet(actions->projectTagEditContext,
               [projects](const V2Project& project) {
                   // Opened in update mode with the project's id, so the upload sheet also serves
                   // to change the tags of a project that exists.
                   return AdminProjectUploadSheet{.mode = AdminProjectUploadMode::update(project.id),
                                                  .model = projects};
               })
        .navigationDestination(
            actions->projectEditorTarget,
            [projects](const V2Project& project) { return AdminProjectDetailView{project, projects}; })
        .alert("error.title", actions->errorMessage)
        .alert("error.title", projects->errorMessage)
        .modifier(adminToast(projects->statusMessage))
        .alert("admin.warning.title", projects->warningMessage);
}
