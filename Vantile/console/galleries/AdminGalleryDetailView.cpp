/*
 * Shows one gallery as a form and offers editing, translating and deleting it. The body takes the
 * gallery from the model, builds the rows from that copy and hands the same copy to the actions
 * and the editor. Buttons for editing and deleting just set flags in the State, which open the
 * sheet or the confirmation. Changes themselves run through the shared model.
 */
#include "Vantile/console/galleries/AdminGalleryDetailView.h"

#include "Vantile/console/AdminTranslations.h"
#include "Vantile/console/galleries/AdminGalleryEditorSheet.h"
#include "platform/foundation/DateTexts.h"
#include "platform/foundation/NumberTexts.h"

using namespace Qt::StringLiterals;

namespace {

// A list or a description, to its end.
View whole(const char* name, const QString& text) {
    constexpr int mostLines = 1000;
    return LabeledContent(name, text).lineLimit(mostLines);
}

// An absent list reads like an empty one: the row stays, with no text.
View tags(const char* name, const std::optional<std::vector<qint64>>& identifiers) {
    QStringList numbers;
    for (const qint64 identifier : identifiers.value_or(std::vector<qint64>()))
        numbers << QString::number(identifier);
    return whole(name, numbers.join(u", "_s));
}

View info(const V2Gallery& gallery) {
    // The mode shown is the effective one, so a gallery stored as tags but carrying a vector query
    // is told as vector, in line with the filters section below.
    Views rows{LabeledContent("admin.galleries.detail.id", gallery.id),
               LabeledContent("admin.galleries.detail.name", gallery.name),
               LabeledContent("admin.galleries.detail.projectType",
                              title(gallery.projectType.value_or(V2ProjectType::template_))),
               LabeledContent("admin.galleries.detail.filterMode", title(effectiveFilterMode(gallery)))};
    if (gallery.sourceType) rows.push_back(LabeledContent("admin.galleries.detail.sourceType", *gallery.sourceType));
    // Going through the payload gives a missing or unknown time filter the same reading as in the
    // editor, which is all.
    rows.push_back(
        LabeledContent("admin.galleries.detail.timeFilter", title(AdminGalleryEditorPayload::of(gallery).timeFilter)));
    // The row depends on the dates alone, whatever the time filter says. The size check comes
    // before at(0) and at(1), which would throw on a shorter list.
    if (const auto& dates = gallery.timeCustomFilter; dates && dates->size() >= 2)
        rows.push_back(
            LabeledContent("admin.galleries.detail.dateRange", dateText(dates->at(0), DateStyle::Medium) + u" — "_s +
                                                                   dateText(dates->at(1), DateStyle::Medium)));
    return Section("admin.galleries.detail.infoSection", std::move(rows));
}

View filters(const V2Gallery& gallery) {
    const char* const header = "admin.galleries.detail.filtersSection";
    // Just the rows of the mode in force are built. In tags mode the three lists are shown even
    // when empty, so one can see that nothing was chosen.
    if (effectiveFilterMode(gallery) == V2GalleryFilterMode::tags) {
        const auto ids = gallery.projectIds.value_or(std::vector<QString>());
        return Section(header,
                       {tags("admin.galleries.detail.filterTags", gallery.filterTags),
                        tags("admin.galleries.detail.combineTags", gallery.combineTags),
                        whole("admin.galleries.detail.projectIds", QStringList(ids.begin(), ids.end()).join(u", "_s))});
    }
    // The query can be empty here, when the stored mode is vector and no description was written.
    Views rows{whole("admin.galleries.detail.vectorQuery", gallery.vectorQuery.value_or(QString()))};
    if (gallery.similarityThreshold)
        rows.push_back(
            LabeledContent("admin.galleries.detail.similarityThreshold", fixed(*gallery.similarityThreshold, 2)));
    return Section(header, std::move(rows));
}

} // namespace

View AdminGalleryDetailView::body(const Ref<State>& s) const {
    // The member is the gallery as it was handed in; from here on the body uses what the model
    // gives back for it.
    const V2Gallery gallery = model->current(this->gallery);
    // The closure takes its own Ref to the model and a copy of the gallery, so it does not lean on
    // this view still being there. The overwrite flag is read through the State at the press, not
    // when the body is built. The name serves as the source text.
    const auto translate = [s, model = model, gallery] {
        return model->autoTranslate(gallery.id, gallery.name, s->overwriteAutoTranslation);
    };
    const View actions = Section("admin.galleries.detail.actionsSection",
                                 {Button("admin.galleries.action.edit", [s] { s->showEditor = true; }),
                                  Toggle("admin.galleries.action.autoTranslateOverwrite", s->overwriteAutoTranslation),
                                  Button("admin.galleries.action.autoTranslate", translate)});
    const View removal =
        Button("admin.galleries.action.delete", [s] { s->showDeleteConfirm = true; }, ButtonRole::destructive);
    // Builds the button of the confirmation, the one place here that calls delete_. The dismiss
    // action is taken from the environment now, while the body is built, and travels with the
    // closure along with the id.
    const auto remove = [model = model, close = env().dismiss, id = gallery.id] {
        return Views{Button(
            "admin.galleries.action.delete", [=] { return closeWhenDone(model->delete_(id), close); },
            ButtonRole::destructive)};
    };
    const View translations = AdminTranslationsSection(
        "admin.galleries.detail.translationsSection", gallery.translationsMap, "admin.galleries.detail.noTranslations");
    return adminScreenChrome(Form({info(gallery), filters(gallery), translations, actions, Section(View(), {removal})}),
                             localized("admin.galleries.detail.title"), model->isPerforming)
        .sheet(s->showEditor, [gallery, model = model] { return AdminGalleryEditorSheet{gallery, model}; })
        .confirmationDialog(localized("admin.galleries.action.deleteConfirm"), s->showDeleteConfirm, remove);
}
