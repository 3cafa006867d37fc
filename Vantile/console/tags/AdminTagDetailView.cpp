/*
 * Shows one tag with its details, actions and translations. The body asks the model for the tag
 * again, and the rows, the captured ids and the editor sheet all work from that copy. Editing and
 * deleting first raise a flag in the state, which the sheet or the dialog at the end watches,
 * while translating goes straight to the model.
 */
#include "Vantile/console/tags/AdminTagDetailView.h"

#include "Vantile/console/AdminTitles.h"
#include "Vantile/console/AdminTranslations.h"
#include "Vantile/console/tags/AdminTagEditorSheet.h"

using namespace Qt::StringLiterals;

QString visibilityText(const V2Tag& tag) {
    return localized(tag.hidden.value_or(false) ? u"admin.tags.row.hidden"_s : u"admin.tags.row.visible"_s);
}

View AdminTagDetailView::body(const Ref<State>& s) const {
    const V2Tag tag = model->current(this->tag);
    // The fallback is empty, not the no-name text that the list uses, because name is also the
    // source text for translating and a placeholder would be sent as if it were the tag's name.
    const QString name = adminName(tag, {});
    const View info = Section(
        "admin.tags.detail.infoSection",
        {LabeledContent("admin.tags.detail.id", tag.id),
         LabeledContent("admin.tags.row.identifierLabel", QString::number(tag.identifier)),
         LabeledContent("admin.settings.projectType", title(tag.projectType.value_or(V2ProjectType::template_))),
         LabeledContent("admin.tags.detail.name", name),
         LabeledContent("admin.tags.detail.hidden", visibilityText(tag))});
    // Id and name are fixed when the body is built, but the overwrite switch is read from the
    // state at the tap.
    const auto translate = [s, model = model, id = tag.id, name] {
        return model->autoTranslate(id, name, s->overwriteAutoTranslation);
    };
    const View actions = Section("admin.tags.detail.actionsSection",
                                 {Button("admin.tags.action.edit", [s] { s->showEditor = true; }),
                                  Toggle("admin.tags.action.autoTranslateOverwrite", s->overwriteAutoTranslation),
                                  Button("admin.tags.action.autoTranslate", translate)});
    const View removal =
        Button("admin.tags.action.delete", [s] { s->showDeleteConfirm = true; }, ButtonRole::destructive);
    const auto remove = [model = model, close = env().dismiss, id = tag.id] {
        return Views{Button(
            "admin.tags.action.delete", [=] { return closeWhenDone(model->delete_(id), close); },
            ButtonRole::destructive)};
    };
    const View translations = AdminTranslationsSection("admin.tags.detail.translationsSection", tag.translationsMap,
                                                       "admin.tags.detail.noTranslations");
    return adminScreenChrome(Form({info, actions, translations, Section(View(), {removal})}),
                             localized("admin.tags.detail.title"), model->isPerforming)
        .sheet(s->showEditor, [tag, model = model] { return AdminTagEditorSheet{tag, model}; })
        .confirmationDialog(localized("admin.tags.action.deleteConfirm"), s->showDeleteConfirm, remove);
}
