#include "Vantile/console/AdminLookups.h"

#include "Vantile/admin/AdminProjectsAPI.h"
#include "Vantile/admin/trimmedNonEmpty.h"
#include "Vantile/backend/AdminAPIProvider.h"
#include "Vantile/backend/GalleriesAPI.h"
#include "Vantile/backend/TagsAPI.h"
#include "Vantile/backend/TemplatesAPIError.h"
#include "Vantile/console/AdminTitles.h"
#include "platform/foundation/Text.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

APIClient client() {
    return AdminAPIProvider::shared().makeClient();
}

template <class Record>
bool isOfType(const Record& record, V2ProjectType type) {
    return record.projectType.value_or(V2ProjectType::template_) == type;
}

bool isWholeId(const QString& text) {
    return text.size() == 24 && std::ranges::all_of(text, [](QChar letter) {
               return letter.isDigit() ? letter.unicode() < 0x80 : letter >= u'a' && letter <= u'f';
           });
}

} // namespace

Task<std::vector<V2Tag>> searchTags(QString query, V2ProjectType projectType, QString lang) {
    const auto found = co_await TagsAPI{client()}.search({.query = trimmedNonEmpty(query),
                                                          .projectType = projectType,
                                                          .limit = 50,
                                                          .offset = 0,
                                                          .lang = normalizedLanguageCode(lang)});
    co_return found.data;
}

Task<std::vector<V2Gallery>> searchGalleries(QString query, V2ProjectType projectType, QString lang) {
    auto found = co_await GalleriesAPI{client()}.search({.query = trimmedNonEmpty(query),
                                                         .lang = normalizedLanguageCode(lang),
                                                         .projectType = projectType,
                                                         .published = true,
                                                         .test = false,
                                                         .limit = 50,
                                                         .offset = 0});
    std::erase_if(found.data, [&](const V2Gallery& gallery) { return !isOfType(gallery, projectType); });
    co_return found.data;
}

// Who goes on typing is not made to wait for the same pages again.
Task<std::vector<V2Project>> ProjectSearch::find(QString query) {
    const Ref alive(this);
    constexpr qint64 pageLength = 200;
    constexpr std::size_t enough = 200;
    const QString wanted = query.trimmed().toLower();
    const AdminProjectsAPI api{client()};
    std::vector<V2Project> found;
    for (std::size_t next = 0;; ++next) {
        if (next == known.size()) {
            if (isComplete) break;
            const auto page = co_await api.list({.sort = u"updatedAtDesc"_s,
                                                 .projectType = projectType,
                                                 .limit = pageLength,
                                                 .offset = qint64(known.size())});
            isComplete = page.data.empty() || (page.meta && page.meta->hasMore == false);
            // Another search may have asked for the same page.
            for (const V2Project& project : page.data) {
                if (std::ranges::count(known, project.id, &V2Project::id) == 0) known.push_back(project);
            }
            if (next == known.size()) break;
        }
        const bool isFound = wanted.isEmpty() || std::ranges::any_of(wordsOf(known[next]), [&](const QString& word) {
                                 return containsLoosely(word, wanted);
                             });
        if (isFound) found.push_back(known[next]);
        if (found.size() == enough) break;
    }
    if (!found.empty() || !isWholeId(wanted)) co_return found;
    try {
        const V2Project project = co_await api.get(wanted);
        if (isOfType(project, projectType)) found.push_back(project);
    } catch (const TemplatesAPIError&) {
        // There is none of this id.
    }
    co_return found;
}

Task<std::vector<V2Project>> fetchProjects(std::vector<QString> ids) {
    const AdminProjectsAPI api{client()};
    std::vector<V2Project> projects;
    for (const QString& id : ids) {
        try {
            projects.push_back(co_await api.get(id));
        } catch (const TemplatesAPIError&) {
            // It has gone, and is told by its id.
        }
    }
    co_return projects;
}

Task<std::vector<V2Tag>> fetchTags(std::vector<qint64> identifiers, V2ProjectType projectType, QString lang) {
    if (identifiers.empty()) co_return std::vector<V2Tag>();
    co_return co_await TagsAPI{client()}.getByIdentifiers(identifiers, normalizedLanguageCode(lang), projectType);
}
