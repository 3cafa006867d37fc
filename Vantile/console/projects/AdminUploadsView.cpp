/*
 * Draws the list of uploads and the details of a single one. A row leads to the detail screen,
 * which builds its sections from whatever the loaded details contain and leaves out the parts that
 * are absent. Both screens load when they appear and when they are pulled down, and show errors of
 * their model as an alert. The row and the status tile also serve the screen that shows projects
 * and uploads in turn.
 */
#include "Vantile/console/projects/AdminUploadsView.h"

#include "Vantile/console/AdminParts.h"
#include "platform/declarative/LinkedText.h"
#include "platform/foundation/DateTexts.h"
#include "platform/foundation/Format.h"
#include "platform/foundation/JSON.h"
#include "platform/foundation/Localized.h"

using namespace Qt::StringLiterals;

namespace {

UIColor quiet() {
    return UIColor::named(u"secondaryLabel"_s);
}

// The key is made from the raw value, so a new status needs a localized text under this prefix.
QString title(V2UploadStatus status) {
    return localized(u"admin.uploads.filter."_s + rawValue(status));
}

// The switch has no default, which lets a compiler warn about a status that was added but not
// handled. The return after it covers values outside the listed ones.
UIColor color(V2UploadStatus status) {
    switch (status) {
    case V2UploadStatus::pending:
        return AdminColor::yellow();
    case V2UploadStatus::processing:
        return AdminColor::blue();
    case V2UploadStatus::failed:
        return AdminColor::red();
    case V2UploadStatus::succeeded:
        return AdminColor::green();
    }
    return quiet();
}

// Draws nothing without a date. The optional is opened only inside the lambda, after the check.
View date(const char* name, const std::optional<Date>& date) {
    return when(date.has_value(), [&] { return LabeledContent(name, dateTimeText(*date, DateStyle::Medium)); });
}

View status(const V2UploadDetails& upload) {
    return Section("admin.uploads.detail.statusSection",
                   {LabeledContent("admin.uploads.detail.uploadId", upload.id),
                    LabeledContent("admin.uploads.detail.status", title(upload.status)),
                    LabeledContent("admin.uploads.detail.attempts", QString::number(upload.attempts)),
                    date("admin.uploads.detail.createdAt", upload.createdAt),
                    date("admin.uploads.detail.updatedAt", upload.updatedAt)});
}

// The address of the image is shown as text to be copied; the image itself is not drawn.
View result(const V2UploadResultInfo& result) {
    return Section("admin.uploads.detail.resultSection",
                   {LabeledContent("admin.uploads.detail.projectId", result.projectId),
                    when(result.imageUrl.has_value(), [&] { return SelectableText(*result.imageUrl).font(Caption); })});
}

View failure(const V2UploadErrorInfo& error) {
    // A missing stack and an empty one are treated alike: neither gets a line.
    const QString stack = error.stack.value_or(QString());
    return Section("admin.uploads.detail.errorSection",
                   {Text(error.message).foreground(AdminColor::red()),
                    when(!stack.isEmpty(), [&] { return Text(stack).font(Caption2).foreground(quiet()); })});
}

// The map yields its members sorted by key, so the text has the same order each time, whatever
// order the backend used.
View payload(const std::map<QString, JSONValue>& project) {
    std::vector<Value::Member> members;
    for (const auto& [key, value] : project)
        members.push_back({key, value});
    const QByteArray text = writeJSON(Value::object(members), JSONStyle::pretty);
    return Section("admin.uploads.detail.payloadSection", {SelectableText(QString::fromUtf8(text)).font(Caption)});
}

// Retry is offered for a failed upload only, refresh for every status. The buttons hold the model
// themselves, as they are pressed long after this function has returned.
View actions(const Ref<AdminUploadDetailViewModel>& model, V2UploadStatus status) {
    const View retry = when(status == V2UploadStatus::failed,
                            [&] { return Button("admin.uploads.action.retry", [model] { return model->retry(); }); });
    return Section(View(), {Button("button.refresh", [model] { return model->load(); }), retry});
}

} // namespace

// The title is the name of the file, or the id if there is no file or its name is empty. With a
// file named a.zip the row is titled a.zip and the id becomes a caption; without it the id is the
// title and is not repeated below.
View AdminUploadRowView(const AdminProjectsAPI::UploadsListItem& upload) {
    const QString name = upload.file ? upload.file->originalName : QString();
    AdminRow row{.title = name.isEmpty() ? upload.id : name,
                 .chips = {StatusChip(title(upload.status), color(upload.status))}};
    if (upload.kind) row.chips.push_back(Text(rawValue(*upload.kind)).font(Caption2).foreground(quiet()).frame({}, 22));
    if (upload.createdAt)
        row.captions << format(localized("admin.uploads.createdAt"),
                               {dateTimeText(*upload.createdAt, DateStyle::Medium)});
    if (!name.isEmpty()) row.captions << upload.id;
    // The id is copied, since the reference to the upload may be gone by the time the link is
    // followed.
    return NavigationLink(row, [id = upload.id] { return AdminUploadDetailView{id}; });
}

// The tile only changes the filter. Whoever shows it must watch the value and reload, as the
// bodies of both list screens do.
FilterTile uploadStatusTile(Published<AdminUploadStatusFilter>& status) {
    return filterTile("admin.uploads.filter.title", status, adminOptions<AdminUploadStatusFilter>(),
                      AdminUploadStatusFilter::all);
}

// A changed status and a pull both load the list from its start, while appearing calls reload.
View AdminUploadsView::body(const Ref<State>& s) const {
    const Ref<AdminUploadsViewModel> model = s->model;
    const auto reload = [model] { return model->load(true); };
    const View list =
        List({AdminFiltersSection("admin.uploads.filtersSection", {uploadStatusTile(model->statusFilter)}),
              Section("admin.uploads.listSection",
                      {PagedRows(model->items.get(), model->paging("admin.uploads.empty", u"tray.full"_s),
                                 AdminUploadRowView)})});
    return adminScreenChrome(list, localized("admin.modules.uploads"))
        .onChange(model->statusFilter, reload)
        .refreshable(reload)
        .task([model] { return model->reload(); })
        .alert("error.title", model->errorMessage);
}

View AdminUploadDetailView::body(const Ref<State>& s) const {
    const Ref<AdminUploadDetailViewModel> model = s->model;
    const auto load = [model] { return model->load(); };
    Views sections;
    // Details that are there win over the loading flag, so the spinner shows only while nothing
    // has come yet. If the first load fails, the list stays empty and the alert tells why.
    if (const auto& upload = model->details.get()) {
        sections = {status(*upload), when(upload->result.has_value(), [&] { return result(*upload->result); }),
                    when(upload->error.has_value(), [&] { return failure(*upload->error); }),
                    when(upload->project.has_value(), [&] { return payload(*upload->project); }),
                    actions(model, upload->status)};
    } else if (model->isLoading) {
        sections = {Section(View(), {ProgressView()})};
    }
    // Read again because the name above ends with its if. The status is handed on only once there
    // are details.
    const auto& upload = model->details.get();
    const View screen = adminScreenChrome(List(std::move(sections)), localized("admin.uploads.detail.title"));
    return tellingList(screen, upload ? std::optional(AnyValue(upload->status)) : std::nullopt)
        .refreshable(load)
        .task(load)
        .alert("error.title", model->errorMessage);
}
