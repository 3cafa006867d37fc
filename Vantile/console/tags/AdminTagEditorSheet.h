#pragma once

#include "Vantile/console/AdminTranslations.h"
#include "Vantile/console/tags/AdminTagsViewModel.h"

// The colour of a tag as people write it: "#f80", "FF8800", "ff8800cc". None for anything else.
std::optional<UIColor> tagColor(const QString& text);
// "#FF8800", whatever its opacity.
QString tagColorText(const UIColor& color);

// Where a tag is made or changed.
struct AdminTagEditorSheet {
    std::optional<V2Tag> tag; // none: a new one
    Ref<AdminTagsViewModel> model;

    struct State : ObservableObject {
        explicit State(const AdminTagEditorSheet& sheet);

        // As it was when the form opened.
        const std::optional<V2Tag> tag;
        // What is typed, without the translations, which wait in the rows.
        Published<AdminTagEditorPayload> form;
        Published<AdminTranslationFields> translationRows;

        // What people will read on the tag.
        QString previewTitle() const;
        AdminTagEditorPayload payload() const;
    };
    View body(const Ref<State>& s) const;
};
