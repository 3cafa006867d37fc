// The public calls of the catalogue.

#include "tools/backend/Call.h"

#include <QDateTime>
#include <QRandomGenerator>
#include <QSet>

#include <algorithm>
#include <cmath>
#include <map>

using namespace Qt::StringLiterals;

namespace {

// As many as fill a row of the widest window.
constexpr qsizetype previewsInSection = 36;

using Condition = std::function<bool(const QJsonObject& record)>;

QJsonArray filtered(const QJsonArray& list, const Condition& isWanted) {
    QJsonArray wanted;
    for (const auto& record : list) {
        if (isWanted(record.toObject())) wanted.append(record);
    }
    return wanted;
}

// The highest first; those with the same value keep their order.
QJsonArray sorted(const QJsonArray& list, const std::function<double(const QJsonObject&)>& value) {
    // The value is asked once for a record and kept as its key. That lets random() pass a function
    // that gives a different number each time, which a comparison during sorting would not bear.
    std::multimap<double, QJsonValue, std::greater<>> entries;
    for (const auto& record : list)
        entries.emplace(value(record.toObject()), record);
    QJsonArray result;
    for (const auto& [_, record] : entries)
        result.append(record);
    return result;
}

// A missing list gives an empty set, which the filters below take as no condition. An entry that
// is not a number counts as 0.
QSet<qint64> numbers(const QJsonValue& list) {
    QSet<qint64> numbers;
    for (const auto& number : list.toArray())
        numbers.insert(number.toInteger());
    return numbers;
}

QSet<QString> texts(const QJsonValue& list) {
    QSet<QString> texts;
    for (const auto& text : list.toArray())
        texts.insert(text.toString());
    return texts;
}

// Whether the record has the flag that the body asks for, if it does.
bool agrees(const Call& call, const QJsonObject& record, const char* flag, bool usual) {
    const bool is = record[QLatin1String(flag)].toBool(usual);
    // When the body does not name the flag, the record's own value is the default and the
    // comparison holds. A record without "hidden" counts as visible if usual is false, so it fails
    // only when the body asks for hidden ones.
    return call.body[QLatin1String(flag)].toBool(is) == is;
}

bool isOfType(const QJsonObject& record, const QJsonValue& type) {
    // A record without a type is a template. Without a type in the body, no record is turned away
    // here.
    return type.isUndefined() || record[u"projectType"].toString(u"template"_s) == type.toString();
}

bool hasRatio(const QJsonObject& project, const QJsonObject& wanted) {
    // 1080 by 1920 gives 0.5625. With a target of 0.6 that is 0.0375 away, more than the usual
    // tolerance of 0.03, so the project is left out; with 0.55 it stays. Both bounds are
    // inclusive, and a missing one does not limit.
    const double ratio = project[u"width"].toDouble() / project[u"height"].toDouble(1);
    if (wanted.contains(u"target") &&
        std::abs(ratio - wanted[u"target"].toDouble()) > wanted[u"tolerance"].toDouble(0.03))
        return false;
    return ratio >= wanted[u"min"].toDouble(0) && ratio <= wanted[u"max"].toDouble(HUGE_VAL);
}

QJsonArray projects(Call& call, const QJsonObject& filter = {}) {
    const auto any = numbers(filter[u"tags"]);
    const auto all = numbers(filter[u"combineTags"]);
    const auto none = numbers(filter[u"excludeTags"]);
    const auto ids = texts(filter[u"projectIds"]);
    // The ratio of the filter goes before that of the body. A gallery's filter has none, so its
    // projects still follow the ratio that the caller asked for.
    const QJsonObject ratio = (filter.contains(u"aspectRatio") ? filter : call.body)[u"aspectRatio"].toObject();
    // This only chooses the list. The comparison below uses the body's own value again, so a call
    // without a type reads the projects and drops none of them for their type.
    const QString type = call.body[u"projectType"].toString(u"template"_s);
    return filtered(
        call.records[type == u"template" ? u"projects"_s : u"components"_s], [&](const QJsonObject& project) {
            // A project with the tags 1, 2 and 3 passes "tags" [2, 9] because one is enough, and
            // "combineTags" [1, 3] because both are there, but fails "excludeTags" [3]. Only
            // "tags" and "projectIds" need the test for an empty set: an empty set is contained in
            // any other and intersects none.
            const auto tags = numbers(project[u"tags"]);
            return isOfType(project, call.body[u"projectType"]) && (any.isEmpty() || tags.intersects(any)) &&
                   tags.contains(all) && !tags.intersects(none) &&
                   (ids.isEmpty() || ids.contains(project[u"_id"].toString())) && hasRatio(project, ratio) &&
                   (!filter.contains(u"paid") || project[u"paid"].toBool() == filter[u"paid"].toBool()) &&
                   (!filter.contains(u"published") || project[u"published"].toBool() == filter[u"published"].toBool());
        });
}

// An order other than "newest" and "favorites", an empty one too, means by rank. A missing rank
// counts as 0.
QJsonArray inOrder(const QJsonArray& projects, const QString& order) {
    return sorted(projects, [&](const QJsonObject& project) {
        if (order == u"newest")
            return double(QDateTime::fromString(project[u"publishedAt"].toString(), Qt::ISODate).toSecsSinceEpoch());
        return project[order == u"favorites" ? u"rankFavorite"_s : u"rank"_s].toDouble();
    });
}

// Without anything that says which, there are none.
bool hasRule(const QJsonObject& gallery) {
    return !gallery[u"filterTags"].toArray().isEmpty() || !gallery[u"combineTags"].toArray().isEmpty() ||
           !gallery[u"projectIds"].toArray().isEmpty() || !gallery[u"vectorQuery"].toString().isEmpty() ||
           gallery[u"timeFilter"].toString(u"all"_s) != u"all" || gallery[u"favorite"].toBool();
}

QJsonArray ofGallery(Call& call, const QJsonObject& gallery) {
    // Must come before the filter is built, since projects() takes empty lists as no condition and
    // would return the whole catalogue for such a gallery.
    if (!hasRule(gallery)) return {};
    const QJsonObject filter{{u"tags"_s, gallery[u"filterTags"].toArray()},
                             {u"combineTags"_s, gallery[u"combineTags"].toArray()},
                             {u"projectIds"_s, gallery[u"projectIds"].toArray()}};
    return inOrder(projects(call, filter), gallery[u"projectSort"].toString());
}

QJsonArray ofTag(Call& call, const QJsonValue& identifier) {
    // The list has one entry even when the identifier is missing. It then reads as 0 and fits only
    // projects with the tag 0, where an empty list would let all of them through.
    return inOrder(projects(call, {{u"tags"_s, QJsonArray{identifier}}}), {});
}

QJsonObject withPreviews(QJsonObject section, const QJsonArray& projects) {
    QJsonArray previews;
    // Of 50 projects the first 36 in the given order are kept, of 5 all 5. The section came as a
    // copy, so the stored record does not get the previews.
    for (qsizetype i = 0; i < std::min(projects.size(), previewsInSection); ++i)
        previews.append(projects[i]);
    section[u"previewProjects"] = previews;
    return section;
}

QJsonArray galleriesWithPreviews(Call& call, const Condition& isWanted) {
    QJsonArray galleries;
    // The previews go through projects(), so type and ratio in the caller's body narrow them too.
    // A gallery that loses its projects that way stays in the list with empty previews.
    for (const auto& gallery : filtered(call.records[u"galleries"_s], isWanted))
        galleries.append(withPreviews(gallery.toObject(), ofGallery(call, gallery.toObject())));
    return galleries;
}

QJsonArray tagsWithPreviews(Call& call, const Condition& isWanted) {
    QJsonArray tags;
    for (const auto& tag : filtered(call.records[u"tags"_s], isWanted))
        tags.append(withPreviews(tag.toObject(), ofTag(call, tag[u"identifier"])));
    return tags;
}

// Tags also go by their number.
bool isNamed(const QJsonObject& record, const QString& query) {
    if (query.isEmpty() || record[u"name"].toString().contains(query, Qt::CaseInsensitive)) return true;
    // Without the first test, a record that has no identifier would read as 0 and be found by the
    // query "0". The number must fit as a whole, so "12" does not find 123, while names and
    // translations fit in part.
    if (!record[u"identifier"].isUndefined() && QString::number(record[u"identifier"].toInteger()) == query)
        return true;
    const QJsonObject translations = record[u"translationsMap"].toObject();
    return std::any_of(translations.begin(), translations.end(),
                       [&](const auto& text) { return text.toString().contains(query, Qt::CaseInsensitive); });
}

Answer searchBySource(Call& call) {
    const QJsonValue galleryId = call.body[u"galleryId"];
    // A gallery goes before a tag when the body names both. An unknown gallery ends in a 404, but
    // a tag that no project has gives an empty page.
    if (galleryId.isUndefined()) return page(call, ofTag(call, call.body[u"tagIdentifier"]));
    const QJsonArray& galleries = call.records[u"galleries"_s];
    return page(call, ofGallery(call, galleries[placeOf(galleries, galleryId.toString())].toObject()));
}

Answer searchByColor(Call& call) {
    const QJsonObject wanted = call.body[u"color"].toObject();
    const QJsonObject tolerance = call.body[u"tolerance"].toObject();
    const double leastWeight = call.body[u"minWeight"].toDouble();
    const auto weight = [&](const QJsonObject& project) {
        double weight = 0;
        for (const auto& color : project[u"keyColors"].toArray()) {
            const auto isNear = [&](QStringView part) {
                double distance = std::abs(color[part].toDouble() - wanted[part].toDouble());
                // Hue is a circle of 360 degrees: 350 and 10 differ by 340 on the line, but by
                // only 20 the other way round.
                if (part == u"h") distance = std::min(distance, 360 - distance);
                // A part without a tolerance never rules a color out.
                return distance <= tolerance[part].toDouble(HUGE_VAL);
            };
            // The heaviest of the near colors counts, not their sum. With none near the weight
            // stays 0, which the strict comparison below drops when minWeight is 0 or missing.
            if (isNear(u"h") && isNear(u"s") && isNear(u"v")) weight = std::max(weight, color[u"weight"].toDouble(1));
        }
        return weight;
    };
    const auto isColored = [&](const QJsonObject& project) { return weight(project) > leastWeight; };
    return page(call, sorted(filtered(projects(call), isColored), weight));
}

Answer scored(Call& call, const std::function<double(const QJsonObject&)>& score, double leastScore) {
    QJsonArray items;
    for (const auto& project : sorted(projects(call), score)) {
        QJsonObject item = project.toObject();
        // The score is worked out again after sorting, so the function must give the same number
        // for the same project, or the items would not stand in the order of their scores.
        item[u"score"] = score(item);
        // The score must be above the least one: with 0, projects without any match disappear,
        // also from the total.
        if (item[u"score"].toDouble() > leastScore) items.append(item);
    }
    const Answer part = page(call, items);
    return {
        QJsonObject{{u"items"_s, part.data}, {u"total"_s, part.meta[u"total"]}, {u"hasMore"_s, part.meta[u"hasMore"]}},
        part.meta};
}

QString platformOf(const Call& call) {
    return QString::fromUtf8(call.headers.value("x-client-platform", "ios"));
}

// Every word of the query that begins a word of the project's description counts.
Answer semantic(Call& call) {
    const QString words = call.body[u"query"].toString().trimmed();
    // Only the first page counts as a search, so scrolling on does not raise the number. Spaces
    // around the query and capitals are dropped, so "Sun " and "sun" are counted together.
    const bool isFirstPage = call.path == u"search/semantic" && call.body[u"offset"].toInteger() == 0;
    if (isFirstPage && !words.isEmpty()) call.records.numbers().add(u"searches"_s, words.toLower(), platformOf(call));

    const QStringList query = call.body[u"query"].toString().toLower().split(u' ', Qt::SkipEmptyParts);
    const auto score = [&](const QJsonObject& project) {
        const QStringList words = project[u"words"].toString().toLower().split(u' ');
        const auto isIn = [&](const QString& wanted) {
            return std::ranges::any_of(words, [&](const QString& word) { return word.startsWith(wanted); });
        };
        // For "red sun", a project with the words "sunny beach" scores 1 of 2, so 0.5, as "sunny"
        // begins with "sun". An empty query gives every project 1, which keeps the stored order
        // and avoids dividing by 0.
        return query.isEmpty() ? 1 : double(std::ranges::count_if(query, isIn)) / double(query.size());
    };
    return scored(call, score, 0);
}

Answer similar(Call& call) {
    const QJsonArray& all = call.records[u"projects"_s];
    const QString id = call.body[u"projectId"].toString();
    const auto tags = numbers(all[placeOf(all, id)][u"tags"]);
    const auto score = [&](const QJsonObject& project) {
        // The source itself gets 0, which is not above a minScore of 0, so it is not listed as
        // similar to itself.
        if (project[u"_id"] == id) return 0.0;
        const auto others = numbers(project[u"tags"]);
        // Shared tags divided by the tags of both together: {1, 2, 3} and {2, 3, 4} share 2 of 4,
        // which gives 0.1 + 0.9 * 0.5 = 0.55. The 0.1 keeps projects without a shared tag above 0,
        // so they follow at the end. The least divisor of 1 is for two projects without tags.
        return 0.1 + 0.9 * double((QSet(others) & tags).size()) /
                         double(std::max<qsizetype>((QSet(others) | tags).size(), 1));
    };
    Answer answer = scored(call, score, call.body[u"minScore"].toDouble());
    QJsonObject data = answer.data.toObject();
    data[u"sourceProjectId"] = id;
    answer.data = data;
    return answer;
}

// The same person gets the same order.
Answer recommendations(Call& call) {
    const QString user = call.body[u"userId"].toString();
    return page(call, sorted(projects(call), [&](const QJsonObject& project) {
                    // The hash of person and project gives 0 to 999, and the rank is added: 250
                    // and a rank of 40 make 290. A rise in rank can therefore still move a project
                    // forward.
                    return double(qHash(user + project[u"_id"].toString()) % 1000) + project[u"rank"].toDouble();
                }));
}

Answer random(Call& call) {
    QJsonArray shuffled = sorted(projects(call, call.body[u"filter"].toObject()),
                                 [](const QJsonObject&) { return QRandomGenerator::global()->generateDouble(); });
    // A missing limit reads as 0 and leaves nothing, so the body has to name one.
    while (shuffled.size() > call.body[u"limit"].toInteger())
        shuffled.removeLast();
    return {shuffled};
}

Answer updateRank(Call& call) {
    QJsonArray& projects = call.records[u"projects"_s];
    const qsizetype place = placeOf(projects, call.body[u"projectId"].toString());
    QJsonObject project = projects[place].toObject();
    const QString key = call.body[u"favorite"].toBool() ? u"rankFavorite"_s : u"rank"_s;
    // A project without this rank starts at 0 and gets 1. The object is a copy, so the new rank
    // counts only once it is written back.
    project[key] = project[key].toInteger() + 1;
    projects[place] = project;
    call.records.numbers().add(call.body[u"favorite"].toBool() ? u"favorites"_s : u"downloads"_s,
                               project[u"_id"].toString(), platformOf(call), call.body[u"lang"].toString());
    return {QJsonObject{{u"updated"_s, true}, {u"dailyUpdated"_s, true}}};
}

// Nothing refers to this object by name; constructing it enters the paths into the shared table.
const Calls catalogue{
    {"projects/search",
     [](Call& call) {
         return page(call, inOrder(projects(call, call.body[u"filter"].toObject()), call.body[u"sort"].toString()));
     }},
    {"projects/searchBySource", searchBySource},
    {"projects/searchByColor", searchByColor},
    {"projects/random", random},
    {"projects/updateRank", updateRank},
    {"recommendations/feed", recommendations},
    {"search/semantic", semantic},
    {"search/similar", similar},
    {"tags/search",
     [](Call& call) {
         return page(call, tagsWithPreviews(call, [&](const QJsonObject& tag) {
                         // A body without "hidden" gets hidden and visible tags alike; only false
                         // leaves the hidden ones out.
                         return isOfType(tag, call.body[u"projectType"]) &&
                                isNamed(tag, call.body[u"query"].toString()) && agrees(call, tag, "hidden", false);
                     }));
     }},
    {"tags/getByIdentifiers",
     [](Call& call) {
         // The reply keeps the order of the stored tags, not that of the request, and numbers that
         // no tag has are passed over without an error.
         const auto wanted = numbers(call.body[u"identifiers"]);
         return Answer{tagsWithPreviews(
             call, [&](const QJsonObject& tag) { return wanted.contains(tag[u"identifier"].toInteger()); })};
     }},
    {"tags/getByIds",
     [](Call& call) {
         const auto wanted = texts(call.body[u"ids"]);
         return Answer{
             tagsWithPreviews(call, [&](const QJsonObject& tag) { return wanted.contains(tag[u"_id"].toString()); })};
     }},
    {"galleries/search",
     [](Call& call) {
         return page(call, galleriesWithPreviews(call, [&](const QJsonObject& gallery) {
                         // A gallery that says nothing about it counts as published and as no
                         // test.
                         return isOfType(gallery, call.body[u"projectType"]) &&
                                isNamed(gallery, call.body[u"query"].toString()) &&
                                agrees(call, gallery, "published", true) && agrees(call, gallery, "test", false);
                     }));
     }},
    {"galleries/getByIds",
     [](Call& call) {
         const auto wanted = texts(call.body[u"ids"]);
         // Neither "published" nor "test" is looked at here, so a caller that must not show such
         // galleries has to check them itself, as the feed does.
         return Answer{galleriesWithPreviews(
             call, [&](const QJsonObject& gallery) { return wanted.contains(gallery[u"_id"].toString()); })};
     }},
};

} // namespace
