#pragma once

#include "Vantile/templates/OldTemplatesModels.h"
#include "platform/foundation/Task.h"
#include "platform/foundation/URL.h"

class URLSession;
struct URLRequest;

// The client of the older templates API. What fails is a URLError, a DecodingError, or an Error with a plain sentence.
class TemplatesNetwork final : public Object {
public:
    static const Ref<TemplatesNetwork>& shared();

    TemplatesNetwork(Ref<URLSession> session, QString baseURLString, QString apiKey, QString userId);

    // "https://host". The feed screen sets it to the host that answers.
    QString baseURLString;

    Task<Ref<FeedStatusModel>> fetchFeedStatus();
    Task<std::vector<BaseModel>> fetchFeed(qint64 offset, qint64 limit);
    Task<std::vector<Ref<ProjectModel>>> searchProjects(Ref<OldTemplatesSearchModel> search);
    Task<std::vector<Ref<OldTemplatesTagModel>>> searchTags(Ref<OldTemplatesSearchModel> search);

    // Counts a use of the template, in the background. What fails is only logged.
    void updateRank(const ProjectModel& project);

    // Hands a project file in as a template. `progress` is told which part has been sent.
    Task<> uploadProject(Ref<UserInfoModel> userInfo, QUrl file, std::function<void(double)> progress);

private:
    URLRequest request(const QString& method, const QString& path, const std::vector<URLQueryItem>& query = {}) const;
    URLRequest searchRequest(const QString& path, const OldTemplatesSearchModel& search) const;
    // The body of a reply with status 200; any other is an error.
    Task<QByteArray> send(URLRequest request);

    const Ref<URLSession> session;
    const QString apiKey;
    const QString userId;
};
