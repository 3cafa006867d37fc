#include "Vantile/templates/TemplatesNetwork.h"

#include "Vantile/backend/BackendAddresses.h"
#include "Vantile/backend/MultipartForm.h"
#include "platform/foundation/Coder.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Logging.h"
#include "platform/foundation/URL.h"
#include "platform/foundation/URLSession.h"
#include "platform/foundation/UserDefaults.h"

using namespace Qt::StringLiterals;

namespace {

Error failure(const QString& description, const QString& domain = {}) {
    return Error(domain, -1, description);
}

} // namespace

const Ref<TemplatesNetwork>& TemplatesNetwork::shared() {
    static const auto& only = *new Ref<TemplatesNetwork>([] {
        const BackendAddresses& addresses = BackendAddresses::fromSettings();
        const QString userId = UserDefaults::standard().object(u"userIdentifier"_s).text().value_or(QString());
        return make<TemplatesNetwork>(URLSession::shared(), addresses.primaryHost, addresses.apiKey, userId);
    }());
    return only;
}

TemplatesNetwork::TemplatesNetwork(Ref<URLSession> session, QString baseURLString, QString apiKey, QString userId)
    : baseURLString(std::move(baseURLString))
    , session(std::move(session))
    , apiKey(std::move(apiKey))
    , userId(std::move(userId)) {}

Task<Ref<FeedStatusModel>> TemplatesNetwork::fetchFeedStatus() {
    co_return decodeJSON<Ref<FeedStatusModel>>(
        co_await send(request(u"GET"_s, u"/api/feed/lastupdate/"_s, {{u"lang"_s, templatesLanguage()}})));
}

Task<std::vector<BaseModel>> TemplatesNetwork::fetchFeed(qint64 offset, qint64 limit) {
    co_return decodeJSON<std::vector<BaseModel>>(co_await send(request(u"GET"_s, u"/api/feed/"_s,
                                                                       {{u"offset"_s, QString::number(offset)},
                                                                        {u"limit"_s, QString::number(limit)},
                                                                        {u"lang"_s, templatesLanguage()},
                                                                        {u"published"_s, u"true"_s}})));
}

Task<std::vector<Ref<ProjectModel>>> TemplatesNetwork::searchProjects(Ref<OldTemplatesSearchModel> search) {
    co_return decodeJSON<std::vector<Ref<ProjectModel>>>(
        co_await send(searchRequest(u"/api/projects/search"_s, *search)));
}

Task<std::vector<Ref<OldTemplatesTagModel>>> TemplatesNetwork::searchTags(Ref<OldTemplatesSearchModel> search) {
    co_return decodeJSON<std::vector<Ref<OldTemplatesTagModel>>>(co_await send(searchRequest(u"/api/tags"_s, *search)));
}

void TemplatesNetwork::updateRank(const ProjectModel& project) {
    Task<>::start([self = Ref(this), id = project._id]() -> Task<> {
        try {
            co_await self->send(self->request(u"POST"_s, u"/api/projects/rank/"_s,
                                              {{u"id"_s, id},
                                               {u"lang"_s, templatesLanguage()},
                                               {u"favorite"_s, u"false"_s},
                                               {u"userId"_s, self->userId}}));
        } catch (const Error& error) {
            print(u"Error updating a template's rank: "_s + error.localizedDescription());
        }
    });
}

Task<> TemplatesNetwork::uploadProject(Ref<UserInfoModel> userInfo, QUrl file, std::function<void(double)> progress) {
    MultipartForm form;
    if (userInfo) form.add("projectObj", "application/json", encodeJSON(*userInfo));
    form.add("projectFile", "application/octet-stream", FileManager::read(file), "projectFile.pellamproj");
    URLRequest upload = request(u"POST"_s, u"/api/projects/"_s);
    std::move(form).attachTo(upload);
    const URLReply reply = co_await session->upload(std::move(upload), std::move(progress));
    if (reply.response.status == 200) co_return;
    const QString reason = QString::fromUtf8(reply.data);
    throw failure(reason.isEmpty() ? u"Invalid response"_s : reason, u"uploadProject"_s);
}

URLRequest TemplatesNetwork::request(const QString& method, const QString& path,
                                     const std::vector<URLQueryItem>& query) const {
    const auto url = urlFromText(baseURLString + path);
    if (!url || url->isRelative()) throw failure(u"Invalid URL"_s);
    URLRequest request(query.empty() ? *url : withQuery(*url, query));
    request.method = method;
    request.headers = {{u"Accept"_s, u"application/json"_s}, {u"api-key"_s, apiKey}};
    return request;
}

URLRequest TemplatesNetwork::searchRequest(const QString& path, const OldTemplatesSearchModel& search) const {
    URLRequest made = request(u"POST"_s, path);
    made.headers.set(u"Content-Type"_s, u"application/json"_s);
    made.body = encodeJSON(search);
    return made;
}

Task<QByteArray> TemplatesNetwork::send(URLRequest request) {
    const URLReply reply = co_await session->data(std::move(request));
    if (!reply.response.isHTTP || reply.response.status != 200) throw failure(u"Invalid response"_s);
    co_return reply.data;
}
