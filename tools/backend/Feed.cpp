// The home feed, as the console has arranged it.

#include "tools/backend/Call.h"

#include <algorithm>
#include <map>
#include <vector>

using namespace Qt::StringLiterals;

namespace {

// The layout that is in use for the language and kind of project, else the English one.
QJsonObject layoutFor(const Call& call) {
    const bool isTest = call.body[u"test"].toBool();
    const QString type = call.body[u"projectType"].toString(u"template"_s);
    QJsonObject best;
    int most = 0;
    for (const auto& each : call.records[u"feedConfigs"_s]) {
        const QJsonObject layout = each.toObject();
        // A layout asked for by its id is taken at once, even one that is not active or is a test.
        if (layout[u"_id"] == call.body[u"configId"]) return layout;
        const bool isMeant = layout[u"isActive"].toBool() && layout[u"projectType"].toString(u"template"_s) == type &&
                             (isTest || !layout[u"test"].toBool());
        // The language outweighs the rest: a layout in the language asked for has at least 8, an
        // English one at most 4 + 2 + 1 = 7. Any other language reaches at most 3 and is dropped
        // below. Of equals the first stays.
        const int fit = (layout[u"lang"] == call.body[u"lang"] ? 8
                         : layout[u"lang"] == u"en"_s          ? 4
                                                               : 0) +
                        (layout[u"test"].toBool() ? 2 : 0) + (layout[u"main"].toBool() ? 1 : 0);
        if (!isMeant || fit < 4 || fit <= most) continue;
        best = layout;
        most = fit;
    }
    return best;
}

struct Entry {
    QString type; // "gallery" or "tag"
    QString id;
};

std::vector<Entry> entriesOf(const QJsonObject& layout) {
    std::vector<Entry> entries;
    for (const auto& slot : layout[u"contentLayout"].toArray()) {
        const QString type = slot[u"type"] == u"gallery"_s ? u"gallery"_s : u"tag"_s;
        QJsonArray ids = slot[u"config"][u"ids"].toArray();
        // A slot names several records in "ids" or a single one in "id", which counts only when
        // the list is missing or empty.
        if (ids.isEmpty()) ids.append(slot[u"config"][u"id"]);
        for (const auto& id : std::as_const(ids))
            entries.push_back({type, id.toString()});
    }
    return entries;
}

// Galleries that run today take their places, those of the highest priority last and for certain.
void promote(Call& call, std::vector<Entry>& entries) {
    // The body is a new one, so that the offset and limit meant for the feed don't cut the list of
    // promotions.
    Call running = call.with({{u"projectType"_s, call.body[u"projectType"].toString(u"template"_s)},
                              {u"activeOnly"_s, true},
                              {u"currentOnly"_s, true}});
    // Goes from the lowest priority to the highest, as later insertions push earlier ones aside.
    // If priorities 50 and 200 both want position 1, 200 is inserted last and stands first, with
    // 50 behind it.
    std::multimap<qint64, QJsonObject> promotions;
    for (const auto& promotion : (*Calls::find(u"promotions/list"_s))(running).data.toArray())
        promotions.emplace(promotion[u"priority"].toInteger(100), promotion.toObject());
    for (const auto& [_, promotion] : promotions) {
        const QString id = promotion[u"galleryId"].toString();
        // The gallery may already stand in the layout; it is taken out first so that it does not
        // appear twice.
        std::erase_if(entries, [&](const Entry& entry) { return entry.type == u"gallery" && entry.id == id; });
        // Positions count from 1, so 1 becomes index 0. A missing position also ends at 0, and one
        // past the end goes to the end. The size is read after the removal, so the place is still
        // valid.
        const auto place = std::clamp<qint64>(promotion[u"position"].toInteger() - 1, 0, qint64(entries.size()));
        entries.insert(entries.begin() + place, {u"gallery"_s, id});
    }
}

Answer feed(Call& call) {
    const QJsonObject layout = layoutFor(call);
    std::vector<Entry> entries = entriesOf(layout);
    promote(call, entries);
    QJsonArray items;
    for (const Entry& entry : entries) {
        const bool isTag = entry.type == u"tag";
        Call named = call.with({{u"ids"_s, QJsonArray{entry.id}}});
        // Entries are looked up one by one, because a joint reply would come in stored order and
        // lose that of the layout. An id without a record gives an empty object, which is skipped
        // below.
        const QJsonObject found =
            (*Calls::find(isTag ? u"tags/getByIds"_s : u"galleries/getByIds"_s))(named).data[0].toObject();
        const bool isShown =
            isTag ? !found[u"hidden"].toBool()
                  : found[u"published"].toBool(true) && (call.body[u"test"].toBool() || !found[u"test"].toBool());
        if (!found.isEmpty() && isShown) items.append(QJsonObject{{u"type"_s, entry.type}, {u"data"_s, found}});
    }
    // The page is cut after the skipping, so total and offset count only what is shown.
    Answer answer = page(call, items);
    answer.meta[u"experiment"] = QJsonObject{
        {u"key"_s, u"feed-order"_s}, {u"variant"_s, u"a"_s}, {u"configId"_s, layout[u"_id"].toString(u"local"_s)}};
    return answer;
}

const Calls calls{{"feed/get", feed}};

} // namespace
