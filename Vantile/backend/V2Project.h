/*
 * Declares the catalogue's project record and the small types it is built from. A project holds a
 * file for each platform and a list of key colours, and the enums carry the texts that stand for
 * them in coded data. Galleries, tags and search results reuse these types, so a change here
 * reaches them as well.
 */
#pragma once

#include "platform/foundation/Date.h"
#include "platform/foundation/RawValue.h"

#include <vector>

class Coder;

enum class V2ProjectType { template_, fontPair, fontStyle, component, calendar };
// The texts stand in the order of the enumerators: calendar has value 4 and its text is at index
// 4. Add or move both together. The parameter only selects the overload. "template" is a C++
// keyword, hence the underscore in the enumerator but not in the text.
constexpr auto rawTexts(V2ProjectType) {
    return std::array{"template", "fontPair", "fontStyle", "component", "calendar"};
}
QString title(V2ProjectType type);

enum class V2ProjectPlatform { ios, android };
// Same order as the enumerators here too.
constexpr auto rawTexts(V2ProjectPlatform) {
    return std::array{"ios", "android"};
}

// A colour with an optional weight. Equality compares the doubles exactly, without tolerance.
struct V2HSV {
    double h = 0;
    double s = 0;
    double v = 0;
    std::optional<double> weight;

    void fields(Coder& c);
    bool operator==(const V2HSV&) const = default;
};

struct V2ProjectBinaryFile {
    QString url;
    std::optional<QString> originalName;
    std::optional<qint64> size;
    std::optional<Date> uploadedAt;

    void fields(Coder& c);
    bool operator==(const V2ProjectBinaryFile&) const = default;
};

// At most one file for each platform.
struct V2ProjectBinaryMap {
    std::optional<V2ProjectBinaryFile> ios;
    std::optional<V2ProjectBinaryFile> android;

    void fields(Coder& c);
    bool operator==(const V2ProjectBinaryMap&) const = default;
};

// A project of the catalogue: a template, font pair, font style, component or calendar.
struct V2Project {
    // The catalogue's "_id", and the one member that coding requires.
    QString id;
    // An optional keeps "not stated" apart from false, and equality tells the two apart as well.
    std::optional<bool> paid;
    std::optional<bool> test;
    std::optional<std::vector<qint64>> tags; // identifiers, not ids
    std::optional<QString> imageUrl;
    std::optional<QString> previewUrl;
    std::optional<QString> projectUrl;
    std::optional<QString> blurhash;
    std::optional<qint64> width;
    std::optional<qint64> height;
    std::optional<V2ProjectBinaryMap> projectFiles;
    std::optional<std::vector<V2ProjectPlatform>> availablePlatforms;
    std::optional<bool> published;
    std::optional<Date> publishedAt;
    std::optional<Date> scheduledAt;
    std::optional<qint64> rank;
    std::optional<qint64> rankFavorite;
    std::optional<QString> author;
    std::optional<QString> authorUrl;
    std::optional<std::vector<V2HSV>> keyColors;
    std::optional<V2ProjectType> projectType;
    std::optional<Date> createdAt;
    std::optional<Date> updatedAt;

    void fields(Coder& c);
    bool operator==(const V2Project&) const = default;
};
