#pragma once

#include <QString>

#include <functional>
#include <optional>
#include <vector>

// Which environment and assets are near to the person, by time zone, region and language.

struct TemplatesRoutingContext {
    std::optional<QString> regionCode;
    std::optional<QString> languageCode;
    QString timeZoneIdentifier;

    bool operator==(const TemplatesRoutingContext&) const = default;

    static TemplatesRoutingContext current();
};

struct TemplatesRoutingDecision {
    QString environmentId;
    std::optional<QString> assetsProfileId;
    std::optional<qint64> preferredImageBaseURLIndex;

    bool operator==(const TemplatesRoutingDecision&) const = default;
};

// What is not set stays as it was; what is set to nothing is cleared.
struct TemplatesRoutingDecisionPatch {
    std::optional<QString> environmentId;
    std::optional<std::optional<QString>> assetsProfileId;
    std::optional<std::optional<qint64>> preferredImageBaseURLIndex;

    bool operator==(const TemplatesRoutingDecisionPatch&) const = default;
};

struct TemplatesRoutingRule {
    QString description;
    std::function<bool(const TemplatesRoutingContext&)> matches;
    TemplatesRoutingDecisionPatch patch;

    bool operator==(const TemplatesRoutingRule& other) const {
        return description == other.description && patch == other.patch;
    }

    // The later of two that match wins.
    static const std::vector<TemplatesRoutingRule>& builtIn();
};

TemplatesRoutingDecision decide(const TemplatesRoutingContext& context);
