#pragma once

#include "Vantile/backend/V2Gallery.h"
#include "Vantile/backend/V2Tag.h"
#include "platform/declarative/View.h"
#include "platform/declarative/Words.h"

// A record as it is chosen: a title over a quiet line, beside the picture of a project.
struct AdminPickerEntry {
    QString id, title, caption;
    std::optional<V2Project> picture = {};
    bool operator==(const AdminPickerEntry&) const = default;
};
using AdminPickerEntries = std::vector<AdminPickerEntry>;

AdminPickerEntry pickerEntry(const V2Tag& tag);
AdminPickerEntry pickerEntry(const V2Project& project);
AdminPickerEntry pickerEntry(const V2Gallery& gallery);
// Of the records that somebody looks up: pickerEntries(searchGalleries(query, projectType, lang))
template <class Record>
Task<AdminPickerEntries> pickerEntries(Task<std::vector<Record>> lookup) {
    AdminPickerEntries entries;
    for (const Record& record : co_await std::move(lookup))
        entries.push_back(pickerEntry(record));
    co_return entries;
}

// What a row says of it, also outside the sheet.
View AdminPickerLines(const AdminPickerEntry& entry);

struct AdminPicker {
    using Lookup = std::function<Task<AdminPickerEntries>(const QString& query)>;

    Words title;
    Words prompt = "admin.feedConfigs.picker.searchPlaceholder";
    const char* emptyText = "admin.feedConfigs.picker.empty";
    // Of the list below what is chosen.
    const char* availableTitle = "admin.projects.upload.tagsAvailableSection";
    // Before the id of what nobody knows.
    QString unknownSign = {};
    Lookup search;
    // What is chosen when it opens, in its order, and what is to become of the choice.
    std::vector<QString> selected;
    std::function<void(const std::vector<QString>& selected)> apply;

    // One closes the sheet; several wait for the check in the corner.
    bool isMultiple = true;
    // Searches at each pause in typing, and shows what is chosen in a section of its own, too. For names that nobody
    // has looked up yet there is `resolve`.
    bool isLive = false;
    AdminPickerEntries known = {};
    std::function<Task<AdminPickerEntries>(const std::vector<QString>& ids)> resolve = {};
};

// A sheet in which records of the catalogue are found and chosen. The list always holds what was asked for last.
View AdminPickerSheet(AdminPicker picker);

// Tags by their numbers. `known` ones are not asked for.
using AdminTagCache = std::map<qint64, V2Tag>;
View AdminTagPickerSheet(const Words& title, V2ProjectType projectType, const std::vector<qint64>& selected,
                         const AdminTagCache& known,
                         std::function<void(std::vector<qint64> identifiers, std::vector<V2Tag> tags)> onApply);
View AdminProjectPickerSheet(V2ProjectType projectType, const Binding<std::vector<QString>>& selectedIds);
View AdminGalleryPickerSheet(V2ProjectType projectType, const Binding<QString>& selectedId);
