/*
 * Names the keys under which a gallery is coded, with only the id, name and translations required.
 */
#include "Vantile/backend/V2Gallery.h"

#include "platform/foundation/Coder.h"

void V2Gallery::fields(Coder& c) {
    c.required("_id", id);
    c.required("name", name);
    c.required("translationsMap", translationsMap);
    c.optional("emoji", emoji);
    // Everything from here to the end is passed as optional. What selects the projects is spread
    // over several of these keys, so a gallery may arrive with none of them set.
    c.optional("projectType", projectType);
    c.optional("filterTags", filterTags);
    c.optional("combineTags", combineTags);
    c.optional("projectIds", projectIds);
    c.optional("projectSort", projectSort);
    c.optional("filterMode", filterMode);
    c.optional("vectorQuery", vectorQuery);
    c.optional("similarityThreshold", similarityThreshold);
    c.optional("timeFilter", timeFilter);
    c.optional("timeCustomFilter", timeCustomFilter);
    c.optional("favorite", favorite);
    c.optional("pin", pin);
    // The member is a plain bool that starts as true, whereas favorite, pin and test can be unset.
    c.optional("published", published);
    c.optional("test", test);
    c.optional("author", author);
    c.optional("authorUrl", authorUrl);
    c.optional("sourceType", sourceType);
    c.optional("previewProjects", previewProjects);
    c.optional("createdAt", createdAt);
    c.optional("updatedAt", updatedAt);
}
