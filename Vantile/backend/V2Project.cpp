/*
 * Gives project types their shown names and lists the keys under which projects and their parts
 * are coded. A project's fields method reaches the nested files and colours through its members,
 * each of which has a fields method of its own.
 */
#include "Vantile/backend/V2Project.h"

#include "platform/foundation/Coder.h"
#include "platform/foundation/Localized.h"

// There is no default case, so a compiler can warn when a new type is not handled.
QString title(V2ProjectType type) {
    switch (type) {
    case V2ProjectType::template_:
        // Leaves the switch for the return at the end, which also serves any value outside the
        // enumerators.
        break;
    case V2ProjectType::fontPair:
        return localized("projectType.fontPair");
    case V2ProjectType::fontStyle:
        return localized("projectType.fontStyle");
    case V2ProjectType::component:
        return localized("projectType.component");
    case V2ProjectType::calendar:
        return localized("projectType.calendar");
    }
    return localized("projectType.template");
}

// The three colour parts belong together and are required; the weight may be missing.
void V2HSV::fields(Coder& c) {
    c.required("h", h);
    c.required("s", s);
    c.required("v", v);
    c.optional("weight", weight);
}

// Only the address is needed for a file to be usable.
void V2ProjectBinaryFile::fields(Coder& c) {
    c.required("url", url);
    c.optional("originalName", originalName);
    c.optional("size", size);
    c.optional("uploadedAt", uploadedAt);
}

// Either platform may be absent, so check before use.
void V2ProjectBinaryMap::fields(Coder& c) {
    c.optional("ios", ios);
    c.optional("android", android);
}

// Only "_id" is required, so code that reads a project must cope with the lack of anything else,
// its type and addresses included.
void V2Project::fields(Coder& c) {
    c.required("_id", id);
    c.optional("paid", paid);
    c.optional("test", test);
    c.optional("tags", tags);
    c.optional("imageUrl", imageUrl);
    c.optional("previewUrl", previewUrl);
    c.optional("projectUrl", projectUrl);
    c.optional("blurhash", blurhash);
    c.optional("width", width);
    c.optional("height", height);
    c.optional("projectFiles", projectFiles);
    c.optional("availablePlatforms", availablePlatforms);
    c.optional("published", published);
    c.optional("publishedAt", publishedAt);
    c.optional("scheduledAt", scheduledAt);
    c.optional("rank", rank);
    c.optional("rankFavorite", rankFavorite);
    c.optional("author", author);
    c.optional("authorUrl", authorUrl);
    c.optional("keyColors", keyColors);
    c.optional("projectType", projectType);
    c.optional("createdAt", createdAt);
    c.optional("updatedAt", updatedAt);
}
