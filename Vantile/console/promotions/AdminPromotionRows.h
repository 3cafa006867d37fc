#pragma once

#include "Vantile/console/promotions/AdminPromotionsViewModel.h"
#include "platform/declarative/View.h"

// Rows that lead to a promotion: all about it, or one line among others.
View AdminPromotionRowView(const Promotion& promotion, const Ref<AdminPromotionsViewModel>& model);
View AdminPromotionCompactRow(const Promotion& promotion, const Ref<AdminPromotionsViewModel>& model);
