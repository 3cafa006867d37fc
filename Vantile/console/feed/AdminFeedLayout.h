#pragma once

#include "Vantile/admin/AdminFeedConfigsAPI.h"
#include "platform/foundation/UUID.h"

using namespace Qt::StringLiterals;

enum class AdminFeedLayoutSelectionMode { single, multiple };
constexpr auto rawTexts(AdminFeedLayoutSelectionMode) {
    return std::array{"single", "multiple"};
}
QString title(AdminFeedLayoutSelectionMode mode);
QString title(AdminFeedConfigsAPI::ContentType type);

// A row of the feed while it is edited. It remembers what was chosen in the other mode, too.
struct AdminFeedLayoutEditorItem {
    using Stored = AdminFeedConfigsAPI::ContentLayoutItem;

    QString id = uuidString(); // within the form only
    QString layoutId = uuidString();
    AdminFeedConfigsAPI::ContentType type = AdminFeedConfigsAPI::ContentType::gallery;
    AdminFeedLayoutSelectionMode selectionMode = AdminFeedLayoutSelectionMode::single;
    QString selectedId;
    std::vector<QString> selectedIds;

    AdminFeedLayoutEditorItem() = default;
    explicit AdminFeedLayoutEditorItem(const Stored& stored);

    bool isMultiple() const { return selectionMode == AdminFeedLayoutSelectionMode::multiple; }
    // What counts in this mode: without blanks and repetitions, in the order in which visitors see them.
    std::vector<QString> normalizedSelectedIds() const;
    Stored stored() const;

    bool operator==(const AdminFeedLayoutEditorItem&) const = default;
};

// A layout as it stands in the form.
struct AdminFeedConfigEditorPayload {
    QString name;
    QString lang = u"en"_s;
    V2ProjectType projectType = V2ProjectType::template_;
    bool isActive = false;
    bool main = false;
    bool test = false;
    std::vector<AdminFeedLayoutEditorItem> contentLayout;

    bool operator==(const AdminFeedConfigEditorPayload&) const = default;
};

AdminFeedConfigEditorPayload editorPayload(const AdminFeedConfigsAPI::FeedConfig& config);

// Several ids in one line, between commas or blanks.
std::vector<QString> idsFrom(const QString& text);
QString textOf(const std::vector<QString>& ids);
