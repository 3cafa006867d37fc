/*
 * Chooses an environment and asset profile from the time zone, region and language. The rules form
 * an ordered list, and each one that matches lays its patch over the decision so far. Time zone
 * rules come first, region rules next and the language rule last, so the more specific sign
 * overrides the broader one. decide() depends on nothing but the context and the built-in lists,
 * while current() reads the context from the system.
 */
#include "Vantile/backend/TemplatesRouting.h"

#include "Vantile/backend/TemplatesEnvironment.h"
#include "platform/foundation/Locale.h"
#include "platform/foundation/TimeZone.h"

#include <QStringList>

using namespace Qt::StringLiterals;

namespace {

using Context = TemplatesRoutingContext;
using Rule = TemplatesRoutingRule;

// Matches on the part of the time zone before the first slash: "America/New_York" gives "America".
// The lambda keeps its own copy of the areas, as the rule outlives this call.
Rule forAreas(const QString& description, const QStringList& areas, const QString& environment,
              const QString& profile) {
    const auto matches = [areas](const Context& context) {
        return areas.contains(context.timeZoneIdentifier.section(u'/', 0, 0));
    };
    return {description, matches, {.environmentId = environment, .assetsProfileId = profile}};
}

// A context without a region never matches. The environment is set to "ge" too, so a region rule
// also undoes an earlier choice of "us".
Rule forRegions(const QString& description, const QStringList& regions, const QString& profile) {
    const auto matches = [regions](const Context& context) {
        return context.regionCode && regions.contains(context.regionCode->toUpper());
    };
    return {description, matches, {.environmentId = u"ge"_s, .assetsProfileId = profile}};
}

bool speaksRussian(const Context& context) {
    return context.languageCode && context.languageCode->toLower() == u"ru";
}

} // namespace

TemplatesRoutingContext TemplatesRoutingContext::current() {
    const Locale locale = Locale::current();
    return {locale.regionCode(), locale.languageCode(), TimeZone::current().identifier()};
}

// Order matters. For "Europe/Istanbul" with region TR and language ru, the profile goes from "eu"
// to "turkey" and ends as "ru", all on "ge". The language rule sets no environment, so
// "America/New_York" with ru and region US stays on "us" but gets "ru" assets.
const std::vector<TemplatesRoutingRule>& TemplatesRoutingRule::builtIn() {
    static const std::vector<TemplatesRoutingRule> rules{
        forAreas(u"America => us server + us assets"_s, {u"America"_s}, u"us"_s, u"us"_s),
        forAreas(u"Europe => ge server + eu assets"_s, {u"Europe"_s}, u"ge"_s, u"eu"_s),
        forAreas(u"Asia => ge server + asia assets"_s, {u"Asia"_s}, u"ge"_s, u"asia"_s),
        forAreas(u"Africa => ge server + africa assets"_s, {u"Africa"_s}, u"ge"_s, u"africa"_s),
        forAreas(u"Australia/Oceania => ge server + au assets"_s, {u"Australia"_s, u"Pacific"_s}, u"ge"_s, u"au"_s),
        forAreas(u"Indian => ge server + asia assets"_s, {u"Indian"_s}, u"ge"_s, u"asia"_s),
        forAreas(u"Atlantic => ge server + eu assets"_s, {u"Atlantic"_s}, u"ge"_s, u"eu"_s),
        forRegions(u"Turkey region => turkey assets"_s, {u"TR"_s}, u"turkey"_s),
        forRegions(u"RU-like region => ru assets"_s,
                   {u"RU"_s, u"BY"_s, u"KZ"_s, u"KG"_s, u"AM"_s, u"AZ"_s, u"MD"_s, u"TJ"_s, u"TM"_s, u"UZ"_s, u"GE"_s},
                   u"ru"_s),
        {u"RU language => ru assets"_s, speaksRussian, {.assetsProfileId = u"ru"_s}},
    };
    return rules;
}

// If no rule matches, as for "UTC" without region or language, the result is the default
// environment with no profile named.
TemplatesRoutingDecision decide(const TemplatesRoutingContext& context) {
    TemplatesRoutingDecision decision{.environmentId = TemplatesEnvironment::default_().id};
    for (const TemplatesRoutingRule& rule : TemplatesRoutingRule::builtIn()) {
        if (!rule.matches(context)) continue;
        const TemplatesRoutingDecisionPatch& patch = rule.patch;
        decision.environmentId = patch.environmentId.value_or(decision.environmentId);
        // The patch's outer optional says whether to change the value, the inner one is the new
        // value. A patch that holds an empty inner optional therefore clears the profile.
        decision.assetsProfileId = patch.assetsProfileId.value_or(decision.assetsProfileId);
        decision.preferredImageBaseURLIndex =
            patch.preferredImageBaseURLIndex.value_or(decision.preferredImageBaseURLIndex);
    }
    return decision;
}
