/*
 * Names the keys of a template, with id coded as _id; only blurhash and keyColors may be absent.
 */
#include "Vantile/backend/TemplateProject.h"

#include "platform/foundation/Coder.h"

void TemplateProject::fields(Coder& c) {
    c.required("_id", id);
    c.required("imageUrl", imageUrl);
    c.required("previewUrl", previewUrl);
    c.required("projectUrl", projectUrl);
    c.required("paid", paid);
    c.required("width", width);
    c.required("height", height);
    c.optional("blurhash", blurhash);
    c.optional("keyColors", keyColors);
}
