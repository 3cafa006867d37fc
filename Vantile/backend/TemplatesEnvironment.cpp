/*
 * Builds the two built-in environments from the addresses and key that BackendAddresses holds. An
 * asset profile is one ordering of the shared list of bases, so built-in profiles differ in what
 * is tried first, not in which bases they have. The finished list is made on first use and then
 * shared by all callers. Both types also name their keys here for a Coder, with nothing optional.
 */
#include "Vantile/backend/TemplatesEnvironment.h"

#include "Vantile/backend/BackendAddresses.h"
#include "platform/foundation/Coder.h"

using namespace Qt::StringLiterals;

namespace {

// In which order the six bases are tried. Those that no setting names are left out.
using Order = std::array<std::size_t, 6>;
// Numbers are places in BackendAddresses' asset list, counted from 0.
constexpr Order fromTheFirst{0, 1, 2, 3, 4, 5};
constexpr Order fromTheFourth{3, 2, 1, 0, 4, 5};
constexpr Order thirdAfterFourth{0, 1, 3, 2, 4, 5};

// Picks the bases in the given order. With four bases, fromTheFourth yields places 3, 2, 1, 0, and
// places 4 and 5 are passed over.
TemplatesAssetsProfile profile(const char* id, const char* name, const Order& order) {
    const std::vector<QUrl>& all = BackendAddresses::fromSettings().assets;
    std::vector<QUrl> bases;
    for (const std::size_t place : order) {
        if (place < all.size()) bases.push_back(all[place]);
    }
    // Pictures and project files start out with the same bases in the same order.
    return {QString::fromLatin1(id), QString::fromLatin1(name), bases, bases};
}

std::vector<TemplatesEnvironment> makeBuiltIn() {
    const BackendAddresses& addresses = BackendAddresses::fromSettings();
    const auto ru = profile("ru", "RU", thirdAfterFourth);
    const auto asia = profile("asia", "Asia", fromTheFourth);
    const auto africa = profile("africa", "Africa", fromTheFourth);
    const auto turkey = profile("turkey", "Turkey", fromTheFourth);
    const auto us = profile("us", "US", fromTheFirst);
    const auto eu = profile("eu", "Europe", fromTheFourth);
    // The "ge" entry must stay first, because default_() takes the front. "au" is built separately
    // for each, as its order differs: from the fourth base here, from the first under "us".
    return {
        {
            .id = u"ge"_s,
            .name = u"GE"_s,
            .apiBaseURL = addresses.geAPI,
            .apiKey = addresses.apiKey,
            .assetsProfiles = {profile("ge", "GE", fromTheFourth), ru, asia, africa, turkey,
                               profile("au", "Australia/Oceania", fromTheFourth), us, eu},
            .defaultAssetsProfileId = u"ge"_s,
        },
        {
            .id = u"us"_s,
            .name = u"US"_s,
            .apiBaseURL = addresses.usAPI,
            .apiKey = addresses.apiKey,
            .assetsProfiles = {us, ru, asia, africa, turkey, profile("au", "Australia/Oceania", fromTheFirst), eu},
            .defaultAssetsProfileId = u"us"_s,
        },
    };
}

} // namespace

void TemplatesAssetsProfile::fields(Coder& c) {
    c.required("id", id);
    c.required("name", name);
    c.required("imageBaseURLs", imageBaseURLs);
    c.required("projectBaseURLs", projectBaseURLs);
}

void TemplatesEnvironment::fields(Coder& c) {
    c.required("id", id);
    c.required("name", name);
    c.required("apiBaseURL", apiBaseURL);
    c.required("apiKey", apiKey);
    c.required("assetsProfiles", assetsProfiles);
    c.required("defaultAssetsProfileId", defaultAssetsProfileId);
}

const std::vector<TemplatesEnvironment>& TemplatesEnvironment::builtIn() {
    // Built once, so addresses that change later do not reach this list.
    static const std::vector<TemplatesEnvironment> environments = makeBuiltIn();
    return environments;
}
