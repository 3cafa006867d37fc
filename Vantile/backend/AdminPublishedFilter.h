/*
 * Names the choices of a filter by publication, with their raw texts and titles.
 */
#pragma once

#include "platform/foundation/RawValue.h"

enum class AdminPublishedFilter { all, published, unpublished };
/* Follows the order of the enumerators; keep both in step. */
constexpr auto rawTexts(AdminPublishedFilter) {
    return std::array{"all", "published", "unpublished"};
}

QString title(AdminPublishedFilter filter);
