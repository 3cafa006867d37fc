#pragma once

#include "Vantile/admin/AdminReview.h"
#include "platform/declarative/View.h"

// A review in the list: who wrote where, what, and how far the reply is. While several are being chosen it is no link.
View AdminReviewRowView(const AdminReviewListItem& review, bool selectionMode);

// A word or two, smaller than a chip.
View AdminReviewBadge(const View& label, const UIColor& color);
