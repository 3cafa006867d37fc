/*
 * Draws one project's screen and its row in a list, and carries out what is asked for there. The
 * screen shows the project it was given until a change made here brings a newer copy into the
 * state's changed member, which then wins. Publishing and scheduling go through perform, which
 * waits for the model's call and then asks the backend for the project again. Deleting and
 * removing a platform are confirmed first and close the screen instead. An upload's outcome is
 * kept until the sheet has gone, and then leads to that upload's own screen or to a reload.
 */
#include "Vantile/console/projects/AdminProjectDetailView.h"

#include "Vantile/console/AdminParts.h"
#include "Vantile/console/AdminProjectThumbnailView.h"
#include "Vantile/console/AdminTitles.h"
#include "Vantile/console/projects/AdminProjectUploadSheet.h"
#include "Vantile/console/projects/AdminUploadsView.h"
#include "platform/foundation/Clock.h"
#include "platform/foundation/DateTexts.h"
#include "platform/foundation/Format.h"
#include "platform/foundation/Localized.h"

using namespace Qt::StringLiterals;

namespace {

using Model = AdminProjectsViewModel;
using State = AdminProjectDetailView::State;

// Both serve the list row: gap parts the picture from the text, and margin is added to that indent
// when the row's line is placed.
constexpr double gap = 12, margin = 16;

QString text(Date date) {
    return dateTimeText(date, DateStyle::Medium);
}

QString text(const char* key, V2ProjectPlatform platform) {
    return format(localized(QString::fromLatin1(key)), {title(platform)});
}

QString publishedText(const V2Project& project) {
    return localized(project.published.value_or(false) ? u"admin.projects.published"_s
                                                       : u"admin.projects.unpublished"_s);
}

QString paidText(const V2Project& project) {
    return localized(project.paid.value_or(false) ? u"admin.projects.paid"_s : u"admin.projects.free"_s);
}

// A project without the list counts as one without platforms, so the callers can loop over it and
// count it unasked.
std::vector<V2ProjectPlatform> platforms(const V2Project& project) {
    return project.availablePlatforms.value_or(std::vector<V2ProjectPlatform>());
}

// No date, no row. The date is dereferenced inside the lambda, which relies on when calling it
// only if the condition holds.
View value(const char* name, const std::optional<Date>& date) {
    return when(date.has_value(), [&] { return LabeledContent(name, text(*date)); });
}

View info(const V2Project& project) {
    QStringList names;
    for (const V2ProjectPlatform platform : platforms(project))
        names << title(platform);
    // A project that names no type is shown as a template here, while its row in the list just
    // leaves that chip out.
    const auto type = project.projectType.value_or(V2ProjectType::template_);
    // The link needs a screen further out that has set this key, so both the pointer and the
    // function behind it are tested.
    const auto* const numbers = env()[projectNumbers];
    return Section(
        "admin.projects.detail.infoSection",
        {AdminProjectDetailPreviewView(project).fillWidth().padding(0, 16).listRowInsets({}).listRowLine({}),
         LabeledContent("admin.projects.detail.id", project.id),
         LabeledContent("admin.settings.projectType", title(type)),
         when(!names.empty(), [&] { return LabeledContent("admin.projects.detail.platforms", names.join(u", "_s)); }),
         LabeledContent("admin.projects.detail.published", publishedText(project)),
         LabeledContent("admin.projects.detail.paid", paidText(project)),
         value("admin.projects.updatedAtLabel", project.updatedAt),
         value("admin.projects.publishedAtLabel", project.publishedAt),
         value("admin.projects.scheduledAtLabel", project.scheduledAt), when(numbers && *numbers, [&] {
             // The link holds its own copies of the function and the project, since it is opened
             // after this call has returned.
             return NavigationLink("admin.modules.stats", [open = *numbers, project] { return open(project); });
         })});
}

// A published project gets a note in place of the buttons, so nothing here can publish or schedule
// it a second time.
View publishing(const V2Project& project, const Ref<Model>& model, const Ref<State>& s) {
    const char* const header = "admin.projects.detail.publishSection";
    if (project.published.value_or(false))
        return Section(header, {Note("admin.projects.detail.scheduleUnavailablePublished")});
    // The actions run after this call has returned, so they capture the id by value and not the
    // reference to the project.
    const QString id = project.id;
    const auto publish = [s, model, id] { return s->perform(model->publishNow(id), id); };
    // The date is read when the button is pressed, so what goes out is the picker's latest value
    // and not the one from when the section was built.
    const auto schedule = [s, model, id] { return s->perform(model->schedule(id, s->scheduleDate), id); };
    const auto unschedule = [s, model, id] { return s->perform(model->unschedule(id), id); };
    return Section(header, {Button("admin.projects.action.publishNow", publish),
                            DatePicker("admin.projects.action.scheduleDate", s->scheduleDate, DateParts::dayAndTime),
                            Button("admin.projects.action.schedule", schedule),
                            Button("admin.projects.action.unschedule", unschedule).disabled(!project.scheduledAt)});
}

// With two platforms both buttons work. With one the button is there but disabled, and the hint
// says why. With none the whole section is left out.
View files(const V2Project& project, const Ref<State>& s) {
    const auto there = platforms(project);
    const bool isLast = there.size() < 2;
    Views rows;
    for (const V2ProjectPlatform platform : there) {
        const View name = Text(text("admin.projects.action.removePlatform", platform));
        // Nothing is removed yet: setting the target opens the confirmation in body, which asks
        // about this platform.
        const auto ask = [s, platform] { s->removePlatformTarget = platform; };
        rows.push_back(Button(name, ask, ButtonRole::destructive).disabled(isLast));
    }
    if (isLast) rows.push_back(Note("admin.projects.detail.removeLastPlatformHint"));
    return when(!there.empty(), [&] { return Section("admin.projects.detail.platformFilesSection", std::move(rows)); });
}

// Closes the screen only if the model reports success; otherwise it stays open. View and platform
// are taken by value so that they last through the wait.
Task<> removePlatform(AdminProjectDetailView view, V2ProjectPlatform platform, SharedAction close) {
    if (co_await view.model->removePlatform(view.project.id, platform)) close();
}

} // namespace

// The picker starts an hour ahead, 3600 seconds from now: opened at 14:00 it offers 15:00. If the
// project has a planned date, the first appearance puts that in its place.
AdminProjectDetailView::State::State()
    : scheduleDate(Clock::current().now().addingTimeInterval(3600)) {}

// The project is fetched again whatever became of the change, as the task returns no result; only
// an exception skips that. The reference to itself keeps the state alive through both waits, even
// if the screen goes meanwhile.
Task<> AdminProjectDetailView::State::perform(Task<> change, QString projectId) {
    const Ref alive(this);
    co_await std::move(change);
    co_await refresh(projectId);
}

Task<> AdminProjectDetailView::State::refresh(QString projectId) {
    const Ref alive(this);
    // Only the newest request may write. If two are under way with numbers 1 and 2 and the answer
    // to 1 comes last, looks is 2 by then and the old answer is dropped.
    const unsigned number = ++looks;
    try {
        const V2Project now = co_await adminProjects().get(projectId);
        if (number == looks) changed = now;
    } catch (const Error&) {
        // What was there stays: whether the change worked has been told.
    }
}

// Runs when the sheet opens as well as when it closes, and only the closing matters.
Task<> AdminProjectDetailView::State::uploadSheetChanged(Ref<AdminProjectsViewModel> model, QString projectId) {
    const Ref alive(this);
    if (showUpdateUpload) co_return;
    // Taking the outcome out leaves nothing behind, so it is used once. A sheet that was closed
    // without sending anything has left none, and nothing is reloaded.
    const auto outcome = std::exchange(pendingUploadOutcome, std::nullopt);
    if (!outcome) co_return;
    // With uploads this opens the screen of the last one, and the project is fetched on the way
    // back. Without any the change is already done, so the model's list and this project are
    // reloaded at once.
    uploadDetailTarget = outcome->focusUploadId();
    if (!uploadDetailTarget.get()) co_await perform(model->load(true), projectId);
}

// Who comes back from there may have seen how the upload changed the project.
Task<> AdminProjectDetailView::State::uploadDetailChanged(QString projectId) {
    const Ref alive(this);
    // The target also changes on the way there, when it has a value; it is empty only on the way
    // back.
    if (!uploadDetailTarget.get()) co_await refresh(projectId);
}

View AdminProjectDetailView::body(const Ref<State>& s) const {
    // This hides the member of the same name, so the rows and the actions below all work on the
    // newer copy if there is one.
    const V2Project project = s->changed.get().value_or(this->project);
    const View details = Form(
        {info(project), publishing(project, model, s),
         Section("admin.projects.detail.uploadSection",
                 {Button("admin.projects.upload.updateButton", [s] { s->showUpdateUpload = true; })}),
         files(project, s),
         Section(
             View(),
             {Button("admin.projects.action.delete", [s] { s->showDeleteConfirm = true; }, ButtonRole::destructive)})});

    // The way to close is taken from the environment while this body is built, so the dialog's
    // button holds the one that belongs to this screen.
    const auto remove = [view = AdminProjectDetailView{project, model}, close = env().dismiss] {
        return Views{Button(
            "admin.projects.action.delete", [=] { return closeWhenDone(view.model->delete_(view.project.id), close); },
            ButtonRole::destructive)};
    };
    const auto removeFile = [view = AdminProjectDetailView{project, model},
                             close = env().dismiss](V2ProjectPlatform platform) {
        return Views{Button(
            Text(text("admin.projects.action.removePlatform", platform)),
            [view, close, platform] { return removePlatform(view, platform, close); }, ButtonRole::destructive)};
    };
    // The dialog is attached on each pass, so its title has to cope with no platform being chosen
    // and is empty then.
    const auto target = s->removePlatformTarget.get();
    // Completion only stores the outcome, because the sheet is still up at that moment;
    // uploadSheetChanged takes it from there.
    const auto upload = [s, view = AdminProjectDetailView{project, model}] {
        return AdminProjectUploadSheet{
            .mode = AdminProjectUploadMode::update(view.project.id),
            .model = view.model,
            .onCompleted = [s](const AdminProjectUploadOutcome& outcome) { s->pendingUploadOutcome = outcome; }};
    };
    // The two change handlers at the end carry an upload on: the first acts once the sheet has
    // closed, the second on the return from the upload's screen.
    return adminScreenChrome(details, localized("admin.projects.detail.title"), model->isPerforming)
        .confirmationDialog(localized("admin.projects.action.deleteConfirm"), s->showDeleteConfirm, remove)
        .confirmationDialog(target ? text("admin.projects.action.removePlatformConfirm", *target) : QString(),
                            s->removePlatformTarget, removeFile)
        .sheet(s->showUpdateUpload, upload)
        .navigationDestination(s->uploadDetailTarget, [](const QString& id) { return AdminUploadDetailView{id}; })
        .onAppear([s, date = project.scheduledAt] {
            // Whoever comes back from the numbers finds what was chosen here.
            if (!std::exchange(s->hasAppeared, true) && date) s->scheduleDate = *date;
        })
        .onChange(s->showUpdateUpload, [s, model = model, id = project.id] { return s->uploadSheetChanged(model, id); })
        .onChange(s->uploadDetailTarget, [s, id = project.id] { return s->uploadDetailChanged(id); });
}

View AdminProjectRowView(const V2Project& project, const Ref<AdminProjectsViewModel>& model) {
    const bool isPublished = project.published.value_or(false);
    const QString name = adminDisplayTitle(project);
    AdminRow row{.title = name,
                 .chips = {StatusChip(publishedText(project), isPublished ? AdminColor::green() : AdminColor::gray()),
                           StatusChip(paidText(project),
                                      project.paid.value_or(false) ? AdminColor::orange() : AdminColor::blue())}};
    if (project.projectType) row.chips.push_back(StatusChip(title(*project.projectType), AdminColor::purple()));
    for (const V2ProjectPlatform platform : platforms(project))
        row.moreChips.push_back(StatusChip(title(platform), AdminColor::teal()));
    // A date that is missing adds no caption.
    const auto addDate = [&](const char* key, const std::optional<Date>& date) {
        if (date) row.captions << format(localized(QString::fromLatin1(key)), {text(*date)});
    };
    addDate("admin.projects.updatedAt", project.updatedAt);
    addDate("admin.projects.publishedAt", project.publishedAt);
    // A planned date is worth a caption only while the project is not published.
    if (!isPublished) addDate("admin.projects.scheduledAt", project.scheduledAt);

    // Where the id already serves as the title, it is not repeated below.
    if (name != project.id) row.captions << project.id;

    // The sign of the link stands beside the first line of text.
    const AdminProjectThumbnailView picture{project};
    // With a picture frame 60 wide the text starts at 60 + 12 = 72, and the row's line is set at
    // 72 + 16 = 88.
    const double start = picture.frameWidth() + gap;
    // The picture lies over the row and not beside it, so the padding and the minimum height have
    // to keep its place free.
    const View label = View(row)
                           .padding({0, start, 0, 0})
                           .frame({.minHeight = picture.height}, TopLeading)
                           .overlay(picture, TopLeading);
    return NavigationLink(label, [project, model] { return AdminProjectDetailView{project, model}; })
        .listRowLine(margin + start);
}
