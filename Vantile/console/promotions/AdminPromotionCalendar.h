#pragma once

#include "Vantile/console/promotions/AdminPromotionsView.h"

// The section with a month, and with what is planned for the chosen day.
View AdminPromotionCalendar(const Ref<AdminPromotionsView::State>& s);

// Six whole weeks, from the one with the first of the month.
std::vector<Date> calendarGridDays(Date month);

// A row with a title between two buttons, which lead one step back and forward. `title` tells what stands there.
View AdminPagingHeader(const std::function<QString(int step)>& title, const std::function<void(int step)>& move);
