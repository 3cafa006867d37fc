/*
 * Edits a gallery, new or existing, in a form whose State holds a payload. Sections bind straight
 * to fields of that payload, except the threshold and the translations, which are edited as text
 * and rows beside it and joined in makePayload. Saving goes through submit, which stops at a
 * confirmation if the project type has changed; agreeing leads through submitConfirmed back into
 * submit. Tags and projects are kept as identifiers, and two caches filled by tasks and pickers
 * supply what to show for them.
 */
#include "Vantile/console/galleries/AdminGalleryEditorSheet.h"

#include "Vantile/admin/trimmedNonEmpty.h"
#include "Vantile/console/AdminFilters.h"
#include "Vantile/console/AdminLookups.h"
#include "Vantile/console/AdminTagRows.h"
#include "Vantile/console/galleries/AdminGalleryPreviewSheet.h"
#include "platform/foundation/NumberTexts.h"

using namespace Qt::StringLiterals;

namespace {

using State = AdminGalleryEditorSheet::State;
using Payload = AdminGalleryEditorPayload;
using Tags = std::vector<qint64> Payload::*;

// What the server takes if nobody says.
constexpr double usualThreshold = 0.05;

View mainSection(const Binding<Payload>& form) {
    return Section(
        "admin.galleries.editor.mainSection",
        {Picker("admin.galleries.editor.projectType", form[&Payload::projectType], adminOptions<V2ProjectType>()),
         TextField("admin.galleries.editor.name", form[&Payload::name]),
         TextField("admin.galleries.editor.emoji", form[&Payload::emoji])});
}

View visibility(const Binding<Payload>& form) {
    return Section("admin.galleries.editor.visibilitySection",
                   {Toggle("admin.galleries.editor.pin", form[&Payload::pin]),
                    Toggle("admin.galleries.editor.published", form[&Payload::published]),
                    Toggle("admin.galleries.editor.test", form[&Payload::test]),
                    Toggle("admin.galleries.editor.favorite", form[&Payload::favorite]),
                    TextField("admin.galleries.editor.author", form[&Payload::author]),
                    TextField("admin.galleries.editor.authorUrl", form[&Payload::authorUrl])});
}

// Serves both tag lists: the member pointer says which list of the form is shown and changed, and
// picker is the flag that opens the sheet for that same list. Passing a list with the other one's
// flag would open the wrong picker.
View tagRows(const Ref<State>& s, Tags list, Published<bool>& picker) {
    const Binding<std::vector<qint64>> tags = Binding<Payload>(s->form)[list];
    const Binding<bool> isOpen(picker);
    return AdminTagRows(
        tags.get(), s->selectedTagsByIdentifier, [isOpen] { isOpen.set(true); },
        [tags](qint64 identifier) {
            // The list is copied, shortened and set back whole, so the change passes through the
            // binding in one step.
            std::vector<qint64> left = tags.get();
            std::erase(left, identifier);
            tags.set(left);
        });
}

View projectRows(const Ref<State>& s) {
    const Binding<std::vector<QString>> all = Binding<Payload>(s->form)[&Payload::projectIds];
    // Captures by value, because the remove button inside outlives this call.
    const auto row = [s, all](const QString& id) {
        const auto known = s->projectsById->find(id);
        // Until resolveProjects has found a project, or if it cannot, the id stands in for its
        // title and the row can still be removed.
        const AdminPickerEntry entry =
            known == s->projectsById->end() ? AdminPickerEntry{id, id, {}} : pickerEntry(known->second);
        return HStack({AdminPickerLines(entry), AdminRemoveButton([all, id] {
                           std::vector<QString> left = all.get();
                           std::erase(left, id);
                           all.set(left);
                       })});
    };
    const View choose = Button("admin.feedConfigs.editor.pickEntity", [s] { s->showProjectPicker = true; });
    const View chosen =
        when(!all.get().empty(), [&] { return ForEach(all.get(), [](const QString& id) { return id; }, row); });
    return Group({chosen, choose});
}

View filters(const Ref<State>& s) {
    const Binding<Payload> form(s->form);
    Views rows{
        Picker("admin.galleries.editor.filterMode", form[&Payload::filterMode], adminOptions<V2GalleryFilterMode>())};
    // Switching the mode swaps the rows and leaves the form's fields alone, so going back brings
    // the earlier choice up again.
    if (s->form->filterMode == V2GalleryFilterMode::vector) {
        // Tells the threshold that the typed text amounts to, not the one in the form, which stays
        // as it was at opening. The text "0,3" shows 0.30; a text that gives no number shows 0.05.
        const QString threshold = fixed(s->similarityThreshold().value_or(usualThreshold), 2);
        rows.push_back(TextField("admin.galleries.editor.vectorQuery", form[&Payload::vectorQuery]));
        rows.push_back(TextField("admin.galleries.editor.similarityThreshold", s->similarityThresholdText));
        rows.push_back(Note(format(localized("admin.galleries.editor.effectiveThreshold"), {threshold})));
    } else {
        rows.push_back(Note("admin.galleries.editor.filterTags"));
        rows.push_back(tagRows(s, &Payload::filterTags, s->showFilterTagPicker));
        rows.push_back(Note("admin.galleries.editor.combineTags"));
        rows.push_back(tagRows(s, &Payload::combineTags, s->showCombineTagPicker));
        rows.push_back(Note("admin.galleries.editor.projectIds"));
        rows.push_back(projectRows(s));
    }
    // A warning, not a bar to saving: validationKey does not ask for a rule.
    if (!s->form->hasRule()) rows.push_back(Note("admin.galleries.editor.noRule", AdminColor::orange()));
    rows.push_back(
        Picker("admin.galleries.editor.projectSort", form[&Payload::projectSort], adminOptions<V2SortType>()));
    return Section("admin.galleries.editor.filterSection", std::move(rows));
}

View time(const Binding<Payload>& form) {
    Views rows{Picker("admin.galleries.editor.timeFilter", form[&Payload::timeFilter], adminOptions<V2TimeFilter>())};
    // The pickers may be set in either order, since the request sorts the two dates.
    if (form.get().timeFilter == V2TimeFilter::custom) {
        rows.push_back(DatePicker("admin.galleries.editor.dateFrom", form[&Payload::dateFrom]));
        rows.push_back(DatePicker("admin.galleries.editor.dateTo", form[&Payload::dateTo]));
    }
    return Section("admin.galleries.editor.timeSection", std::move(rows));
}

View translations(const Ref<State>& s) {
    const View add = Button("admin.galleries.editor.addTranslation", [s] {
        s->translationRows.modify([](AdminTranslationFields& rows) { rows.push_back(makeTranslationField()); });
    });
    return Section(
        "admin.galleries.editor.translationsSection",
        {AdminTranslationRows(s->translationRows, "admin.galleries.editor.lang",
                              "admin.galleries.editor.translationValue", "admin.galleries.editor.noTranslations"),
         add});
}

// Returns a builder, not a view, so the project type and the list are read when the sheet is built
// and not when the body is. The title is kept as a bare pointer and has to outlive the builder, as
// the literals passed below do.
std::function<View()> tagPicker(const Ref<State>& s, const char* title, Tags list) {
    return [=] {
        return AdminTagPickerSheet(title, s->form->projectType, s->form.get().*list, s->selectedTagsByIdentifier,
                                   [=](const std::vector<qint64>& identifiers, const std::vector<V2Tag>& tags) {
                                       // The choice replaces the whole list. The tags themselves
                                       // come with it and go into the cache, so the new rows need
                                       // no further request.
                                       s->form.modify([&](Payload& form) { form.*list = identifiers; });
                                       s->applyResolvedTags(tags);
                                   });
    };
}

} // namespace

// The form's initializer reads the gallery member, so gallery has to be declared before form in
// the class; members are initialized in the order of declaration.
State::State(const AdminGalleryEditorSheet& sheet)
    : gallery(sheet.gallery)
    , model(sheet.model)
    , form(gallery ? Payload::of(*gallery) : Payload::empty(sheet.defaultProjectType)) {
    const auto threshold = form->similarityThreshold;
    // The text is read back on saving, so it must not be rounded: two fixed decimals would turn
    // 0.125 into another number without anybody touching it. With no threshold the text stays
    // empty.
    if (threshold) similarityThresholdText = shortest(*threshold);
    // A new gallery starts with one row for English, an existing one with a row set made from its
    // translations.
    translationRows =
        gallery ? translationFields(gallery->translationsMap) : AdminTranslationFields{makeTranslationField(u"en"_s)};
}

// For a new gallery this is whatever the form says now, so its type can never differ from itself
// and there is nothing to confirm.
V2ProjectType State::existingProjectType() const {
    return gallery ? gallery->projectType.value_or(V2ProjectType::template_) : form->projectType;
}

// A decimal comma is taken like a point: " 0,25 " becomes "0.25" and then 0.25. No value means
// that the text gives no number.
std::optional<double> State::similarityThreshold() const {
    return numberFromText(similarityThresholdText->trimmed().replace(u',', u'.'));
}

// The form's own threshold and translations are those from opening and may be out of date.
// Whatever leaves the sheet, to be saved or previewed, has to come from here and not from the form
// directly.
Payload State::makePayload() const {
    Payload payload = form;
    payload.similarityThreshold = similarityThreshold();
    payload.translations = translationsFrom(translationRows);
    return payload;
}

// Asks once for the tags of both lists, without asking twice for a tag that is in both: 1, 2 and
// 2, 3 give 1, 2, 3. The identifiers are gathered before the wait, so changes to the form
// meanwhile do not disturb the request.
Task<> State::resolveSelectedTags() {
    const Ref alive(this);
    std::vector<qint64> identifiers = form->filterTags;
    for (const qint64 identifier : form->combineTags) {
        if (std::ranges::count(identifiers, identifier) == 0) identifiers.push_back(identifier);
    }
    try {
        applyResolvedTags(
            co_await fetchTags(identifiers, form->projectType, Locale::current().languageCodeOrDefault()));
    } catch (const Error&) {
        // The picker asks again.
    }
}

// Asks just for projects not yet in the cache. It runs again when the ids change, so an id that
// could not be found is asked for again then.
Task<> State::resolveProjects() {
    const Ref alive(this);
    std::vector<QString> missing;
    std::ranges::copy_if(form->projectIds, std::back_inserter(missing),
                         [this](const QString& id) { return !projectsById->contains(id); });
    try {
        const std::vector<V2Project> found = co_await fetchProjects(missing);
        // Adds to what is known instead of replacing it, so runs that overlap do not wipe out each
        // other's results.
        projectsById.modify([&](auto& known) {
            for (const V2Project& project : found)
                known[project.id] = project;
        });
    } catch (const Error&) {
        // They are told by their ids.
    }
}

// Nothing is dropped from the cache here, so a tag taken off a list keeps its entry for the other
// list or for a later return.
void State::applyResolvedTags(const std::vector<V2Tag>& tags) {
    selectedTagsByIdentifier.modify([&](AdminTagCache& known) {
        for (const V2Tag& tag : tags)
            known[tag.identifier] = tag;
    });
}

// The result says whether the gallery was saved. Raising the confirmation counts as not saved, so
// false comes back although nothing failed.
Task<bool> State::submit(bool confirmed) {
    const Ref alive(this);
    if (!confirmed && projectTypeChanged()) {
        showProjectTypeChangeConfirm = true;
        co_return false;
    }
    // The update gets the gallery as it was at opening, which the model needs to tell old values
    // from new ones.
    co_return co_await (gallery ? model->update(*gallery, makePayload()) : model->create(makePayload()));
}

// The way in from the confirmation, which does not pass through the form's own save action. So it
// sets the submitting flag and closes the sheet itself. On failure the sheet stays, with what was
// typed.
Task<> State::submitConfirmed(SharedAction close) {
    const Ref alive(this);
    isSubmitting = true;
    // True skips the question; false would raise the same confirmation again and never save.
    const bool isDone = co_await submit(true);
    isSubmitting = false;
    if (isDone) close();
}

View AdminGalleryEditorSheet::body(const Ref<State>& s) const {
    const Binding<Payload> form(s->form);
    const View warning = when(s->projectTypeChanged(), [] {
        return Section(View(), {Note("admin.galleries.editor.projectTypeChangeWarning", AdminColor::orange())});
    });
    const View preview = Section(
        "admin.galleries.editor.previewSection",
        {Button("admin.galleries.editor.openPreview", [s] { s->showPreview = true; }).disabled(!s->form->hasRule())});
    // The tuple covers everything that can be typed. The threshold text and the translation rows
    // live outside the form, so the form alone would not show a change to them.
    const View sheet = FormSheet(
        gallery ? "admin.galleries.editor.updateTitle" : "admin.galleries.editor.createTitle",
        trimmedNonEmpty(s->form->name).has_value(), [s] { return s->submit(false); },
        {mainSection(form), warning, visibility(form), filters(s), time(form), preview, translations(s)},
        AnyValue(std::tuple(s->form.get(), s->similarityThresholdText.get(), s->translationRows.get())),
        s->isSubmitting);
    // The dismiss action is fetched while the body is built and carried into the button, which
    // hands it to submitConfirmed.
    const auto agree = [s, close = env().dismiss] {
        return Views{Button("button.ok", [s, close] { return s->submitConfirmed(close); }, ButtonRole::destructive)};
    };
    // The picker writes into the form's ids through the binding. That alters the value the second
    // task is tied to, which is how newly picked projects get their titles.
    const auto projects = [s] {
        return AdminProjectPickerSheet(s->form->projectType, Binding<Payload>(s->form)[&Payload::projectIds]);
    };
    // The tag task has no value to follow, as later choices bring their tags along from the
    // picker. The preview receives a payload made at that moment, with the typed threshold in it.
    return sheet.task([s] { return s->resolveSelectedTags(); })
        .task(AnyValue(s->form->projectIds), [s] { return s->resolveProjects(); })
        .confirmationDialog(localized("admin.galleries.editor.projectTypeChangeConfirm"),
                            s->showProjectTypeChangeConfirm, agree)
        .sheet(s->showFilterTagPicker, tagPicker(s, "admin.galleries.editor.filterTags", &Payload::filterTags))
        .sheet(s->showCombineTagPicker, tagPicker(s, "admin.galleries.editor.combineTags", &Payload::combineTags))
        .sheet(s->showProjectPicker, projects)
        .sheet(s->showPreview, [s] { return AdminGalleryPreviewSheet{s->makePayload()}; });
}
