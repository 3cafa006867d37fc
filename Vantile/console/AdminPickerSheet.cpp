/*
 * Finds records by search in a sheet and lets one or several be chosen; tags, projects and
 * galleries differ only in the AdminPicker that is filled in for them. When the sheet appears, its
 * State first looks up chosen ids it has no entry for, then searches. What each lookup brings is
 * remembered, so a chosen row can still be drawn when a later search does not return it. Several
 * choices gather in `selected` until they are applied, while a single one is handed over by its
 * row, which then closes the sheet. Lookups may overlap, and a counter decides whose result is
 * shown.
 */
#include "Vantile/console/AdminPickerSheet.h"

#include "Vantile/backend/TemplatesAPIError.h"
#include "Vantile/console/AdminLookups.h"
#include "Vantile/console/AdminParts.h"
#include "Vantile/console/AdminProjectThumbnailView.h"
#include "Vantile/console/AdminTitles.h"
#include "platform/foundation/Format.h"
#include "platform/foundation/Locale.h"
#include "platform/foundation/Localized.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr double pauseInTyping = 0.25;

// The sheet itself is a plain value. What changes lives in State, which keeps its own copy of the
// picker for use while lookups are waiting.
struct Sheet {
    AdminPicker picker;

    struct State : ObservableObject {
        // `picker` has to be declared before `selected`, which is initialised from it.
        explicit State(const Sheet& sheet)
            : picker(sheet.picker)
            , selected(picker.selected) {
            // Entries that came with the picker count as looked up, so begin() does not resolve
            // them.
            remember(picker.known);
        }

        const AdminPicker picker;
        Published<QString> query;
        Published<AdminPickerEntries> entries;
        Published<std::vector<QString>> selected;
        // What was chosen when the list was last put together: rows keep their place while they are pressed.
        Published<std::vector<QString>> chosenBefore;
        Published<bool> isLoading = false;
        Published<std::optional<QString>> errorMessage;

        Task<> begin();
        Task<> search();
        Task<> searchAfterPause();
        Task<bool> apply() {
            picker.apply(selected);
            co_return true;
        }
        // The order of `selected` is the order of choosing, and it is handed to the picker that
        // way.
        void toggle(const QString& id);
        bool isSelected(const QString& id) const { return std::ranges::count(selected.get(), id) > 0; }
        AdminPickerEntry entry(const QString& id) const;

    private:
        void remember(const AdminPickerEntries& seen) {
            for (const AdminPickerEntry& each : seen)
                known[each.id] = each;
        }
        AdminPickerEntries ordered(const AdminPickerEntries& found) const;

        // Grows with each lookup and is never emptied while the state lives.
        std::map<QString, AdminPickerEntry> known;
        bool hasBegun = false;
        // Only the newest search changes what is seen.
        unsigned searches = 0;
    };

    View body(const Ref<State>& s) const;
    View row(const Ref<State>& s, const AdminPickerEntry& entry) const;
};

// Runs its body once, even if the sheet's task is started again, so a second start neither
// resolves nor searches anew.
Task<> Sheet::State::begin() {
    const Ref alive(this);
    if (std::exchange(hasBegun, true)) co_return;
    std::vector<QString> missing;
    std::ranges::copy_if(selected.get(), std::back_inserter(missing),
                         [this](const QString& id) { return !known.contains(id); });
    // This must come before the first search: ordered() leaves out chosen ids that have no entry
    // yet.
    if (picker.resolve && !missing.empty()) {
        try {
            remember(co_await picker.resolve(missing));
        } catch (const Error&) {
            // They stay chosen under their ids.
        }
    }
    co_await search();
}

// Each keystroke takes a new number, and after the pause only the holder of the newest goes on.
// Typing twice within 0.25 seconds may give 2 and 3: the first wakes, finds 3 and stops, and the
// second searches. Raising the counter also outdates a search already on its way, so its answer to
// the older text is dropped.
Task<> Sheet::State::searchAfterPause() {
    const Ref alive(this);
    const unsigned number = ++searches;
    co_await Task<>::sleepQuietly(pauseInTyping);
    if (number == searches) co_await search();
}

// Asks the picker for the query as it stands now. `alive` holds the state while the answer is
// awaited, as the sheet may be gone by then.
Task<> Sheet::State::search() {
    const Ref alive(this);
    const unsigned number = ++searches;
    isLoading = true;
    errorMessage = std::nullopt;
    // Taken before the wait, so that rows pressed while the search runs do not move when its
    // result comes in.
    chosenBefore = selected;
    std::optional<AdminPickerEntries> found;
    std::optional<QString> message;
    try {
        found = co_await picker.search(query);
    } catch (const Error& error) {
        // A cancelled search has no message, and the list stays as it was.
        if (!isCancellation(error)) message = adminErrorMessage(error);
    }
    // Leaves isLoading alone, because it now belongs to the newer search.
    if (number != searches) co_return;
    if (found) {
        // Has to come before any later ordered() or entry() that needs these records, since both
        // read from `known`.
        remember(*found);
        entries = ordered(*found);
    } else if (picker.isLive && message) {
        // After a failure a live list keeps only the chosen entries, as the old results would not
        // match the new query. A list that is not live keeps its old entries, with the message
        // below.
        entries = ordered({});
    }
    errorMessage = message;
    isLoading = false;
}

// An id without an entry gets the same text as title and caption, such as #12 for a tag, and
// AdminPickerLines then shows it once.
AdminPickerEntry Sheet::State::entry(const QString& id) const {
    const auto found = known.find(id);
    return found != known.end() ? found->second
                                : AdminPickerEntry{id, picker.unknownSign + id, picker.unknownSign + id};
}

// What is chosen comes first, also when the search did not find it.
AdminPickerEntries Sheet::State::ordered(const AdminPickerEntries& found) const {
    // Only a live list is rearranged; otherwise the order of the search stands.
    if (!picker.isLive) return found;
    AdminPickerEntries all;
    // Skips an id that is already in the list: with 7 and 3 chosen and 3 and 5 found, the result
    // is 7, 3, 5.
    const auto add = [&](const AdminPickerEntry& next) {
        if (std::ranges::none_of(all, [&](const auto& each) { return each.id == next.id; })) all.push_back(next);
    };
    for (const QString& id : chosenBefore.get()) {
        if (known.contains(id)) add(known.at(id));
    }
    for (const AdminPickerEntry& each : found)
        add(each);
    return all;
}

// Changes a copy and assigns it once. `chosenBefore` is left alone, so a row taken out of the
// choice stays in view, unmarked, until the next search.
void Sheet::State::toggle(const QString& id) {
    std::vector<QString> next = selected;
    const auto place = std::ranges::find(next, id);
    if (place == next.end()) {
        next.push_back(id);
    } else {
        next.erase(place);
    }
    selected = next;
}

// A project of unknown size has the ratio 0.75, and 56 × 0.75 is 42, just the narrowest width
// allowed here. A square one gets 56.
View picture(const V2Project& project) {
    return AdminProjectThumbnailView{
        .project = project, .height = 56, .narrowest = 42, .widest = 60, .radius = 8, .signSize = 14};
}

} // namespace

// The caption is left out when it is empty or says the same as the title, as for a tag without a
// name.
View AdminPickerLines(const AdminPickerEntry& entry) {
    const View texts = VStack(Leading, 2,
                              {Text(entry.title).lineLimit(1).foreground(UIColor::named(u"label"_s)),
                               when(!entry.caption.isEmpty() && entry.caption != entry.title, [&] {
                                   return Text(entry.caption)
                                       .font(Caption)
                                       .lineLimit(1)
                                       .truncation(NSLineBreakMode::byTruncatingMiddle)
                                       .foreground(UIColor::named(u"secondaryLabel"_s));
                               })});
    const View label = entry.picture ? HStack(12, {picture(*entry.picture), texts}) : texts;
    return label.fillWidth(Leading).listRowInsets({7, 16, 7, 16});
}

namespace {

View Sheet::row(const Ref<State>& s, const AdminPickerEntry& entry) const {
    const bool isSelected = s->isSelected(entry.id);
    if (picker.isMultiple) {
        return AdminSelectableRow(isSelected, AdminPickerLines(entry), [s, id = entry.id] { s->toggle(id); });
    }
    const View mark = when(isSelected, [] { return Symbol(u"checkmark"_s).foreground(AdminColor::blue()); });
    // The choice goes straight to the picker, past `selected`. Callback, id and dismissal are
    // copied into the action, so it does not need this Sheet value later.
    return Button(HStack(12, {AdminPickerLines(entry), mark}),
                  [apply = picker.apply, id = entry.id, close = env().dismiss] {
                      apply({id});
                      close();
                  });
}

View Sheet::body(const Ref<State>& s) const {
    const UIColor quiet = UIColor::named(u"secondaryLabel"_s);
    Views sections{Section(View(), {SearchField(s->query, picker.prompt, [s] { return s->search(); })
                                        .listRowInsets({})
                                        .listRowHeight(0)
                                        .listRowBackground(UIColor::clear())})};
    const QString count = s->selected->empty() ? QString()
                                               : format(localized("admin.projects.upload.tagsSelectedCount"),
                                                        {QString::number(s->selected->size())});
    // Goes by the choice at the last search, not the present one. Otherwise the section would come
    // and go, and shift the rows below, at the first and last press.
    const bool hasChosen = picker.isLive && !s->chosenBefore->empty();
    if (hasChosen) {
        const auto chosen = [self = *this, s](const QString& id) { return self.row(s, s->entry(id)); };
        sections.push_back(
            Section(Text(count), {ForEach(s->chosenBefore.get(), [](const QString& id) { return id; }, chosen)}));
    }
    Views results;
    // A live list keeps its former results in view during a search, and shows the ring only when
    // it has none. Other lists show the ring for each search.
    if (s->isLoading && (s->entries->empty() || !picker.isLive)) {
        results.push_back(AdminLoadingRow("title"));
    } else if (s->entries->empty()) {
        results.push_back(Text(picker.emptyText).foreground(quiet));
    } else {
        results.push_back(
            ForEach(s->entries.get(), [self = *this, s](const auto& entry) { return self.row(s, entry); }));
    }
    // The count stands in one place: above the chosen section if there is one, else beside the
    // title of the results. So the first record pressed in a fresh list is counted here.
    const View header = !picker.isLive ? View() : SectionTitle(picker.availableTitle, hasChosen ? QString() : count);
    sections.push_back(Section(header, results));
    if (s->errorMessage)
        sections.push_back(Section(View(), {Text(*s->errorMessage.get()).foreground(AdminColor::red())}));

    const std::function<Task<bool>()> apply = [s] { return s->apply(); };
    // With a single choice there is nothing to apply at the end, so the form gets no such action.
    const View sheet = FormSheet(picker.title, true, picker.isMultiple ? apply : nullptr, std::move(sections),
                                 AnyValue(s->selected.get()));
    // Without isLive nothing follows the typing; searches then come from begin() and from the
    // search field's own action.
    return (picker.isLive ? sheet.onChange(s->query.get(), [s] { return s->searchAfterPause(); }) : sheet).task([s] {
        return s->begin();
    });
}

QString language() {
    return Locale::current().languageCodeOrDefault();
}

// Keeps order and length. The ids were made with QString::number, so they turn back into the same
// numbers; text that is no number would become 0.
std::vector<qint64> numbersOf(const std::vector<QString>& ids) {
    std::vector<qint64> numbers;
    for (const QString& id : ids)
        numbers.push_back(id.toLongLong());
    return numbers;
}

using SharedTags = std::shared_ptr<AdminTagCache>;

// Remembers the tags behind the entries.
Task<AdminPickerEntries> tagEntries(SharedTags cache, Task<std::vector<V2Tag>> lookup) {
    AdminPickerEntries entries;
    for (const V2Tag& tag : co_await std::move(lookup)) {
        (*cache)[tag.identifier] = tag;
        entries.push_back(pickerEntry(tag));
    }
    co_return entries;
}

} // namespace

AdminPickerEntry pickerEntry(const V2Tag& tag) {
    return {QString::number(tag.identifier), adminDisplayTitle(tag), numberText(tag)};
}

AdminPickerEntry pickerEntry(const V2Project& project) {
    // With the file name as title the caption reads id · author. If the title had to fall back to
    // the id, only the author is left, and empty parts are removed so that no separator stands
    // alone.
    const QString title = adminDisplayTitle(project), author = project.author.value_or(QString());
    QStringList caption{title == project.id ? QString() : project.id, author};
    caption.removeAll(QString());
    return {project.id, title, caption.join(u" · "_s), project};
}

AdminPickerEntry pickerEntry(const V2Gallery& gallery) {
    // The first preview project lends its picture; a gallery without any is shown as text alone.
    const auto projects = gallery.previewProjects.value_or(std::vector<V2Project>());
    return {gallery.id, adminDisplayTitle(gallery), gallery.id,
            projects.empty() ? std::nullopt : std::optional(projects.front())};
}

View AdminPickerSheet(AdminPicker picker) {
    return Sheet{std::move(picker)};
}

View AdminTagPickerSheet(const Words& title, V2ProjectType projectType, const std::vector<qint64>& selected,
                         const AdminTagCache& known,
                         std::function<void(std::vector<qint64>, std::vector<V2Tag>)> onApply) {
    // A copy of the caller's tags, shared by the three callbacks below: search and resolve add to
    // it, and apply reads from it. The caller's own map does not change.
    const auto cache = std::make_shared<AdminTagCache>(known);
    AdminPicker picker{
        .title = title, .prompt = "admin.projects.upload.tagsSearchPlaceholder", .unknownSign = u"#"_s, .isLive = true};
    for (const qint64 identifier : selected)
        picker.selected.push_back(QString::number(identifier));
    for (const auto& [_, tag] : known)
        picker.known.push_back(pickerEntry(tag));
    picker.search = [cache, projectType](const QString& query) {
        return tagEntries(cache, searchTags(query, projectType, language()));
    };
    picker.resolve = [cache, projectType](const std::vector<QString>& ids) {
        return tagEntries(cache, fetchTags(numbersOf(ids), projectType, language()));
    };
    picker.apply = [cache, onApply = std::move(onApply)](const std::vector<QString>& ids) {
        const std::vector<qint64> identifiers = numbersOf(ids);
        std::vector<V2Tag> tags;
        // All identifiers are handed on, but only tags that are in the cache. With 4 and 9 chosen
        // and only 9 known, the caller gets two identifiers and one tag, so the two lists must not
        // be matched by position.
        for (const qint64 identifier : identifiers) {
            if (cache->contains(identifier)) tags.push_back(cache->at(identifier));
        }
        onApply(identifiers, tags);
    };
    return AdminPickerSheet(std::move(picker));
}

View AdminProjectPickerSheet(V2ProjectType projectType, const Binding<std::vector<QString>>& selectedIds) {
    return AdminPickerSheet(
        {.title = "admin.galleries.editor.projectIds",
         .availableTitle = "admin.modules.projects",
         .search = [projects = make<ProjectSearch>(projectType)](
                       const QString& query) { return pickerEntries(projects->find(query)); },
         .selected = selectedIds.get(),
         .apply = [selectedIds](const std::vector<QString>& ids) { selectedIds.set(ids); },
         .isLive = true,
         .resolve = [](const std::vector<QString>& ids) { return pickerEntries(fetchProjects(ids)); }});
}

// There is no resolve here, and the list is not live, so a chosen gallery is seen only as the mark
// on its row. `apply` may take front() because a row of a single choice hands over exactly one id.
View AdminGalleryPickerSheet(V2ProjectType projectType, const Binding<QString>& selectedId) {
    return AdminPickerSheet(
        {.title = "admin.promotions.picker.title",
         .prompt = "admin.promotions.picker.searchPlaceholder",
         .emptyText = "admin.promotions.picker.empty",
         .search = [projectType](
                       const QString& query) { return pickerEntries(searchGalleries(query, projectType, language())); },
         .selected = {selectedId.get()},
         .apply = [selectedId](const std::vector<QString>& ids) { selectedId.set(ids.front()); },
         .isMultiple = false});
}
