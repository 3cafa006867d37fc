/*
 * Draws the fields of one layout row and writes edits straight through the binding into the form's
 * payload. Picking, removing and moving are left to the actions handed in by the form. The text
 * for several ids needs care, because the row keeps a list while the field must show the
 * characters as typed.
 */
#include "Vantile/console/feed/AdminFeedLayoutRowEditor.h"

#include "Vantile/console/AdminFilters.h"
#include "Vantile/console/AdminParts.h"
#include "platform/declarative/Grip.h"
#include "platform/foundation/Localized.h"

namespace {

using Item = AdminFeedLayoutEditorItem;

constexpr double gripMargin = 15; // its dots stand at the edge of the text

Binding<QString> multipleIdsText(const Ref<AdminFeedLayoutRowEditor::State>& s, const Binding<Item>& row) {
    return Binding<QString>(
        [s, row] {
            const std::vector<QString> ids = row.get().selectedIds;
            // The typed text stays as long as it means the ids in the row. After "a, " both sides
            // are just a, so the comma remains. Once the picker has set a and b, the typed text no
            // longer fits and "a, b" is shown.
            return idsFrom(s->multipleIds) == ids ? s->multipleIds.get() : textOf(ids);
        },
        [s, row](const QString& text) {
            // Keeps the characters here and the ids in the row; without the first, the getter
            // would rewrite the text at each key.
            s->multipleIds = text;
            row[&Item::selectedIds].set(idsFrom(text));
        });
}

} // namespace

View AdminFeedLayoutRowEditor::body(const Ref<State>& s) const {
    // The mode decides which field is shown. The hidden one keeps its value, so switching back
    // brings it up again.
    const View ids = row.get().isMultiple() ? TextField("admin.feedConfigs.editor.multipleIds", multipleIdsText(s, row))
                                            : TextField("admin.feedConfigs.editor.singleId", row[&Item::selectedId]);
    const View pick = Button("admin.feedConfigs.editor.pickEntity", pickEntity).buttonStyle(ButtonStyle::bordered);
    return VStack(0, {TextField("admin.feedConfigs.editor.layoutId", row[&Item::layoutId]),
                      Picker("admin.feedConfigs.editor.itemType", row[&Item::type],
                             adminOptions<AdminFeedConfigsAPI::ContentType>())
                          .frame({}, 44),
                      Picker("admin.feedConfigs.editor.selectionMode", row[&Item::selectionMode],
                             adminOptions<AdminFeedLayoutSelectionMode>())
                          .frame({}, 44),
                      ids,
                      HStack(0, {pick, Spacer(), AdminRemoveButton(remove), Grip(move).padding({0, 0, 0, -gripMargin})})
                          .frame({}, 44)});
}
