// What people write in the stores, and what Vantile answers.

#include "tools/backend/Call.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

// Serves the review console from the stored records: searching, reading one review, writing reply
// variants, keeping drafts, sending replies and storing a config for each app and store. A stored
// record pairs the review with its enrichment, and row() flattens the two into the shape that
// search() returns and that fits() and write() test. Changes go through a QJsonValueRef into the
// records: enrich() and reply() copy the record out, alter the copy and assign it back. In a
// batch, isRefused() has to come before reply(), since it decides whether the reply is sent at
// all.
const QString refusal = u"The store did not answer"_s;

// Stored is what "admin/reviews/get" answers: {"review": …, "enrichment": …}.
QJsonValueRef find(Call& call, const QJsonValue& key) {
    // Has to be a reference, or callers would write into a copy that is gone when this returns.
    QJsonArray& all = call.records[u"reviews"_s];
    const auto found = std::find_if(all.begin(), all.end(), [&](const QJsonValue& each) {
        const QJsonValue review = each[u"review"];
        return review[u"appKey"] == key[u"appKey"] && review[u"store"] == key[u"store"] &&
               review[u"externalReviewId"] == key[u"externalReviewId"];
    });
    if (found == all.end()) throw Refusal{404, u"not_found"_s, u"There is no such review."_s};
    return *found;
}

// Without a selectedVariantIndex this takes variant 0. An index outside the list, or a review
// without variants, gives an undefined value, which later reads as empty text.
QJsonValue chosenVariant(const QJsonValue& ai) {
    return ai[u"replyVariants"][int(ai[u"selectedVariantIndex"].toInteger())];
}

QJsonObject row(const QJsonValue& stored) {
    const QJsonObject review = stored[u"review"].toObject();
    const QJsonValue ai = stored[u"enrichment"][u"ai"];
    const QJsonValue response = review[u"response"];
    QJsonObject row{{u"id"_s, review[u"store"].toString() + u'-' + review[u"externalReviewId"].toString()},
                    {u"hasResponse"_s, response.isObject()},
                    {u"needsResponse"_s, !response.isObject()},
                    {u"isResponseOutdated"_s, response.isObject() && review[u"reviewLastChangedAt"].toString() >
                                                                         review[u"responseLastChangedAt"].toString()},
                    {u"hasAi"_s, ai.isObject()},
                    {u"hasDraft"_s, stored[u"enrichment"][u"draft"].isObject()}};
    // Leaves absent and null values out of the row altogether, so a reader has to expect a missing
    // member rather than null.
    const auto take = [&](const char* key, const QJsonValue& value) {
        if (!value.isUndefined() && !value.isNull()) row[QLatin1String(key)] = value;
    };
    for (const char* key : {"appKey",
                            "appDisplayName",
                            "store",
                            "externalReviewId",
                            "storeAppId",
                            "rating",
                            "title",
                            "body",
                            "reviewerNickname",
                            "territory",
                            "createdDate",
                            "reviewUpdatedDate",
                            "reviewStatus",
                            "appVersion",
                            "isEdited",
                            "likeCount",
                            "dislikeCount",
                            "reviewLastChangedAt",
                            "responseLastChangedAt",
                            "lastChangedAt"})
        take(key, review[QLatin1String(key)]);
    take("responseState", response[u"state"]);
    // The same value as responseState, under the name that fits() filters by.
    take("responseStateGroup", response[u"state"]);
    take("responseLastModifiedDate", response[u"lastModifiedDate"]);
    take("sendStatus", stored[u"enrichment"][u"send"][u"status"]);
    take("selectedVariantIndex", ai[u"selectedVariantIndex"]);
    take("reviewTextRu", ai[u"reviewTextRu"]);
    take("selectedVariantText", chosenVariant(ai)[u"textOriginal"]);
    return row;
}

// "all", a word for yes, and any other for no.
bool passes(const QJsonValue& filter, QStringView yes, bool is) {
    const QString word = filter.toString(u"all"_s);
    // With yes as "answered", the filter "unanswered" makes the inner comparison false, so only a
    // review where `is` is false passes. A missing filter reads as "all".
    return word == u"all" || (word == yes) == is;
}

// Whether the filter of a search, or of what is to be answered, lets the review through.
bool fits(const QJsonValue& stored, const QJsonValue& filter) {
    // Works on the flattened row, so a filter member has to bear the name that row() gives it. An
    // undefined filter lets every review through, because each test below passes when its member
    // is missing.
    const QJsonObject each = row(stored);
    const auto isEither = [&](QStringView key) {
        return filter[key].toString(u"all"_s) == u"all" || filter[key] == each[key];
    };
    // Unlike isEither(), this knows no "all": only leaving the member out lifts the condition.
    // Values compare with their type, so a rating of "5" as text does not match the number 5.
    const auto agrees = [&](QStringView key, const QJsonValue& value) {
        return filter[key].isUndefined() || filter[key] == value;
    };
    // The spaces keep the last word of one part from running into the first word of the next,
    // which would give false matches.
    const QString text = each[u"title"].toString() + u' ' + each[u"body"].toString() + u' ' +
                         each[u"reviewTextRu"].toString() + u' ' + each[u"reviewerNickname"].toString();
    return isEither(u"store") && isEither(u"appKey") && isEither(u"responseStateGroup") &&
           agrees(u"rating", each[u"rating"]) && agrees(u"reviewType", stored[u"enrichment"][u"ai"][u"reviewType"]) &&
           passes(filter[u"answered"], u"answered", each[u"hasResponse"].toBool()) &&
           passes(filter[u"hasAi"], u"yes", each[u"hasAi"].toBool()) &&
           passes(filter[u"responseOutdated"], u"yes", each[u"isResponseOutdated"].toBool()) &&
           text.contains(filter[u"query"].toString(), Qt::CaseInsensitive);
}

Answer search(Call& call) {
    QJsonArray rows;
    for (const auto& stored : call.records[u"reviews"_s]) {
        if (fits(stored, call.body)) rows.append(row(stored));
    }
    return page(call, rows);
}

// Changes one part of what the console has added to a review: "ai", "draft" or "send".
void enrich(QJsonValueRef stored, const QString& part, const QJsonObject& changes) {
    QJsonObject record = stored.toObject();
    QJsonObject enrichment = record[u"enrichment"].toObject();
    QJsonObject content = enrichment[part].toObject();
    for (auto each = changes.begin(); each != changes.end(); ++each)
        content[each.key()] = each.value();
    // The objects are copies at each level, so they go back from the inside out; leaving out one
    // of these assignments would lose the change.
    enrichment[part] = content;
    record[u"enrichment"] = enrichment;
    stored = record;
}

// Replaces any earlier response as a whole. The responseId comes from the review's own id, so a
// second reply bears the same one.
void reply(QJsonValueRef stored, const QString& text) {
    QJsonObject record = stored.toObject();
    QJsonObject review = record[u"review"].toObject();
    review[u"response"] = QJsonObject{{u"responseId"_s, u"reply-"_s + review[u"externalReviewId"].toString()},
                                      {u"responseBody"_s, text},
                                      {u"state"_s, u"moderation"_s},
                                      {u"lastModifiedDate"_s, now()}};
    stamp(review, {"responseLastChangedAt", "lastChangedAt"});
    record[u"review"] = review;
    // Has to come before enrich(), which reads the record anew from `stored` and would otherwise
    // work on one without the response.
    stored = record;
    enrich(stored, u"send"_s, {{u"status"_s, u"sent"_s}, {u"sentText"_s, text}, {u"sentAt"_s, now()}});
}

// Some samples have "refusals": so many times the store won't take the reply when it comes with others.
bool isRefused(QJsonValueRef stored) {
    QJsonObject record = stored.toObject();
    const qint64 left = record.value(u"refusals").toInteger();
    if (left == 0) return false;
    record[u"refusals"] = left - 1;
    // Written back first, because enrich() starts from the stored record; the other way round,
    // this older copy would wipe out the failed status.
    stored = record;
    enrich(stored, u"send"_s, {{u"status"_s, u"failed"_s}, {u"lastAttemptAt"_s, now()}, {u"lastError"_s, refusal}});
    return true;
}

// Each key ends up as sent, skipped or failed, so the three add up to requested. An unknown key is
// none of these: find() throws and ends the batch.
Answer sendBatch(Call& call) {
    qint64 sent = 0;
    QJsonArray skipped;
    QJsonArray failed;
    const QJsonArray keys = call.body[u"reviewKeys"].toArray();
    for (const auto& key : keys) {
        const QJsonValueRef stored = find(call, key);
        const QJsonValue enrichment = QJsonValue(stored)[u"enrichment"];
        // A variantIndex in the body holds for all reviews of the batch; without it, each review
        // uses the variant chosen for it.
        const QJsonValue variant =
            call.body.contains(u"variantIndex")
                ? enrichment[u"ai"][u"replyVariants"][int(call.body[u"variantIndex"].toInteger())]
                : chosenVariant(enrichment[u"ai"]);
        const QString text =
            (call.body[u"source"] == u"draft"_s ? enrichment[u"draft"][u"text"] : variant[u"textOriginal"]).toString();
        // Checked before isRefused(), so that a review with nothing to send doesn't use up a
        // refusal.
        if (text.isEmpty()) {
            skipped.append(
                QJsonObject{{u"reviewId"_s, key[u"externalReviewId"]}, {u"reason"_s, u"There is no reply yet"_s}});
        } else if (isRefused(stored)) {
            failed.append(QJsonObject{{u"reviewId"_s, key[u"externalReviewId"]}, {u"error"_s, refusal}});
        } else {
            reply(stored, text);
            ++sent;
        }
    }
    return {
        QJsonObject{{u"requested"_s, keys.size()}, {u"sent"_s, sent}, {u"skipped"_s, skipped}, {u"failed"_s, failed}}};
}

// Replies that fit any review, in place of a model's.
Answer write(Call& call) {
    qint64 queued = 0;
    const QJsonArray keys = call.body[u"reviewKeys"].toArray();
    // `stored` is a copy of the reference, not of the record, so enrich() below still changes the
    // records.
    for (auto stored : call.records[u"reviews"_s]) {
        const QJsonObject each = row(stored);
        const auto isMeant = [&](const QJsonValue& key) {
            return key[u"store"] == each[u"store"] && key[u"externalReviewId"] == each[u"externalReviewId"];
        };
        // Named keys take the place of the filter, and of includeAnswered with it: a review asked
        // for by key is taken even when it has a response.
        const bool isWanted = keys.isEmpty()
                                  ? fits(stored, call.body[u"filter"]) &&
                                        (call.body[u"includeAnswered"].toBool() || !each[u"hasResponse"].toBool())
                                  : std::ranges::any_of(keys, isMeant);
        if (!isWanted || (each[u"hasAi"].toBool() && !call.body[u"force"].toBool())) continue;
        // With force this merges into the older part, so members such as reviewTextRu survive. The
        // index goes back to 0 because the list it pointed into is replaced.
        enrich(stored, u"ai"_s,
               {{u"sourceHash"_s, u"local"_s},
                {u"promptHash"_s, u"local"_s},
                {u"model"_s, u"sample"_s},
                {u"generatedAt"_s, now()},
                {u"selectedVariantIndex"_s, 0},
                {u"replyVariants"_s, call.records[u"replies"_s]}});
        ++queued;
    }
    // A filter has no number of its own to ask for, so skipped is then 0. With 3 keys, one of
    // which already has variants, and no force, requested is 3, queued 2 and skipped 1. The chunks
    // round up: 41 queued give 60 / 20 = 3, and none give 0.
    const qint64 requested = keys.isEmpty() ? queued : keys.size();
    return {QJsonObject{{u"runId"_s, u"run-"_s + now()},
                        {u"source"_s, keys.isEmpty() ? u"filter"_s : u"keys"_s},
                        {u"requested"_s, requested},
                        {u"queued"_s, queued},
                        {u"replaced"_s, call.body[u"force"].toBool() ? queued : 0},
                        {u"skipped"_s, requested - queued},
                        {u"chunkSize"_s, 20},
                        {u"chunks"_s, (queued + 19) / 20}}};
}

// When nothing is stored for the app and store, the answer is a fresh config with no extra prompt,
// so reading never fails and the upsert has something to start from.
QJsonObject config(const Call& call) {
    for (const auto& each : call.records[u"reviewConfigs"_s]) {
        if (each[u"appKey"] == call.body[u"appKey"] && each[u"store"] == call.body[u"store"]) return each.toObject();
    }
    return {{u"appKey"_s, call.body[u"appKey"]}, {u"store"_s, call.body[u"store"]}, {u"promptExtra"_s, QString()}};
}

const QJsonObject done{{u"updated"_s, true}};

const Calls calls{
    {"admin/reviews/search", search},
    {"admin/reviews/get",
     [](Call& call) {
         QJsonObject record = find(call, call.body).toObject();
         // Taken out of a copy, so the stored record keeps its refusals for the batches to come.
         record.remove(u"refusals");
         record.remove(u"copyOf");
         return Answer{record};
     }},
    {"admin/reviews/ai/enrich", write},
    {"admin/reviews/enrichment/setSelectedVariant",
     [](Call& call) {
         enrich(find(call, call.body), u"ai"_s, {{u"selectedVariantIndex"_s, call.body[u"variantIndex"]}});
         return Answer{done};
     }},
    {"admin/reviews/enrichment/updateDraft",
     [](Call& call) {
         enrich(find(call, call.body), u"draft"_s, {{u"text"_s, call.body[u"text"]}, {u"updatedAt"_s, now()}});
         return Answer{done};
     }},
    {"admin/reviews/sendResponse",
     [](Call& call) {
         // A single reply doesn't ask isRefused(), so it goes through even while refusals are
         // left, and leaves their number alone.
         reply(find(call, call.body), call.body[u"responseText"].toString());
         return Answer{done};
     }},
    {"admin/reviews/sendResponseBatch", sendBatch},
    {"admin/reviews/config/get", [](Call& call) { return Answer{config(call)}; }},
    {"admin/reviews/config/upsert",
     [](Call& call) {
         QJsonArray& configs = call.records[u"reviewConfigs"_s];
         QJsonObject changed = config(call);
         // Finds the old entry by comparing whole objects, so this must run before `changed` is
         // altered. Going backwards keeps removeAt() from shifting entries that are still to be
         // looked at.
         for (qsizetype i = configs.size() - 1; i >= 0; --i) {
             if (configs[i] == changed) configs.removeAt(i);
         }
         changed[u"promptExtra"] = call.body[u"promptExtra"];
         changed[u"updatedAt"] = now();
         configs.append(changed);
         return Answer{done};
     }},
};

} // namespace
