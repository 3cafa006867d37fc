/*
 * Edits one feed layout, new or existing, in a form whose sections bind to a single payload in
 * State. Saving passes two gates: save() stops at a changed project type, submitChecked() at
 * issues found by the model, and submit() then creates or updates. A stop returns false and sets
 * the published value behind a confirmation dialog. The dialog's button enters the chain again one
 * step further on through submitAndClose(), which closes the sheet on success.
 */
#include "Vantile/console/feed/AdminFeedConfigEditorSheet.h"

#include "Vantile/admin/AdminContextStore.h"
#include "Vantile/console/AdminFilters.h"
#include "Vantile/console/AdminLookups.h"
#include "Vantile/console/AdminParts.h"
#include "Vantile/console/AdminPickerSheet.h"
#include "Vantile/console/feed/AdminFeedLayoutRowEditor.h"
#include "platform/foundation/Localized.h"

using namespace Qt::StringLiterals;

namespace {

using State = AdminFeedConfigEditorSheet::State;
using Payload = AdminFeedConfigEditorPayload;
using Item = AdminFeedLayoutEditorItem;

// Id of the last line of the validation answer, which body() scrolls to when the issues change.
constexpr int endOfAnswer = 1;

View basics(const Binding<Payload>& form) {
    return Section(
        "admin.feedConfigs.editor.mainSection",
        {TextField("admin.feedConfigs.editor.name", form[&Payload::name]),
         TextField("admin.feedConfigs.editor.lang", form[&Payload::lang]),
         Picker("admin.feedConfigs.editor.projectType", form[&Payload::projectType], adminOptions<V2ProjectType>())});
}

View flags(const Binding<Payload>& form) {
    return Section("admin.feedConfigs.editor.flagsSection",
                   {Toggle("admin.feedConfigs.editor.isActive", form[&Payload::isActive]),
                    Toggle("admin.feedConfigs.editor.main", form[&Payload::main]),
                    Toggle("admin.feedConfigs.editor.test", form[&Payload::test])});
}

View layout(const Ref<State>& s) {
    const auto items = s->layoutItems();
    const auto add = [items] {
        auto all = items.get();
        all.emplace_back();
        items.set(all);
    };
    const View rows = ForEach(items.get(), [s, items](const Item& item) {
        // Holds the row's id and not its place, so it still hits the right row after others were
        // moved or removed.
        const Action remove = [s, id = item.id] { s->remove(id); };
        return View(AdminFeedLayoutRowEditor{items.element(item.id, item), [s, id = item.id] { s->pickerRow = id; },
                                             remove, [s, id = item.id](int way) { s->move(id, way); }})
            .onDelete(remove);
    });
    const View none = Text("admin.feedConfigs.editor.layoutEmpty").foreground(UIColor::named(u"secondaryLabel"_s));
    return Section("admin.feedConfigs.editor.layoutSection",
                   {items.get().empty() ? none : rows, Button("admin.feedConfigs.editor.addItem", add)});
}

View validation(const Ref<State>& s) {
    // The list of issues holds plain texts, so good news is told from bad by comparing with this
    // one. validate() must use the same key, or the line turns orange.
    const QString noIssues = localized("admin.feedConfigs.validation.noIssues");
    Views lines;
    for (const QString& issue : s->validationIssues.get())
        lines.push_back(Note(issue, issue == noIssues ? AdminColor::green() : AdminColor::orange()));
    if (!lines.empty()) lines.back() = lines.back().id(endOfAnswer);
    return when(!lines.empty(), [&] { return Section("admin.feedConfigs.editor.validationSection", lines); });
}

// Rows know their tags by the id, not by the number.
Task<AdminPickerEntries> tagEntries(Task<std::vector<V2Tag>> lookup) {
    AdminPickerEntries entries;
    for (const V2Tag& tag : co_await std::move(lookup)) {
        entries.push_back(pickerEntry(tag));
        // The chosen ids go into the row as they are, and the model's validate() later compares
        // them with tag.id.
        entries.back().id = tag.id;
    }
    co_return entries;
}

View entityPicker(const Ref<State>& s, const QString& rowId) {
    const Binding<Item> row = s->layoutItems().element(rowId, Item());
    const Item item = row.get();
    AdminPicker picker{.title = "admin.feedConfigs.picker.title", .isMultiple = item.isMultiple()};
    picker.search = [type = item.type, projectType = s->payload->projectType,
                     lang = s->payload->lang](const QString& query) {
        return type == AdminFeedConfigsAPI::ContentType::tag ? tagEntries(searchTags(query, projectType, lang))
                                                             : pickerEntries(searchGalleries(query, projectType, lang));
    };
    // Each mode reads and writes its own field, so a choice made in the other mode survives.
    if (item.isMultiple()) {
        picker.selected = item.normalizedSelectedIds();
        picker.apply = [row](const std::vector<QString>& ids) { row[&Item::selectedIds].set(ids); };
    } else {
        picker.selected = {item.selectedId};
        picker.apply = [row](const std::vector<QString>& ids) { row[&Item::selectedId].set(ids.front()); };
    }
    return AdminPickerSheet(std::move(picker));
}

} // namespace

// The payload is filled from the member config, which works because State declares config before
// payload. A new layout takes the project type selected in the console and otherwise the defaults,
// such as the language en.
State::State(const AdminFeedConfigEditorSheet& sheet)
    : model(sheet.model)
    , config(sheet.config)
    , payload(config ? editorPayload(*config)
                     : Payload{.projectType = AdminContextStore::shared()->selectedProjectType}) {}

Binding<std::vector<Item>> State::layoutItems() {
    return Binding<Payload>(payload)[&Payload::contentLayout];
}

// Goes by the row's own id, since layoutId can be typed over and may occur twice.
void State::remove(const QString& rowId) {
    payload.modify(
        [&](Payload& form) { std::erase_if(form.contentLayout, [&](const Item& row) { return row.id == rowId; }); });
}

// Swaps two rows and does not shift those between: in A, B, C, moving A by 2 gives C, B, A. Moving
// C by 1 would lead to place 3 of 3 rows, so nothing changes.
void State::move(const QString& rowId, int way) {
    std::vector<Item> rows = payload->contentLayout;
    const auto place = std::ranges::find(rows, rowId, &Item::id) - rows.begin();
    // Whoever drags farther meets rows of the form that are none of the feed.
    if (place + way < 0 || std::cmp_greater_equal(place + way, rows.size())) return;
    std::swap(rows[std::size_t(place)], rows[std::size_t(place + way)]);
    layoutItems().set(rows);
}

// A config without a project type counts as template_, just as in editorPayload(); otherwise an
// untouched form would seem changed. A new layout has nothing to differ from.
bool State::projectTypeChanged() const {
    return config && payload->projectType != config->projectType.value_or(V2ProjectType::template_);
}

Task<bool> State::save() {
    const Ref alive(this);
    if (projectTypeChanged()) {
        showProjectTypeChangeConfirm = true;
        co_return false;
    }
    co_return co_await submitChecked();
}

Task<bool> State::submitChecked() {
    // The coroutine itself has just a bare this. The Ref keeps State alive while the answer is
    // awaited, even if the sheet goes away.
    const Ref alive(this);
    isSubmitting = true;
    QStringList issues;
    try {
        issues = co_await model->validate(payload);
    } catch (const Error&) {
        // Whoever can't be asked can't take the layout either, and says so.
    }
    // Lowered before both ways out: submit() raises it again itself, and a form that waits for an
    // answer to its question must not look busy.
    isSubmitting = false;
    if (issues.isEmpty()) co_return co_await submit();
    validationIssues = issues;
    // Setting this opens the second dialog, with one issue on each line above the question.
    issuesToAccept = issues.join(u'\n');
    co_return false;
}

Task<bool> State::submit() {
    const Ref alive(this);
    isSubmitting = true;
    model->errorMessage = model->statusMessage = std::nullopt;
    // Passes the config as it was when the sheet opened, so the model can set it against the
    // edited payload.
    const bool isDone = config ? co_await model->update(*config, payload) : co_await model->create(payload);
    isSubmitting = false;
    co_return isDone;
}

// After the question about the project type isChecked is false, so validation still runs and may
// open the second dialog while the sheet stays. After that one it is true, and the same issues
// aren't asked about again.
Task<> State::submitAndClose(bool isChecked, SharedAction close) {
    const Ref alive(this);
    if (co_await (isChecked ? submit() : submitChecked())) close();
}

Task<> State::validate() {
    const Ref alive(this);
    model->errorMessage = std::nullopt;
    // Clears the old answer, so it does not stand there as if it were the new one while the
    // request runs.
    validationIssues = QStringList();
    QStringList issues;
    try {
        issues = co_await model->validate(payload);
        if (issues.isEmpty()) issues << localized("admin.feedConfigs.validation.noIssues");
    } catch (const Error& error) {
        // Here a failed check is itself the answer and is shown, while submitChecked() goes on to
        // save.
        issues << adminErrorMessage(error);
    }
    validationIssues = issues;
}

View AdminFeedConfigEditorSheet::body(const Ref<State>& s) const {
    const Binding<Payload> form(s->payload);
    const View warning = when(s->projectTypeChanged(), [] {
        return Section(View(), {Note("admin.feedConfigs.editor.projectTypeChangeWarning", AdminColor::orange())});
    });
    // Makes the builder of a dialog's button. Its inner function takes whatever arguments come,
    // because one dialog hangs on a bool and the other on an optional text.
    const auto confirmed = [s, close = env().dismiss](bool isChecked) {
        return [=](const auto&...) {
            return Views{
                Button("button.ok", [=] { return s->submitAndClose(isChecked, close); }, ButtonRole::destructive)};
        };
    };
    const QString question =
        s->issuesToAccept.get().value_or(QString()) + u"\n\n"_s + localized("admin.feedConfigs.validation.saveAnyway");
    // Saving needs a name that isn't blank, the same rule by which the model refuses a payload.
    // The language is checked later, by the model.
    return FormSheet(
               config ? "admin.feedConfigs.editor.updateTitle" : "admin.feedConfigs.editor.createTitle",
               !s->payload->name.trimmed().isEmpty(), [s] { return s->save(); },
               {basics(form), warning, flags(form), layout(s),
                Section(View(), {Button("admin.feedConfigs.editor.validate", [s] { return s->validate(); })}),
                validation(s)},
               AnyValue(s->payload.get()), s->isSubmitting)
        .scrollProxy(s->scroll)
        .onChange(s->validationIssues.get(), [s] { s->scroll.scrollTo(endOfAnswer, Center, true); })
        .sheet(s->pickerRow, [s](const QString& rowId) { return entityPicker(s, rowId); })
        .confirmationDialog(localized("admin.feedConfigs.editor.projectTypeChangeConfirm"),
                            s->showProjectTypeChangeConfirm, confirmed(false))
        .confirmationDialog(question, s->issuesToAccept, confirmed(true));
}
