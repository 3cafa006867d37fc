/*
 * Names the keys under which a tag is coded; the id, the numeric identifier and the translations
 * are required, while even the plain name may be missing.
 */
#include "Vantile/backend/V2Tag.h"

#include "platform/foundation/Coder.h"

void V2Tag::fields(Coder& c) {
    c.required("_id", id);
    c.required("identifier", identifier);
    c.optional("projectType", projectType);
    c.optional("name", name);
    c.required("translationsMap", translationsMap);
    c.optional("emoji", emoji);
    c.optional("colorText", colorText);
    c.optional("colorBackground", colorBackground);
    c.optional("hidden", hidden);
    c.optional("previewProjects", previewProjects);
}
