/*
 * Names the keys under which a search and its nested options are coded. One fields method serves
 * reading and writing alike, so a renamed key changes both directions at once.
 */
#include "Vantile/backend/SearchModel.h"

#include "platform/foundation/Coder.h"

void AspectRatioFilterOptions::fields(Coder& c) {
    c.optional("target", target);
    c.optional("tolerance", tolerance);
    c.optional("min", min);
    c.optional("max", max);
}

void FilterOptions::fields(Coder& c) {
    c.optional("tagIdentifiers", tagIdentifiers);
    c.optional("tagIds", tagIds);
    c.optional("tagFilterIds", tagFilterIds);
    c.optional("projectIds", projectIds);
    c.optional("combineTags", combineTags);
    c.optional("filterTags", filterTags);
    c.optional("aspectRatio", aspectRatio);
    c.optional("notEmpty", notEmpty);
    c.optional("randomInfinityProjects", randomInfinityProjects);
    c.optional("hsv", hsv);
    c.optional("noFeed", noFeed);
}

void TimeOptions::fields(Coder& c) {
    c.optional("timeFilter", timeFilter);
    c.optional("timeCustomFilter", timeCustomFilter);
    c.optional("timeFavoriteSort", timeFavoriteSort);
}

// Paging and language are required, and the rest may be absent. The two option groups are coded as
// nested objects under their own keys, through their own fields methods, so their conditions don't
// mix with the keys here.
void SearchModel::fields(Coder& c) {
    c.required("offset", offset);
    c.required("limit", limit);
    c.optional("query", query);
    c.required("lang", lang);
    c.optional("sort", sort);
    c.optional("published", published);
    c.optional("full", full);
    c.optional("test", test);
    c.optional("filterOptions", filterOptions);
    c.optional("timeOptions", timeOptions);
}
