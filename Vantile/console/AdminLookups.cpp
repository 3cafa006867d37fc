#include "Vantile/console/AdminLookups.h"

#include "Vantile/admin/AdminProjectsAPI.h"
#include "Vantile/admin/trimmedNonEmpty.h"
#include "Vantile/backend/AdminAPIProvider.h"
#include "Vantile/backend/GalleriesAPI.h"
#include "Vantile/backend/TagsAPI.h"
#include "Vantile/backend/TemplatesAPIError.h"
#include "Vantile/console/AdminTitles.h"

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

bool isFound(const V2Project& project, const QString& wanted) {
    const auto files = project.projectFiles.value_or(V2ProjectBinaryMap());
    const auto addressOf = [](const std::optional<V2ProjectBinaryFile>& file) {
        return file ? std::optional(file->url) : std::nullopt;
    };
    const std::array texts{std::optional(project.id), project.author,           project.projectUrl,
                           addressOf(files.ios),      addressOf(files.android), project.imageUrl};
    return std::ranges::any_of(texts, [&](const auto& text) { return text && text->toLower().contains(wanted); });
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

Task<std::vector<V2Project>> searchProjects(QString query, V2ProjectType projectType) {
    const QString wanted = query.trimmed().toLower();
    const AdminProjectsAPI api{client()};
    auto found = co_await api.list({.sort = u"updatedAtDesc"_s, .projectType = projectType, .limit = 200, .offset = 0});
    if (wanted.isEmpty()) co_return found.data;
    std::erase_if(found.data, [&](const V2Project& project) { return !isFound(project, wanted); });
    if (!found.data.empty() || !isWholeId(wanted)) co_return found.data;
    try {
        const V2Project project = co_await api.get(wanted);
        if (isOfType(project, projectType)) found.data.push_back(project);
    } catch (const TemplatesAPIError&) {
        // There is none of this id.
    }
    co_return found.data;
}

Task<std::vector<V2Tag>> fetchTags(std::vector<qint64> identifiers, V2ProjectType projectType, QString lang) {
    if (identifiers.empty()) co_return std::vector<V2Tag>();
    co_return co_await TagsAPI{client()}.getByIdentifiers(identifiers, normalizedLanguageCode(lang), projectType);
}
