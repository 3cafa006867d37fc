#pragma once

#include "Vantile/backend/V2Project.h"

#include <map>

struct V2Tag {
    QString id;
    qint64 identifier = 0; // what projects and filters call the tag by
    std::optional<V2ProjectType> projectType;
    std::optional<QString> name;
    std::map<QString, QString> translationsMap; // by language code
    std::optional<QString> emoji;
    std::optional<QString> colorText;
    std::optional<QString> colorBackground;
    std::optional<bool> hidden;
    std::optional<std::vector<V2Project>> previewProjects;

    void fields(Coder& c);
    bool operator==(const V2Tag&) const = default;
};
