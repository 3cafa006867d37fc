/*
 * Loads all feed layouts at once, filters and sorts them in memory, and sends what the editor and
 * the list want changed. A payload from the form is normalized on a copy before it is checked or
 * sent. create() and update() refuse a bad one through errorMessage, while validate() returns its
 * findings as texts and lets failed requests throw to the caller. A layout without a project type
 * is treated as template_ throughout.
 */
#include "Vantile/console/feed/AdminFeedConfigsViewModel.h"

#include "Vantile/admin/AdminContextStore.h"
#include "Vantile/backend/AdminAPIProvider.h"
#include "Vantile/backend/GalleriesAPI.h"
#include "Vantile/backend/TagsAPI.h"
#include "Vantile/console/AdminTitles.h"
#include "platform/foundation/Format.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/Text.h"

#include <set>

using namespace Qt::StringLiterals;

namespace {

using Payload = AdminFeedConfigEditorPayload;

APIClient client() {
    return AdminAPIProvider::shared().makeClient();
}

// Trims what was typed. Says what is wrong with it, if anything.
const char* normalize(Payload& payload) {
    // Works on the caller's object, and the callers here own a copy, so the form keeps what was
    // typed. Trimming comes first, so a name made of blanks counts as empty.
    payload.name = payload.name.trimmed();
    payload.lang = normalizedLanguageCode(payload.lang);
    if (payload.name.isEmpty()) return "admin.feedConfigs.validation.nameRequired";
    // Measured after normalizing: en with 2 characters passes, a code of 1 or 6 does not.
    const bool isLanguage = payload.lang.size() >= 2 && payload.lang.size() <= 5;
    return isLanguage ? nullptr : "admin.feedConfigs.validation.langInvalid";
}

// A new layout and a changed one are told alike.
template <class Request>
Request request(const Payload& form) {
    // Rows pass through stored(), which drops blank and repeated ids. The id of the layout is not
    // set here; update() adds it.
    std::vector<AdminFeedConfigsAPI::ContentLayoutItem> rows;
    for (const AdminFeedLayoutEditorItem& row : form.contentLayout)
        rows.push_back(row.stored());
    return {.name = form.name,
            .lang = form.lang,
            .projectType = form.projectType,
            .isActive = form.isActive,
            .main = form.main,
            .test = form.test,
            .contentLayout = rows};
}

bool comesBefore(const AdminFeedConfigsAPI::FeedConfig& one, const AdminFeedConfigsAPI::FeedConfig& other) {
    // An empty optional is less than a date, so dated layouts come before undated ones and newer
    // before older. The name decides just where both dates are missing.
    if (one.updatedAt || other.updatedAt) return one.updatedAt > other.updatedAt;
    return compareIgnoringCase(one.name, other.name) < 0;
}

void report(QStringList& issues, const char* text, const std::set<QString>& missing) {
    if (!missing.empty())
        issues << format(localized(QString::fromLatin1(text)), {textOf({missing.begin(), missing.end()})});
}

} // namespace

auto AdminFeedConfigsViewModel::fetch(qint64) const -> Task<Page> {
    const AdminFeedConfigsAPI api{client()};
    // The offset is ignored because the answer holds everything; hasMore = false says that there
    // is no next page.
    co_return Page{co_await api.getAll(), ApiMeta{.hasMore = false}};
}

std::vector<QString> AdminFeedConfigsViewModel::availableLanguages() const {
    // The set drops repetitions and sorts the codes. The word for no filter goes in front of them,
    // where the view's language tile relies on finding it.
    std::set<QString> known;
    for (const FeedConfig& config : items.get())
        known.insert(config.lang);
    std::vector<QString> languages{allLanguages()};
    languages.insert(languages.end(), known.begin(), known.end());
    return languages;
}

void AdminFeedConfigsViewModel::languagesChanged() {
    if (std::ranges::count(availableLanguages(), langFilter.get()) == 0) langFilter = allLanguages();
}

auto AdminFeedConfigsViewModel::visibleConfigs() const -> std::vector<FeedConfig> {
    const V2ProjectType type = AdminContextStore::shared()->selectedProjectType;
    std::vector<FeedConfig> configs;
    for (const FeedConfig& config : items.get()) {
        const bool isVisible = config.projectType.value_or(V2ProjectType::template_) == type &&
                               (config.isActive || !activeOnly) &&
                               (langFilter == allLanguages() || langFilter == config.lang);
        // Inserts each layout at its sorted place. upper_bound puts it behind its equals, so
        // layouts with the same date keep the order in which they were loaded.
        if (isVisible) configs.insert(std::ranges::upper_bound(configs, config, comesBefore), config);
    }
    return configs;
}

auto AdminFeedConfigsViewModel::checked(Payload payload) -> std::optional<Payload> {
    const char* const problem = normalize(payload);
    if (!problem) return payload;
    errorMessage = localized(QString::fromLatin1(problem));
    return std::nullopt;
}

Task<bool> AdminFeedConfigsViewModel::create(Payload payload) {
    const auto form = checked(payload);
    if (!form) co_return false;
    co_return co_await perform(AdminFeedConfigsAPI{client()}.create(request<AdminFeedConfigsAPI::CreateRequest>(*form)),
                               localized("admin.feedConfigs.action.createSuccess"));
}

Task<bool> AdminFeedConfigsViewModel::update(FeedConfig config, Payload payload) {
    const auto form = checked(payload);
    if (!form) co_return false;
    using Request = AdminFeedConfigsAPI::UpdateRequest;
    auto changes = request<Request>(*form);
    changes.id = config.id;
    // The old state takes the same way through editorPayload() and request(), so a project type
    // that was missing becomes template_ on both sides and does not look like a change.
    co_return co_await perform(AdminFeedConfigsAPI{client()}.update(changes, request<Request>(editorPayload(config))),
                               localized("admin.feedConfigs.action.updateSuccess"));
}

Task<bool> AdminFeedConfigsViewModel::delete_(QString id) {
    co_return co_await perform(AdminFeedConfigsAPI{client()}.delete_(id),
                               localized("admin.feedConfigs.action.deleteSuccess"));
}

Task<> AdminFeedConfigsViewModel::toggleActive(FeedConfig config) {
    // Sends the id and the flipped flag, nothing else of the layout. The message goes by the state
    // before: an active layout has been turned off.
    co_await perform(
        AdminFeedConfigsAPI{client()}.update({.id = config.id, .isActive = !config.isActive}),
        localized(config.isActive ? u"admin.feedConfigs.action.turnedOff"_s : u"admin.feedConfigs.action.turnedOn"_s));
}

Task<QStringList> AdminFeedConfigsViewModel::validate(Payload payload) const {
    // Without a usable name and language nothing is looked up, and this one general issue is the
    // whole answer.
    if (normalize(payload)) co_return QStringList{localized("admin.feedConfigs.validation.invalidInput")};
    QStringList issues;
    std::set<QString> galleries, tags; // those that nobody has found yet
    for (const AdminFeedLayoutEditorItem& row : payload.contentLayout) {
        const std::vector<QString> ids = row.normalizedSelectedIds();
        if (ids.empty()) issues << format(localized("admin.feedConfigs.validation.layoutItemEmpty"), {row.layoutId});
        (row.type == AdminFeedConfigsAPI::ContentType::tag ? tags : galleries).insert(ids.begin(), ids.end());
    }
    if (!galleries.empty()) {
        const GalleriesAPI api{client()};
        const std::vector<V2Gallery> found = co_await api.getByIds({galleries.begin(), galleries.end()});
        for (const V2Gallery& gallery : found) {
            // A gallery that exists but belongs to another project type stays in the set and is
            // reported as missing. For tags, the request itself is given the language and project
            // type.
            if (gallery.projectType.value_or(V2ProjectType::template_) == payload.projectType)
                galleries.erase(gallery.id);
        }
    }
    if (!tags.empty()) {
        const TagsAPI api{client()};
        const std::vector<V2Tag> found =
            co_await api.getByIds({tags.begin(), tags.end()}, payload.lang, payload.projectType);
        for (const V2Tag& tag : found)
            tags.erase(tag.id);
    }
    // What is left was not found: if a and b were asked for and just a came back, the issue names
    // b.
    report(issues, "admin.feedConfigs.validation.missingGalleries", galleries);
    report(issues, "admin.feedConfigs.validation.missingTags", tags);
    co_return issues;
}
