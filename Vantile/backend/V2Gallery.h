#pragma once

#include "Vantile/backend/V2Project.h"

#include <map>

enum class V2GalleryFilterMode { tags, vector };
constexpr auto rawTexts(V2GalleryFilterMode) {
    return std::array{"tags", "vector"};
}

// A collection of projects: a list of ids, all with certain tags, or all that are close to a text.
struct V2Gallery {
    QString id;
    QString name;
    std::map<QString, QString> translationsMap; // by language code
    std::optional<QString> emoji;
    std::optional<V2ProjectType> projectType;
    std::optional<std::vector<qint64>> filterTags;
    std::optional<std::vector<qint64>> combineTags;
    std::optional<std::vector<QString>> projectIds;
    std::optional<QString> projectSort; // any text, as is `timeFilter`
    std::optional<V2GalleryFilterMode> filterMode;
    std::optional<QString> vectorQuery;
    std::optional<double> similarityThreshold;
    std::optional<QString> timeFilter;
    std::optional<std::vector<Date>> timeCustomFilter;
    std::optional<bool> favorite;
    std::optional<bool> pin;
    bool published = true;
    std::optional<bool> test;
    std::optional<QString> author;
    std::optional<QString> authorUrl;
    std::optional<QString> sourceType;
    std::optional<std::vector<V2Project>> previewProjects;
    std::optional<Date> createdAt;
    std::optional<Date> updatedAt;

    void fields(Coder& c);
    bool operator==(const V2Gallery&) const = default;
};
