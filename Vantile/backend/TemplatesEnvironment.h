#pragma once

#include <QString>
#include <QUrl>

#include <vector>

class Coder;

// One set of bases from which pictures and project files are fetched, in order of preference.
struct TemplatesAssetsProfile {
    QString id;
    QString name;
    std::vector<QUrl> imageBaseURLs;
    std::vector<QUrl> projectBaseURLs;

    void fields(Coder& c);
    bool operator==(const TemplatesAssetsProfile&) const = default;
};

// One of the servers that have the catalogue.
struct TemplatesEnvironment {
    QString id;
    QString name;
    QUrl apiBaseURL;
    QString apiKey;
    std::vector<TemplatesAssetsProfile> assetsProfiles;
    QString defaultAssetsProfileId;

    void fields(Coder& c);
    bool operator==(const TemplatesEnvironment&) const = default;

    // "ge", then "us".
    static const std::vector<TemplatesEnvironment>& builtIn();
    static const TemplatesEnvironment& default_() { return builtIn().front(); }
};
