/*
 * Names the keys of promotion requests and replies, posts the promotion commands and gives the
 * title for a promotion's source. A promotion's two ids and its position are read through helpers
 * that accept more than one form; the other fields go straight to the coder. The calls that list
 * promotions, calendar days or holidays return the data with its meta, while create, update,
 * setActive and checkConflicts return the data alone.
 */
#include "Vantile/admin/PromotionsAPI.h"

#include "platform/foundation/Localized.h"

#include <cmath>

using namespace Qt::StringLiterals;

// Anything but holiday gets the manual title, so a new source type would be shown as manual until
// it has a case here.
QString title(PromotionsAPI::PromotionSourceType type) {
    return type == PromotionsAPI::PromotionSourceType::holiday ? localized("admin.promotions.source.holiday")
                                                               : localized("admin.promotions.source.manual");
}

namespace {

// "abc" or {"$oid": "abc"}
void objectId(Coder& c, std::string_view key, QString& id) {
    // Only reading accepts both forms. An id that came as {"$oid": "abc"} is written back as
    // "abc".
    if (c.isWriting()) return c.required(key, id);
    const Value& stored = c.source()[key];
    // Plain text is tried first, then the wrapped form. If neither gives text, decoding stops with
    // an error, so the old content of id is not mistaken for a value that was read.
    const auto text = stored.text() ? stored.text() : stored["$oid"].text();
    if (!text) throw c.corrupted(u"Expected object id string"_s, key);
    id = *text;
}

// Fractions are cut.
void lenientInteger(Coder& c, std::string_view key, qint64& number) {
    if (c.isWriting()) return c.required(key, number);
    const Value& stored = c.source()[key];
    const auto whole = stored.integer();
    const auto real = stored.real();
    // The range has to be checked before the cast below: 0x1p63 is 9223372036854775808, one more
    // than the largest qint64, and converting a real that does not fit is undefined in C++. The
    // check matters only when there is no integer to use.
    if (!whole && (!real || std::abs(*real) >= 0x1p63)) throw c.corrupted(u"Expected numeric value"_s, key);
    // An integer wins if there is one, since a double cannot hold every whole number beyond 2 to
    // the power of 53. Otherwise the cast cuts towards zero: 2.9 becomes 2 and -2.9 becomes -2.
    number = whole ? *whole : qint64(*real);
}

} // namespace

void PromotionsAPI::DateRange::fields(Coder& c) {
    c.required("startDate", startDate);
    c.required("endDate", endDate);
}

void PromotionsAPI::Promotion::fields(Coder& c) {
    // The key is _id here, while the update and setActive requests send the id as id.
    objectId(c, "_id", id);
    c.optional("projectType", projectType);
    objectId(c, "galleryId", galleryId);
    lenientInteger(c, "position", position);
    c.optional("priority", priority);
    // A list of ranges and a single start and end are both optional, so code that shows the dates
    // has to cope with either form being absent.
    c.optional("dateRanges", dateRanges);
    c.optional("startDate", startDate);
    c.optional("endDate", endDate);
    c.optional("name", name);
    c.optional("description", description);
    c.optional("sourceType", sourceType);
    c.optional("holidayKey", holidayKey);
    c.optional("repeatAnnually", repeatAnnually);
    c.optional("isActive", isActive);
    c.optional("createdAt", createdAt);
    c.optional("updatedAt", updatedAt);
}

void PromotionsAPI::ConflictsResponse::fields(Coder& c) {
    c.required("hasConflicts", hasConflicts);
    c.required("conflicts", conflicts);
}

// The days hold full promotions, so the lenient reading of ids and position applies to them as
// well.
void PromotionsAPI::CalendarDay::fields(Coder& c) {
    c.required("date", date);
    c.required("promotions", promotions);
}

void PromotionsAPI::HolidayDefinition::fields(Coder& c) {
    c.required("key", key);
    c.required("name", name);
    c.optional("emoji", emoji);
    c.required("holidayDate", holidayDate);
    c.required("startDate", startDate);
    c.required("endDate", endDate);
    c.required("defaultPosition", defaultPosition);
    c.required("defaultPriority", defaultPriority);
    c.optional("projectTypes", projectTypes);
}

void PromotionsAPI::ListRequest::fields(Coder& c) {
    c.optional("activeOnly", activeOnly);
    c.optional("currentOnly", currentOnly);
    c.optional("fromDate", fromDate);
    c.optional("toDate", toDate);
    c.optional("galleryId", galleryId);
    c.optional("projectType", projectType);
    c.optional("sourceType", sourceType);
    c.optional("holidayKey", holidayKey);
}

void PromotionsAPI::UpcomingRequest::fields(Coder& c) {
    c.optional("days", days);
    c.optional("projectType", projectType);
}

void PromotionsAPI::CalendarRequest::fields(Coder& c) {
    c.required("fromDate", fromDate);
    c.required("toDate", toDate);
    c.optional("projectType", projectType);
}

void PromotionsAPI::HolidaysRequest::fields(Coder& c) {
    c.required("year", year);
    c.optional("projectType", projectType);
}

void PromotionsAPI::SetActiveRequest::fields(Coder& c) {
    c.required("id", id);
    c.required("isActive", isActive);
}

// A new promotion has to name its project type, gallery and position, which UpdateRequest leaves
// optional. The other keys are the same in both, so a new setting usually belongs in both, and in
// Promotion if it is to be read back.
void PromotionsAPI::CreateRequest::fields(Coder& c) {
    c.required("projectType", projectType);
    c.required("galleryId", galleryId);
    c.required("position", position);
    c.optional("priority", priority);
    c.optional("startDate", startDate);
    c.optional("endDate", endDate);
    c.optional("dateRanges", dateRanges);
    c.optional("name", name);
    c.optional("description", description);
    c.optional("sourceType", sourceType);
    c.optional("holidayKey", holidayKey);
    c.optional("repeatAnnually", repeatAnnually);
    c.optional("isActive", isActive);
}

void PromotionsAPI::UpdateRequest::fields(Coder& c) {
    // Required because it says which promotion is meant; all that follows may be left empty.
    c.required("id", id);
    c.optional("projectType", projectType);
    c.optional("galleryId", galleryId);
    c.optional("position", position);
    c.optional("priority", priority);
    c.optional("startDate", startDate);
    c.optional("endDate", endDate);
    c.optional("dateRanges", dateRanges);
    c.optional("name", name);
    c.optional("description", description);
    c.optional("sourceType", sourceType);
    c.optional("holidayKey", holidayKey);
    c.optional("repeatAnnually", repeatAnnually);
    c.optional("isActive", isActive);
}

// Asks with a position and dates instead of the id of a stored promotion, so the question can be
// put before the promotion has been created.
void PromotionsAPI::CheckConflictsRequest::fields(Coder& c) {
    c.optional("projectType", projectType);
    c.required("position", position);
    c.required("startDate", startDate);
    c.required("endDate", endDate);
    c.optional("excludeId", excludeId);
    c.optional("repeatAnnually", repeatAnnually);
    c.optional("sourceType", sourceType);
    c.optional("holidayKey", holidayKey);
}

// No dataOf here: it would drop the meta that callers of this method get.
auto PromotionsAPI::list(const ListRequest& request) const -> Task<DataAndMeta<Promotions>> {
    return client.postAsAdmin<Promotions>(u"promotions/list"_s, request);
}

auto PromotionsAPI::upcoming(const UpcomingRequest& request) const -> Task<DataAndMeta<Promotions>> {
    return client.postAsAdmin<Promotions>(u"promotions/upcoming"_s, request);
}

auto PromotionsAPI::calendar(const CalendarRequest& request) const -> Task<DataAndMeta<std::vector<CalendarDay>>> {
    return client.postAsAdmin<std::vector<CalendarDay>>(u"promotions/calendar"_s, request);
}

auto PromotionsAPI::holidays(const HolidaysRequest& request) const
    -> Task<DataAndMeta<std::vector<HolidayDefinition>>> {
    return client.postAsAdmin<std::vector<HolidayDefinition>>(u"promotions/holidays"_s, request);
}

auto PromotionsAPI::create(const CreateRequest& request) const -> Task<Promotion> {
    return dataOf(client.postAsAdmin<Promotion>(u"promotions/create"_s, request));
}

auto PromotionsAPI::update(const UpdateRequest& request, const std::optional<UpdateRequest>& before) const
    -> Task<Promotion> {
    // If only the position went from 3 to 5 since before, the position is the change to send, and
    // the fields that stayed the same need not travel.
    return dataOf(client.postAsAdmin<Promotion>(u"promotions/update"_s, changesSince(before, request)));
}

auto PromotionsAPI::setActive(const QString& id, bool isActive) const -> Task<Promotion> {
    // The members are filled by their order, so SetActiveRequest has to keep id first and isActive
    // second.
    return dataOf(client.postAsAdmin<Promotion>(u"promotions/setActive"_s, SetActiveRequest{id, isActive}));
}

// There is no data to hand back, so the task carries no value.
Task<> PromotionsAPI::delete_(const QString& id) const {
    return sendDeletion(client, u"promotions/delete"_s, id);
}

// Neither create nor update calls this, so a caller who wants the check has to run it first and
// act on hasConflicts.
auto PromotionsAPI::checkConflicts(const CheckConflictsRequest& request) const -> Task<ConflictsResponse> {
    return dataOf(client.postAsAdmin<ConflictsResponse>(u"promotions/checkConflicts"_s, request));
}
