/*
 * Keeps the choice of environment, project type, assets profile and preferred image base, and
 * derives from it the resolver for template addresses. The choices are read from the defaults at
 * construction; after that, handlers on the published values write them back and rebuild the
 * resolver where it depends on them. The select methods check a choice before they set it. Stored
 * choices may name something that no longer exists, so the current environment and profile are
 * looked up with fallbacks.
 */
#include "Vantile/backend/TemplatesConfigStore.h"

#include "platform/foundation/URL.h"
#include "platform/foundation/UserDefaults.h"

using namespace Qt::StringLiterals;

namespace {

const QString environmentKey = u"templates.environmentId"_s;
const QString projectTypeKey = u"templates.projectType"_s;
const QString assetsProfileKey = u"templates.assetsProfileId"_s;
const QString imageBaseKey = u"templates.preferredImageBaseIndex"_s;

// The pointer leads into entries and is good only as long as that list is unchanged.
template <class Entry>
const Entry* withId(const std::vector<Entry>& entries, const QString& id) {
    const auto found = std::ranges::find(entries, id, &Entry::id);
    return found == entries.end() ? nullptr : &*found;
}

// With three bases, 0 to 2 are places. cmp_less compares the signed index with the unsigned size
// by value.
bool isPlaceIn(const std::vector<QUrl>& bases, qint64 index) {
    return index >= 0 && std::cmp_less(index, bases.size());
}

// Only for comparing: bases that differ in case or in slashes at the ends count as the same. The
// lists keep the addresses as they were given.
QString comparable(const QUrl& base) {
    QString text = absoluteString(base).toLower();
    while (text.startsWith(u'/'))
        text.remove(0, 1);
    while (text.endsWith(u'/'))
        text.chop(1);
    return text;
}

void addLast(std::vector<QUrl>& bases, const QUrl& base) {
    const auto isKnown = [&](const QUrl& known) { return comparable(known) == comparable(base); };
    if (std::ranges::none_of(bases, isKnown)) bases.push_back(base);
}

// 0 is a real choice, the first base, so an absent value has to be told apart before it is read as
// a number.
std::optional<qint64> storedIndex(const UserDefaults& defaults) {
    return defaults.object(imageBaseKey).isNull() ? std::nullopt : std::optional(defaults.integer(imageBaseKey));
}

} // namespace

const Ref<TemplatesConfigStore>& TemplatesConfigStore::shared() {
    static const auto& only = *new Ref<TemplatesConfigStore>(
        make<TemplatesConfigStore>(UserDefaults::standard(), TemplatesEnvironment::builtIn()));
    return only;
}

TemplatesConfigStore::TemplatesConfigStore(UserDefaults& defaults, std::vector<TemplatesEnvironment> known)
    : environments(std::move(known))
    , defaults(defaults) {
    // A stored id is taken over unchecked; currentEnvironment falls back if no environment has it.
    const QString firstId = environments->empty() ? TemplatesEnvironment::default_().id : environments->front().id;
    currentEnvironmentId = defaults.object(environmentKey).text().value_or(firstId);
    currentProjectType = fromRawValue<V2ProjectType>(defaults.object(projectTypeKey).text().value_or(QString()))
                             .value_or(V2ProjectType::template_);
    currentAssetsProfileId = defaults.object(assetsProfileKey).text();
    preferredImageBaseURLIndex = storedIndex(defaults);
    resolver = makeURLResolver();

    // Attached after the stored choices are loaded, so loading doesn't write them back. The values
    // go to the defaults before the resolver is rebuilt.
    const auto keep = [this] {
        persist();
        resolver = makeURLResolver();
    };
    // The list of environments isn't stored, but a new list can change the addresses.
    environments.didSet([this] { resolver = makeURLResolver(); });
    currentEnvironmentId.didSet(keep);
    // The resolver doesn't depend on the project type, so storing it is enough.
    currentProjectType.didSet([this] { persist(); });
    currentAssetsProfileId.didSet(keep);
    preferredImageBaseURLIndex.didSet(keep);
}

const TemplatesEnvironment& TemplatesConfigStore::currentEnvironment() const {
    if (const auto* chosen = withId(environments.get(), currentEnvironmentId)) return *chosen;
    return environments->empty() ? TemplatesEnvironment::default_() : environments->front();
}

// Tries the chosen profile, then the environment's default, then its first. The fallback without
// any bases is static because a reference is returned.
const TemplatesAssetsProfile& TemplatesConfigStore::currentAssetsProfile() const {
    static const TemplatesAssetsProfile fallback{.id = u"fallback"_s, .name = u"Fallback"_s};
    const TemplatesEnvironment& environment = currentEnvironment();
    const std::vector<TemplatesAssetsProfile>& profiles = environment.assetsProfiles;
    if (const auto& id = currentAssetsProfileId.get()) {
        if (const auto* chosen = withId(profiles, *id)) return *chosen;
    }
    if (const auto* usual = withId(profiles, environment.defaultAssetsProfileId)) return *usual;
    return profiles.empty() ? fallback : profiles.front();
}

void TemplatesConfigStore::selectEnvironment(const QString& id) {
    if (!withId(environments.get(), id) || id == currentEnvironmentId) return;
    // Set before the checks below, since currentEnvironment and currentAssetsProfile must already
    // speak of the new environment.
    currentEnvironmentId = id;
    const auto& profile = currentAssetsProfileId.get();
    // A profile whose id also exists in the new environment stays chosen. This comes before the
    // image base is checked, because the profile decides how many bases there are.
    if (profile && !withId(currentEnvironment().assetsProfiles, *profile)) currentAssetsProfileId = std::nullopt;
    dropMissingImageBase();
}

void TemplatesConfigStore::selectAssetsProfile(const std::optional<QString>& id) {
    // No id is a valid choice and means the environment's default profile; an unknown id changes
    // nothing.
    if (id && !withId(currentEnvironment().assetsProfiles, *id)) return;
    currentAssetsProfileId = id;
    if (id) dropMissingImageBase();
}

void TemplatesConfigStore::selectPreferredImageBaseURLIndex(std::optional<qint64> index) {
    // The index counts in the current profile's own list, without the API base that the resolver
    // adds.
    if (index && !isPlaceIn(currentAssetsProfile().imageBaseURLs, *index)) return;
    preferredImageBaseURLIndex = index;
}

// Writes all four choices whichever one changed. An unset profile or index is stored as a null
// value, which reads back as no choice.
void TemplatesConfigStore::persist() {
    const auto& profile = currentAssetsProfileId.get();
    const auto& index = preferredImageBaseURLIndex.get();
    defaults.set(Value(currentEnvironmentId.get()), environmentKey);
    defaults.set(Value(rawValue(currentProjectType.get())), projectTypeKey);
    defaults.set(profile ? Value(*profile) : Value(), assetsProfileKey);
    defaults.set(index ? Value(*index) : Value(), imageBaseKey);
}

TemplatesURLResolver TemplatesConfigStore::makeURLResolver() const {
    const TemplatesEnvironment& environment = currentEnvironment();
    const TemplatesAssetsProfile& profile = currentAssetsProfile();
    TemplatesURLResolver made{environment.id, profile.imageBaseURLs, profile.projectBaseURLs};
    const auto& first = preferredImageBaseURLIndex.get();
    // Checked again here because a stored index may not fit the profile; the bases then keep their
    // order. It must happen before the API base is added, or an index one past the profile's list
    // would pick that.
    if (first && isPlaceIn(made.imageBaseURLs, *first)) {
        const auto begin = made.imageBaseURLs.begin();
        // Moves the preferred base to the front and keeps the order of the others: a, b, c, d with
        // index 2 become c, a, b, d.
        std::rotate(begin, begin + *first, begin + *first + 1);
    }
    // The environment's API base goes last in both lists, unless the profile already names it.
    addLast(made.imageBaseURLs, environment.apiBaseURL);
    addLast(made.projectBaseURLs, environment.apiBaseURL);
    return made;
}

// After a switch from three bases to two, index 2 is cleared while 1 stays, though it may now mean
// another address.
void TemplatesConfigStore::dropMissingImageBase() {
    const auto& index = preferredImageBaseURLIndex.get();
    if (index && !isPlaceIn(currentAssetsProfile().imageBaseURLs, *index)) preferredImageBaseURLIndex = std::nullopt;
}
