#pragma once

#include <QString>
#include <QUrl>

#include <optional>
#include <vector>

// Where a picture or project file is found: the address to try first, and then the others in order.
struct ResolvedURLSet {
    QString cacheKey; // stays the same, whichever address serves the file
    QUrl primary;
    std::vector<QUrl> fallbacks;

    bool operator==(const ResolvedURLSet&) const = default;
};

// Turns the paths of catalogue records into addresses. None when no address can be formed.
struct TemplatesURLResolver {
    QString environmentId;
    std::vector<QUrl> imageBaseURLs;
    std::vector<QUrl> projectBaseURLs;

    std::optional<ResolvedURLSet> resolveImageURLs(const QString& path) const;
    std::optional<ResolvedURLSet> resolveProjectFileURLs(const QString& path) const;

    bool operator==(const TemplatesURLResolver&) const = default;
};

// The API hosts once served files too. Records still name them, but the files are now found below the asset bases.
bool isLegacyAPIHost(const QUrl& url);
