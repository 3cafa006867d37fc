/*
 * Edits a promotion or sets up a new one, and looks for conflicts with others before it is saved.
 * The state keeps the form and its date ranges apart, and makePayload() joins them. submit() may
 * stop at a changed project type, at conflicts or at a failed check; each opens a dialog whose
 * button goes on through submitAndClose(). Conflicts are listed only while placeInFeed() still
 * equals the values they were found for.
 */
#include "Vantile/console/promotions/AdminPromotionEditorSheet.h"

#include "Vantile/backend/AdminAPIProvider.h"
#include "Vantile/console/AdminFilters.h"
#include "Vantile/console/AdminParts.h"
#include "Vantile/console/AdminPickerSheet.h"
#include "platform/foundation/Clock.h"
#include "platform/foundation/Format.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/UUID.h"

using namespace Qt::StringLiterals;

namespace {

using State = AdminPromotionEditorSheet::State;
using Payload = AdminPromotionEditorPayload;
using Range = AdminPromotionDateRangeInput;
using Source = PromotionsAPI::PromotionSourceType;

// Identity of the last thing in the conflicts section, to which the sheet scrolls after a check.
// One view has it at a time: the note that there are none, or the last row.
constexpr int endOfConflicts = 1;

UIColor quiet() {
    return UIColor::named(u"secondaryLabel"_s);
}

QString text(const char* key, qint64 number) {
    return format(localized(QString::fromLatin1(key)), {number});
}

// Every call makes a new id, so two ranges with equal dates can still be told apart when one is
// changed or deleted. The end lies 604,800 seconds, seven times 24 hours, after the present
// moment.
Range nextWeek() {
    const Date now = Clock::current().now();
    return {uuidString(), now, now.addingTimeInterval(7 * 86'400)};
}

View numberStepper(const char* name, const Binding<qint64>& number, int from, int to, int step) {
    // The stepper works on an int while the payload holds a qint64, so the value is converted both
    // ways. The label reads the original number.
    const Binding<int> whole([number] { return int(number.get()); }, [number](int next) { number.set(next); });
    return Stepper(text(name, number.get()), whole, from, to, step);
}

View shown(const char* name, const QString& value) {
    return LabeledContent(name, Text(value).lineLimit(1).foreground(quiet())).listRowHeight(44);
}

View mainSection(const Ref<State>& s) {
    const Binding<Payload> form(s->form);
    // A copy for the labels and conditions. The controls get bindings into `form` instead, so that
    // what is entered reaches the state.
    const Payload now = form.get();
    const QString holiday = now.holidayKey.value_or(QString());
    return Section(
        "admin.promotions.editor.mainSection",
        {Picker("admin.promotions.editor.projectType", form[&Payload::projectType], adminOptions<V2ProjectType>()),
         shown("admin.promotions.editor.gallery", now.galleryId.isEmpty()
                                                      ? localized("admin.promotions.editor.galleryPlaceholder")
                                                      : (*s->model->galleryTitles)[now.galleryId]),
         Button("admin.promotions.editor.pickGallery", [s] { s->showGalleryPicker = true; })
             .buttonStyle(ButtonStyle::bordered),
         numberStepper("admin.promotions.editor.position", form[&Payload::position], 1, 100, 1),
         numberStepper("admin.promotions.editor.priority", form[&Payload::priority], 0, 1000, 10),
         shown("admin.promotions.editor.source", title(now.sourceType)),
         when(now.sourceType == Source::holiday,
              [&] {
                  // The holiday key is shown as it is; a missing one was turned into an empty text
                  // above, so both cases lead to the placeholder.
                  return shown("admin.promotions.editor.holiday",
                               holiday.isEmpty() ? localized("admin.promotions.editor.holidayPlaceholder") : holiday);
              }),
         TextField("admin.promotions.editor.name", form[&Payload::name]),
         GrowingField("admin.promotions.editor.description", form[&Payload::description], 3, 6),
         Toggle("admin.promotions.editor.repeatAnnually", form[&Payload::repeatAnnually]),
         Toggle("admin.promotions.editor.active", form[&Payload::isActive])});
}

View notes(const Ref<State>& s) {
    const char* const hint = s->form->sourceType == Source::holiday
                                 ? "admin.promotions.editor.repeatAnnuallyHolidayHint"
                                 : "admin.promotions.editor.repeatAnnuallyHint";
    return Group({when(s->form->repeatAnnually, [&] { return Section(View(), {Note(hint)}); }),
                  when(s->hasProjectTypeChange(), [] {
                      return Section(View(),
                                     {Note("admin.promotions.editor.projectTypeChangeWarning", AdminColor::orange())});
                  })});
}

View rangesSection(const Ref<State>& s) {
    const Binding<std::vector<Range>> ranges(s->ranges);
    const bool isOnly = s->ranges->size() == 1;
    const View rows = ForEach(s->ranges.get(), [s, ranges, isOnly](const Range& range) {
        // The range is found by its id and not by its place, so deleting an earlier one does not
        // turn these pickers to the dates of another.
        const Binding<Range> one = ranges.element(range.id, range);
        const Action remove = [s, id = range.id] { s->deleteRange(id); };
        const View start = DatePicker("admin.promotions.editor.rangeStart", one[&Range::startDate]);
        const View end = DatePicker("admin.promotions.editor.rangeEnd", one[&Range::endDate]);
        // A single range shows its pickers as two separate rows. As soon as there are more, start
        // and end share one row, which keeps each pair together, with a button that removes both.
        if (isOnly) return Group({start.onDelete(remove), end.onDelete(remove)});
        return HStack(12, {VStack(0, {start.frame({}, 44), end.frame({}, 44)}), AdminRemoveButton(remove)})
            .onDelete(remove);
    });
    return Section("admin.promotions.editor.rangesSection",
                   {rows, Button("admin.promotions.editor.addRange", [s] { s->addRange(); })});
}

// What came of the last look, as long as it is about the days and the place in the form.
View conflicts(const Ref<State>& s) {
    // A change of the name or priority leaves the result in view, since placeInFeed() has neither.
    // Moving the position from 3 to 4 hides it, and going back to 3 shows it again, because
    // `checked` is kept.
    if (!s->checked.get() || !(*s->checked.get() == s->placeInFeed())) return {};
    const char* const header = "admin.promotions.editor.conflictsSection";
    if (s->conflictPromotions->empty())
        return Section(header, {Note("admin.promotions.editor.noConflicts", AdminColor::green()).id(endOfConflicts)});
    // The empty case has returned above, so back() is valid. The last row carries endOfConflicts
    // in place of its own id.
    const QString last = s->conflictPromotions->back().id;
    return Section(
        header, {ForEach(s->conflictPromotions.get(), [s, last](const Promotion& promotion) {
            // A missing name and an empty one are treated alike: the title of the gallery takes
            // their place.
            const QString name = promotion.name.value_or(QString());
            const qint64 priority = promotion.priority.value_or(0);
            return VStack(
                       Leading, 4,
                       {Text(name.isEmpty() ? (*s->model->galleryTitles)[promotion.galleryId] : name).font(Subheadline),
                        Text(text("admin.promotions.editor.conflictItem", promotion.position))
                            .font(Caption)
                            .foreground(quiet()),
                        Text(text("admin.promotions.editor.conflictPriority", priority))
                            .font(Caption2)
                            .foreground(quiet())})
                .fillWidth(Leading)
                .id(promotion.id == last ? Identity(endOfConflicts) : Identity(promotion.id));
        })});
}

} // namespace

State::State(const AdminPromotionEditorSheet& sheet)
    : model(sheet.model)
    , promotion(sheet.promotion)
    , form(promotion ? Payload::of(*promotion) : sheet.seed) {
    std::vector<Range> inputs;
    for (const PromotionsAPI::DateRange& range : form->dateRanges)
        inputs.push_back({uuidString(), range.startDate, range.endDate});
    // Without any dates to start from, the form opens with one range, so there is a row to edit.
    if (inputs.empty()) inputs.push_back(nextWeek());
    ranges = inputs;
}

Payload State::makePayload() const {
    Payload payload = form;
    // `form` still has the dates it was opened with. The edited ones are in `ranges`, so the old
    // ones must go first, or both would be sent.
    payload.dateRanges.clear();
    for (const Range& range : ranges.get())
        payload.dateRanges.push_back(orderedRange(range.startDate, range.endDate));
    // The form can carry a holiday key while its source is another one. Such a key is dropped
    // here, so it goes neither to the conflict check nor to the server on saving.
    if (payload.sourceType != Source::holiday) payload.holidayKey = std::nullopt;
    return payload;
}

Payload State::placeInFeed() const {
    // Starting from makePayload() gives the check the same dates and holiday key that would be
    // saved. Fields not copied below keep their defaults, so a different name or gallery cannot
    // make two results unequal.
    const Payload now = makePayload();
    return {.projectType = now.projectType,
            .position = now.position,
            .dateRanges = now.dateRanges,
            .sourceType = now.sourceType,
            .holidayKey = now.holidayKey,
            .repeatAnnually = now.repeatAnnually};
}

bool State::hasProjectTypeChange() const {
    // A new promotion has no earlier type and so never counts as changed.
    return promotion && form->projectType != promotion->projectType.value_or(V2ProjectType::template_);
}

void State::addRange() {
    ranges.modify([](std::vector<Range>& all) { all.push_back(nextWeek()); });
}

void State::deleteRange(const QString& id) {
    ranges.modify(
        [&](std::vector<Range>& all) { std::erase_if(all, [&](const Range& range) { return range.id == id; }); });
}

Task<Promotions> State::fetchConflicts() const {
    const Payload payload = placeInFeed();
    // Each range is asked about separately, one after the other. A promotion that is in the way of
    // two ranges comes back twice, and the map by id keeps it once. If one request fails, the
    // error leaves this method and the earlier finds are dropped.
    std::map<QString, Promotion> found;
    for (const PromotionsAPI::DateRange& range : payload.dateRanges) {
        const PromotionsAPI api{AdminAPIProvider::shared().makeClient()};
        const auto reply =
            co_await api.checkConflicts({.projectType = payload.projectType,
                                         .position = payload.position,
                                         .startDate = range.startDate,
                                         .endDate = range.endDate,
                                         .excludeId = promotion ? std::optional(promotion->id) : std::nullopt,
                                         .repeatAnnually = payload.repeatAnnually,
                                         .sourceType = payload.sourceType,
                                         .holidayKey = payload.holidayKey});
        // emplace() leaves an entry alone that is already there, so the first answer for an id
        // stays.
        for (const Promotion& each : reply.conflicts)
            found.emplace(each.id, each);
    }
    Promotions conflicts;
    for (const auto& [_, each] : found)
        conflicts.push_back(each);
    // The map has put them in the order of their ids, which means nothing to a reader.
    std::ranges::sort(conflicts, comesBefore);
    co_return conflicts;
}

Task<> State::checkConflicts() {
    const Ref alive(this);
    model->errorMessage = model->statusMessage = std::nullopt;
    // Noted before the wait, as the form may change in the meantime. The answer is then filed
    // under the values that were asked about, and conflicts() does not show it for others.
    const Payload asked = placeInFeed();
    // This hides the old result during the check. It also makes the later assignment a change even
    // if the values are the same, so that the sheet scrolls to the result again.
    checked = std::nullopt;
    try {
        conflictPromotions = co_await fetchConflicts();
        checked = asked;
    } catch (const Error& error) {
        model->errorMessage = adminErrorMessage(error);
    }
}

// Nothing is in its way, as far as the server knows. Otherwise a question is open.
Task<bool> State::mayBeSaved() {
    try {
        const Promotions found = co_await fetchConflicts();
        if (found.empty()) co_return true;
        conflictPromotions = found;
        checked = placeInFeed();
        showConflictConfirm = true;
    } catch (const Error&) {
        // A failed check does not rule out saving: the dialog lets the user go on without one.
        // Until then the answer is false, as with conflicts.
        showCheckFailedConfirm = true;
    }
    co_return false;
}

Task<bool> State::submit(bool skipConflictCheck, bool projectTypeChangeConfirmed) {
    const Ref alive(this);
    // This question comes before isSubmitting is set, so the early return leaves no busy state
    // behind.
    if (!projectTypeChangeConfirmed && hasProjectTypeChange()) {
        showProjectTypeChangeConfirm = true;
        co_return false;
    }
    isSubmitting = true;
    bool isDone = false;
    // With skipConflictCheck the right side is not evaluated: no request is made, and no dialog
    // about conflicts can open again.
    if (skipConflictCheck || co_await mayBeSaved()) {
        model->errorMessage = model->statusMessage = std::nullopt;
        isDone = promotion ? co_await model->updatePromotion(*promotion, makePayload())
                           : co_await model->createPromotion(makePayload());
    }
    isSubmitting = false;
    co_return isDone;
}

Task<> State::submitAndClose(bool skipConflictCheck, SharedAction close) {
    // The project type counts as confirmed for all three dialogs, because submit() reaches the
    // conflict check only after that question is settled. If this attempt is not saved either, the
    // sheet stays open.
    if (co_await submit(skipConflictCheck, true)) close();
}

View AdminPromotionEditorSheet::body(const Ref<State>& s) const {
    // Makes the button for one dialog. After the project type question the flag is false, so the
    // conflict check still follows. After the two questions about conflicts it is true; otherwise
    // the same check would run and could ask the same again.
    const auto goOn = [s, close = env().dismiss](bool skipConflictCheck) {
        return [=] {
            return Views{Button(
                "button.ok", [=] { return s->submitAndClose(skipConflictCheck, close); }, ButtonRole::destructive)};
        };
    };
    const auto question = [](const char* key) { return localized(QString::fromLatin1(key)); };
    const View check = Button("admin.promotions.editor.checkConflicts", [s] { return s->checkConflicts(); });
    // The first attempt skips nothing and has nothing confirmed. Saving needs a gallery id that is
    // more than blanks. The form and the ranges are handed over as one value, since edited dates
    // appear only in the latter.
    return FormSheet(
               promotion ? "admin.promotions.editor.updateTitle" : "admin.promotions.editor.createTitle",
               !s->form->galleryId.trimmed().isEmpty(), [s] { return s->submit(false, false); },
               {mainSection(s), notes(s), rangesSection(s), Section(View(), {check}), conflicts(s)},
               AnyValue(std::tuple(s->form.get(), s->ranges.get())), s->isSubmitting)
        .scrollProxy(s->scroll)
        .onChange(s->checked.get(),
                  [s] {
                      // Each check first resets `checked`, which is a change as well. Only a
                      // present result may scroll, since the section is gone in between.
                      if (s->checked.get()) s->scroll.scrollTo(endOfConflicts, Center, true);
                  })
        .sheet(s->showGalleryPicker,
               [s] {
                   // The choice is written into galleryId of the form, the value that the task
                   // below depends on, so the title of a newly picked gallery is asked for if it
                   // is not known.
                   return AdminGalleryPickerSheet(s->form->projectType, Binding<Payload>(s->form)[&Payload::galleryId]);
               })
        .task(s->form->galleryId, [s] { return s->model->galleryTitles->learn({s->form->galleryId}); })
        .confirmationDialog(question("admin.promotions.editor.projectTypeChangeConfirm"),
                            s->showProjectTypeChangeConfirm, goOn(false))
        .confirmationDialog(question("admin.promotions.editor.conflictsConfirm"), s->showConflictConfirm, goOn(true))
        .confirmationDialog(question("admin.promotions.editor.checkFailedConfirm"), s->showCheckFailedConfirm,
                            goOn(true));
}
