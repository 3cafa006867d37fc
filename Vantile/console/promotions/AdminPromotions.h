#pragma once

#include "Vantile/admin/PromotionsAPI.h"

#include <QStringList>

// What promotions and holidays say about themselves.

using Promotion = PromotionsAPI::Promotion;
using Promotions = std::vector<Promotion>;
using HolidayDefinition = PromotionsAPI::HolidayDefinition;

// Older promotions have a start and an end in place of a list of dates.
std::vector<PromotionsAPI::DateRange> fallbackDateRanges(const Promotion& promotion);
std::vector<PromotionsAPI::DateRange> dateRangesOf(const Promotion& promotion);
// "Jan 2, 2026 — Jan 8, 2026", and without a year if it comes back in every one.
QStringList promotionRangeTexts(const Promotion& promotion);
// Whether the promotion was planned for this holiday in this year.
bool matches(const Promotion& promotion, const HolidayDefinition& holiday);
// By place, by priority, and by when they begin.
bool comesBefore(const Promotion& one, const Promotion& other);

QString displayTitle(const HolidayDefinition& holiday);
QString activityText(const Promotion& promotion);

// The earlier date comes first.
PromotionsAPI::DateRange orderedRange(Date one, Date other);
