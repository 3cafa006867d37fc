/*
 * Works out when a promotion runs, how it reads, and which holiday it goes with, without any state
 * of its own. dateRangesOf() is the common way to the dates, so texts and holiday matching cope
 * with a list of ranges as well as with a single start and end. The rows use the texts, and the
 * view model uses the rest to match holidays and to fill and check forms.
 */
#include "Vantile/console/promotions/AdminPromotions.h"

#include "platform/foundation/DateTexts.h"
#include "platform/foundation/Localized.h"

#include <algorithm>
#include <limits>

using namespace Qt::StringLiterals;

using DateRange = PromotionsAPI::DateRange;

// Both dates are needed; with just one of them there is no range.
std::vector<DateRange> fallbackDateRanges(const Promotion& promotion) {
    if (!promotion.startDate || !promotion.endDate) return {};
    return {{*promotion.startDate, *promotion.endDate}};
}

// An empty list counts as given and comes back empty; start and end step in only when the list is
// absent.
std::vector<DateRange> dateRangesOf(const Promotion& promotion) {
    return promotion.dateRanges ? *promotion.dateRanges : fallbackDateRanges(promotion);
}

QStringList promotionRangeTexts(const Promotion& promotion) {
    const auto text = [isYearly = promotion.repeatAnnually.value_or(false)](Date date) {
        return isYearly ? dayAndMonthText(date) : dateText(date, DateStyle::Medium);
    };
    QStringList texts;
    for (const DateRange& range : dateRangesOf(promotion))
        texts << text(range.startDate) + u" — "_s + text(range.endDate);
    return texts;
}

// A yearly holiday promotion matches by key alone, whatever year its dates are in. Otherwise the
// dates must overlap, both ends included: Dec 20 to 24 meets a holiday from Dec 24 to 26.
bool matches(const Promotion& promotion, const HolidayDefinition& holiday) {
    if (promotion.repeatAnnually.value_or(false) &&
        promotion.sourceType == PromotionsAPI::PromotionSourceType::holiday && promotion.holidayKey == holiday.key)
        return true;
    std::vector<DateRange> ranges = dateRangesOf(promotion);
    if (ranges.empty()) ranges = fallbackDateRanges(promotion);
    return std::ranges::any_of(ranges, [&](const DateRange& range) {
        return range.startDate <= holiday.endDate && range.endDate >= holiday.startDate;
    });
}

bool comesBefore(const Promotion& one, const Promotion& other) {
    // The tuple is compared from left to right. Priority is negated so that the higher one goes
    // first: at the same position 200 comes before 100. The id settles what is still equal.
    const auto key = [](const Promotion& promotion) {
        const bool hasRanges = promotion.dateRanges && !promotion.dateRanges->empty();
        // Without any start the promotion sorts as if it had begun before all others.
        const Date start = hasRanges ? promotion.dateRanges->front().startDate
                                     : promotion.startDate.value_or(Date{-std::numeric_limits<double>::infinity()});
        return std::tuple(promotion.position, -promotion.priority.value_or(0), start, promotion.id);
    };
    return key(one) < key(other);
}

QString displayTitle(const HolidayDefinition& holiday) {
    const QString emoji = holiday.emoji.value_or(QString());
    return emoji.isEmpty() ? holiday.name : emoji + u' ' + holiday.name;
}

QString activityText(const Promotion& promotion) {
    return localized(promotion.isActive ? u"admin.promotions.row.active"_s : u"admin.promotions.row.inactive"_s);
}

DateRange orderedRange(Date one, Date other) {
    return {std::min(one, other), std::max(one, other)};
}
