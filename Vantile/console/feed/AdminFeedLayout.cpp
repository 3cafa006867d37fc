/*
 * Translates between layout rows as they are stored and as they are edited. A stored row has
 * either one id or a list of them, and the form tells the two apart by a selection mode while
 * keeping both values. Reading picks the mode from the stored data; writing cleans the ids of the
 * current mode and stores those alone. The text helpers at the end do the same for several ids in
 * one field.
 */
#include "Vantile/console/feed/AdminFeedLayout.h"

#include "platform/foundation/Localized.h"

#include <QRegularExpression>

#include <algorithm>

using namespace Qt::StringLiterals;

QString title(AdminFeedLayoutSelectionMode mode) {
    return mode == AdminFeedLayoutSelectionMode::single ? localized("admin.feedConfigs.editor.selectionSingle")
                                                        : localized("admin.feedConfigs.editor.selectionMultiple");
}

QString title(AdminFeedConfigsAPI::ContentType type) {
    return type == AdminFeedConfigsAPI::ContentType::tag ? localized("admin.feedConfigs.editor.itemTypeTag")
                                                         : localized("admin.feedConfigs.editor.itemTypeGallery");
}

AdminFeedLayoutEditorItem::AdminFeedLayoutEditorItem(const Stored& stored)
    : layoutId(stored.id)
    , type(stored.type) {
    if (!stored.config) return;
    selectedIds = stored.config->ids.value_or(std::vector<QString>());
    // A filled list wins over a single id. With an empty list and the id 7 the row is single and
    // holds 7; with the list 7, 8 it is multiple, and a single id beside it is not taken over.
    if (selectedIds.empty()) {
        selectedId = stored.config->id.value_or(QString());
    } else {
        selectionMode = AdminFeedLayoutSelectionMode::multiple;
    }
}

std::vector<QString> AdminFeedLayoutEditorItem::normalizedSelectedIds() const {
    std::vector<QString> ids;
    // A single id is handled as a list of one, so both modes share the cleaning. The entries " a",
    // "b", "a " and "" give a, b: the first occurrence sets the order.
    for (const QString& each : isMultiple() ? selectedIds : std::vector{selectedId}) {
        const QString id = each.trimmed();
        if (!id.isEmpty() && std::ranges::count(ids, id) == 0) ids.push_back(id);
    }
    return ids;
}

auto AdminFeedLayoutEditorItem::stored() const -> Stored {
    const QString wanted = layoutId.trimmed();
    Stored item{.id = wanted.isEmpty() ? uuidString() : wanted, .type = type};
    const std::vector<QString> ids = normalizedSelectedIds();
    // A row without ids is stored without a config, which the constructor reads back as an empty
    // single row.
    if (ids.empty()) return item;
    item.config.emplace();
    if (isMultiple()) {
        // A list of one stays a list, so the row opens in multiple mode again.
        item.config->ids = ids;
    } else {
        item.config->id = ids.front();
    }
    return item;
}

AdminFeedConfigEditorPayload editorPayload(const AdminFeedConfigsAPI::FeedConfig& config) {
    // The two iterators build each form row straight from a stored one, which gives every row a
    // fresh id for the form.
    return {.name = config.name,
            .lang = config.lang,
            .projectType = config.projectType.value_or(V2ProjectType::template_),
            .isActive = config.isActive,
            .main = config.main,
            .test = config.test,
            .contentLayout = {config.contentLayout.begin(), config.contentLayout.end()}};
}

std::vector<QString> idsFrom(const QString& text) {
    static const QRegularExpression separators(u"[,\\s]+"_s);
    // "a, b  c," gives a, b, c: a run of commas and blanks is one separator, and the empty part
    // after the last comma is skipped.
    const QStringList ids = text.split(separators, Qt::SkipEmptyParts);
    return {ids.begin(), ids.end()};
}

QString textOf(const std::vector<QString>& ids) {
    return QStringList(ids.begin(), ids.end()).join(u", "_s);
}
