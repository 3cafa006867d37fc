/*
 * Models the sections of the templates home. TemplateSection wraps one of three models and answers
 * for its id and its projects, whichever model it holds. Tags and galleries carry preview projects
 * and translated titles, while a row carries tags that have both.
 */
#pragma once

#include "Vantile/backend/TemplateProject.h"
#include "platform/foundation/Date.h"

#include <map>
#include <variant>

struct TagModel {
    QString id;
    qint64 identifier = 0;
    std::optional<QString> name;
    std::map<QString, QString> translationsMap; // by language code
    std::optional<QString> emoji;
    std::optional<QString> colorText;
    std::optional<QString> colorBackground;
    std::vector<TemplateProject> previewProjects;

    QString displayTitle() const;

    void fields(Coder& c);
};

struct GalleryModel {
    QString id;
    QString name;
    std::map<QString, QString> translationsMap; // by language code
    std::optional<QString> emoji;
    std::optional<QString> author;
    std::optional<QString> authorUrl;
    std::optional<bool> test;
    std::optional<std::vector<qint64>> filterTags;
    std::optional<std::vector<qint64>> combineTags;
    std::optional<QString> timeFilter;
    std::optional<std::vector<Date>> timeCustomFilter;
    std::optional<bool> favorite;
    std::optional<QString> projectSort;
    std::optional<std::vector<QString>> projectIds;
    // May be unset, unlike the list of a tag; appendProjects creates it when needed.
    std::optional<std::vector<TemplateProject>> previewProjects;

    QString displayTitle() const;

    void fields(Coder& c);
};

// Has no id of its own; TemplateSection derives one from the tags.
struct TagHorizontalModel {
    std::vector<TagModel> data;
    bool loadData = false;

    void fields(Coder& c);
};

// A section of the templates home.
struct TemplateSection {
    // The order of the alternatives is tied to the type texts in TemplateSection::fields. A new
    // section starts as an empty tag, the first alternative.
    std::variant<TagModel, GalleryModel, TagHorizontalModel> content;

    QString id() const;
    // Behind those that the tag or gallery has; a row of tags takes none.
    void appendProjects(const std::vector<TemplateProject>& projects);

    void fields(Coder& c);
};
