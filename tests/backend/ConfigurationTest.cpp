// Which server and which files the catalogue uses.

#include "Vantile/backend/TemplatesConfigStore.h"
#include "Vantile/backend/TemplatesRouting.h"
#include "platform/foundation/UserDefaults.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

// The range constructor turns each string into a QUrl one by one, so the order and the duplicates
// of the list survive. Both matter below, where the order of the bases is what is tested.
std::vector<QUrl> urls(const QStringList& texts) {
    return {texts.begin(), texts.end()};
}

// Each row gives a device's zone, region and language with the environment and profile they must
// lead to. The two are decided apart: New York with the language RU keeps the environment us but
// moves to the profile ru. Istanbul gets turkey although its zone begins with Europe, which alone
// gives eu in the Reykjavik-like rows without a country of their own.
TEST(TemplatesRouting, LaterRulesWin) {
    struct Case {
        const char* zone;
        std::optional<QString> region;
        std::optional<QString> language;
        QString environment;
        std::optional<QString> profile;
    };
    // The last three rows have no profile at all. UTC gets none even with the region DE, and
    // america/New_York shows that the zone is compared with its case, while the language RU in
    // capitals still counts.
    for (const auto& each : std::initializer_list<Case>{
             {"America/New_York", u"US"_s, u"en"_s, u"us"_s, u"us"_s},
             {"America/New_York", {}, u"RU"_s, u"us"_s, u"ru"_s},
             {"Europe/Berlin", u"DE"_s, u"de"_s, u"ge"_s, u"eu"_s},
             {"Europe/Istanbul", u"tr"_s, u"tr"_s, u"ge"_s, u"turkey"_s},
             {"Asia/Almaty", u"KZ"_s, u"ru"_s, u"ge"_s, u"ru"_s},
             {"Asia/Tokyo", u"JP"_s, u"ja"_s, u"ge"_s, u"asia"_s},
             {"Africa/Cairo", {}, {}, u"ge"_s, u"africa"_s},
             {"Pacific/Auckland", {}, {}, u"ge"_s, u"au"_s},
             {"Indian/Maldives", {}, {}, u"ge"_s, u"asia"_s},
             {"Atlantic/Reykjavik", {}, {}, u"ge"_s, u"eu"_s},
             {"UTC", u"DE"_s, u"de"_s, u"ge"_s, {}},
             {"america/New_York", {}, {}, u"ge"_s, {}},
             {"Antarctica/Vostok", {}, {}, u"ge"_s, {}},
         }) {
        // The members go in as region, language, zone, though a row names the zone first. The
        // empty third member of the decision is expected for every row.
        EXPECT_EQ(decide({each.region, each.language, QString::fromLatin1(each.zone)}),
                  (TemplatesRoutingDecision{each.environment, each.profile, {}}))
            << each.zone;
    }
    // Pins the number of rules, so whoever adds or removes one is led here to add a row for it.
    EXPECT_EQ(TemplatesRoutingRule::builtIn().size(), 10u);
}

// Boils each profile down to one short text, so that the whole table of servers can be compared at
// once. The order of environments and of profiles within them counts too.
TEST(TemplatesEnvironment, HasAnOrderOfItsOwnForEachPartOfTheWorld) {
    const auto& environments = TemplatesEnvironment::builtIn();
    ASSERT_EQ(environments.size(), 2u);
    QStringList orders;
    for (const auto& environment : environments) {
        EXPECT_EQ(environment.apiKey, u"key"_s);
        for (const auto& profile : environment.assetsProfiles) {
            // Pictures and project files use the same servers in the same order, so looking at the
            // image bases below is enough for both.
            EXPECT_EQ(profile.imageBaseURLs, profile.projectBaseURLs);
            QString order;
            // Takes the first character of each host. Hosts beginning with 4, 3, 2, 1, 5 and 6
            // give 432156. Every base needs a host, as an empty one has no character to take.
            for (const QUrl& base : profile.imageBaseURLs)
                order += base.host().at(0);
            orders += environment.id + u' ' + profile.id + u' ' + order;
        }
    }
    // Eight profiles belong to ge and seven to us, which has none called ge. The profile au
    // differs between them: 432156 under ge, but 123456 under us.
    EXPECT_EQ(orders, QStringList({u"ge ge 432156"_s, u"ge ru 124356"_s, u"ge asia 432156"_s, u"ge africa 432156"_s,
                                   u"ge turkey 432156"_s, u"ge au 432156"_s, u"ge us 123456"_s, u"ge eu 432156"_s,
                                   u"us us 123456"_s, u"us ru 124356"_s, u"us asia 432156"_s, u"us africa 432156"_s,
                                   u"us turkey 432156"_s, u"us au 123456"_s, u"us eu 432156"_s}));
}

TEST(TemplatesURLResolver, FindsAFileBelowEachBase) {
    // The bases cover a folder without a closing slash, a host in capitals and the same host with
    // and without a slash. The last two must give one address, not two. The project bases stay
    // empty.
    const TemplatesURLResolver resolver{
        u"e"_s, urls({u"https://a.test/x"_s, u"https://GE.test/"_s, u"https://b.test/"_s, u"https://b.test"_s}), {}};
    struct Case {
        QString path;
        QStringList found;
    };
    // A relative path goes below the folder x, while a leading slash starts at the root of the
    // host and loses it. Full addresses on us.test or ge.test, in whatever case, move to the bases
    // with their escapes and query unchanged. Full addresses on other hosts are kept and get no
    // fallbacks.
    for (const auto& each : std::initializer_list<Case>{
             {u"i/1.webp"_s, {u"https://a.test/x/i/1.webp"_s, u"https://b.test/i/1.webp"_s}},
             {u"/i/1.webp"_s, {u"https://a.test/i/1.webp"_s, u"https://b.test/i/1.webp"_s}},
             {u"https://b.test/1.webp"_s, {u"https://b.test/1.webp"_s}},
             {u"https://elsewhere.test/1.webp"_s, {u"https://elsewhere.test/1.webp"_s}},
             {u"HTTPS://Us.Test/a%20b?c=%2F"_s, {u"https://a.test/a%20b?c=%2F"_s, u"https://b.test/a%20b?c=%2F"_s}},
             {u"https://ge.test"_s, {u"https://a.test/"_s, u"https://b.test/"_s}},
         }) {
        const auto resolved = resolver.resolveImageURLs(each.path);
        ASSERT_TRUE(resolved) << each.path.toStdString();
        // The key is made from the environment and the path as it was given, not from the address
        // found, so a picture has one key whichever base delivers it.
        EXPECT_EQ(resolved->cacheKey, u"e|image|"_s + each.path);
        // The primary address goes in front of the fallbacks, so one comparison checks the full
        // order in which they are tried.
        auto all = resolved->fallbacks;
        all.insert(all.begin(), resolved->primary);
        EXPECT_EQ(all, urls(each.found)) << each.path.toStdString();
        // Without project bases only a full address that needs no base can be resolved. Those are
        // the two rows with a single result.
        EXPECT_EQ(resolver.resolveProjectFileURLs(each.path).has_value(), each.found.size() == 1);
    }
}

// Has no project bases, so the store must take the API's address for project files.
const TemplatesAssetsProfile wide{
    u"wide"_s, u"Wide"_s, urls({u"https://a.test/"_s, u"https://b.test/"_s, u"https://c.test/"_s}), {}};
const TemplatesAssetsProfile narrow{u"narrow"_s, u"Narrow"_s, urls({u"https://A.test"_s}), {}};

// The first environment lists narrow before its default, wide, so a store that merely took the
// first profile would be noticed. The second names a default that does not exist, and the third
// has no profiles.
const std::vector<TemplatesEnvironment> environments{
    {.id = u"one"_s,
     .apiBaseURL = QUrl(u"https://a.test"_s),
     .assetsProfiles = {narrow, wide},
     .defaultAssetsProfileId = u"wide"_s},
    {.id = u"two"_s,
     .apiBaseURL = QUrl(u"https://two.test/"_s),
     .assetsProfiles = {narrow},
     .defaultAssetsProfileId = u"gone"_s},
    {.id = u"bare"_s, .apiBaseURL = QUrl(u"https://bare.test/"_s)},
};

TEST(TemplatesConfigStore, StartsWithTheFirstEnvironment) {
    UserDefaults defaults;
    const auto store = make<TemplatesConfigStore>(defaults, environments);
    EXPECT_EQ(store->currentEnvironment().id, u"one"_s);
    EXPECT_EQ(store->currentProjectType, V2ProjectType::template_);
    EXPECT_EQ(store->currentAssetsProfile(), wide);
    // The API's host a.test is already among the images' bases, so it is not added to them again.
    EXPECT_EQ(store->urlResolver(), (TemplatesURLResolver{u"one"_s, wide.imageBaseURLs, urls({u"https://a.test"_s})}));
    // Falling back to the first environment is not a choice and must not be stored as one.
    EXPECT_TRUE(defaults.object(u"templates.environmentId"_s).isNull());

    const auto empty = make<TemplatesConfigStore>(defaults, std::vector<TemplatesEnvironment>());
    EXPECT_EQ(empty->currentEnvironment(), TemplatesEnvironment::default_());
}

TEST(TemplatesConfigStore, KeepsEveryChoiceAndDropsWhatANewEnvironmentLacks) {
    UserDefaults defaults;
    const auto store = make<TemplatesConfigStore>(defaults, environments);
    store->selectAssetsProfile(u"wide"_s);
    // Counts from zero, so 2 is c.test. It moves to the front and the others keep their order
    // behind it.
    store->selectPreferredImageBaseURLIndex(2);
    store->currentProjectType = V2ProjectType::calendar;
    EXPECT_EQ(store->urlResolver().imageBaseURLs,
              urls({u"https://c.test/"_s, u"https://a.test/"_s, u"https://b.test/"_s}));

    // What does not exist is not chosen.
    store->selectPreferredImageBaseURLIndex(3);
    // The profile wide has three bases, with indexes 0 to 2. Both 3 and -1 must leave the earlier
    // choice of 2 in place.
    store->selectPreferredImageBaseURLIndex(-1);
    store->selectAssetsProfile(u"unknown"_s);
    store->selectEnvironment(u"unknown"_s);

    // A second store on the same defaults stands for the next start of the program. Nothing was
    // saved explicitly, so each choice must have been stored when it was made.
    const auto later = make<TemplatesConfigStore>(defaults, environments);
    EXPECT_EQ(later->currentEnvironmentId, u"one"_s);
    EXPECT_EQ(later->currentAssetsProfileId, std::optional(u"wide"_s));
    EXPECT_EQ(later->preferredImageBaseURLIndex, std::optional<qint64>(2));
    EXPECT_EQ(later->currentProjectType, V2ProjectType::calendar);
    EXPECT_EQ(later->urlResolver(), store->urlResolver());

    int announcements = 0;
    // The callback holds the counter by reference, so the counter is declared first and outlives
    // the token.
    const Token token = store->objectWillChange.sink([&] { ++announcements; });
    store->selectEnvironment(u"two"_s);
    // One switch announces three times, and three things change: the environment, the profile and
    // the preferred base. The last two are cleared since they belonged to the old environment.
    EXPECT_EQ(announcements, 3);
    EXPECT_EQ(store->currentAssetsProfile(), narrow);
    EXPECT_EQ(defaults.object(u"templates.environmentId"_s), Value("two"));
    EXPECT_TRUE(defaults.object(u"templates.assetsProfileId"_s).isNull());
    EXPECT_TRUE(defaults.object(u"templates.preferredImageBaseIndex"_s).isNull());
    // The default profile "gone" is not there, so the first one serves. The API's own address
    // follows its bases as a last resort.
    EXPECT_EQ(store->urlResolver().imageBaseURLs, urls({u"https://A.test"_s, u"https://two.test/"_s}));

    store->selectEnvironment(u"bare"_s);
    EXPECT_EQ(store->currentAssetsProfile().id, u"fallback"_s);
    EXPECT_EQ(store->urlResolver().imageBaseURLs, urls({u"https://bare.test/"_s}));
}

// An unknown environment stays in the field as stored, and only the lookup falls back to the first
// one. An unknown project type becomes template_ at once. An index of 0 is a real choice and must
// not be read as none.
TEST(TemplatesConfigStore, TakesWhatIsStoredAsItIs) {
    UserDefaults defaults;
    defaults.set(Value("gone"), u"templates.environmentId"_s);
    defaults.set(Value("poster"), u"templates.projectType"_s);
    defaults.set(Value("gone"), u"templates.assetsProfileId"_s);
    defaults.set(Value(0), u"templates.preferredImageBaseIndex"_s);
    const auto store = make<TemplatesConfigStore>(defaults, environments);
    EXPECT_EQ(store->currentEnvironmentId, u"gone"_s);
    EXPECT_EQ(store->currentEnvironment().id, u"one"_s);
    EXPECT_EQ(store->currentProjectType, V2ProjectType::template_);
    EXPECT_EQ(store->currentAssetsProfile(), wide);
    EXPECT_EQ(store->preferredImageBaseURLIndex, std::optional<qint64>(0));
}

} // namespace
