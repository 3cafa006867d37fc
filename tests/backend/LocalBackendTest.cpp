// The program's catalogue against the backend that tools/backend runs on this computer.

#include "Vantile/backend/TemplatesAPIError.h"
#include "Vantile/backend/TemplatesConfigStore.h"
#include "Vantile/backend/VectorSearchAPI.h"
#include "Vantile/templates/TemplatesNetwork.h"
#include "Vantile/templates/TemplatesNetworkManager.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/URLSession.h"
#include "platform/foundation/UserDefaults.h"
#include "platform/foundation/ZipArchive.h"
#include "tests/support/BackendProcess.h"
#include "tests/support/WaitFor.h"

#include <QTcpSocket>
#include <QTemporaryDir>

#include <set>

using namespace Qt::StringLiterals;

namespace {

// GoogleTest builds a new fixture for each test, so folder, defaults and backend object are not
// shared. Members are built in the order of their declaration: the backend must exist before the
// constructor asks it for its settings.
struct LocalBackend : testing::Test {
    LocalBackend() {
        // The root is shared by the whole process. The destructor resets it before the members go,
        // so it does not point to the temporary folder once that is deleted.
        FileManager::useRoot(home.path());
        const std::vector<QUrl> assets{QUrl(backend.setting(u"VANTILE_ASSETS"_s))};
        // The only environment is also the first, so the store uses it without a choice. One list
        // of addresses serves both pictures and project files.
        const TemplatesEnvironment environment{.id = u"local"_s,
                                               .apiBaseURL = QUrl(backend.setting(u"VANTILE_API_GE"_s)),
                                               .apiKey = backend.setting(u"VANTILE_API_KEY"_s),
                                               .assetsProfiles = {{u"local"_s, {}, assets, assets}}};
        store = make<TemplatesConfigStore>(defaults, std::vector{environment});
        manager = make<TemplatesNetworkManager>(URLSession::shared(), store, defaults);
    }
    ~LocalBackend() override { FileManager::useRoot({}); }

    // Sets how the backend misbehaves from now on, until the next call changes it; an empty query
    // ends it. Waiting for the reply makes sure the change is in force before the test goes on.
    // The setting has to end with a slash, as the path is simply appended.
    void trouble(const QString& query) {
        waitFor(
            URLSession::shared()->data(URLRequest(QUrl(backend.setting(u"VANTILE_API_GE"_s) + u"trouble?"_s + query))));
    }

    const QTemporaryDir home;
    const BackendProcess backend;
    UserDefaults defaults;
    Ref<TemplatesConfigStore> store;
    Ref<TemplatesNetworkManager> manager;
};

// Sends lengths that are negative or no number. Any reply will do, since the point is that the
// backend neither hangs nor stops: each round opens a new connection, which would fail if the one
// before had brought it down.
TEST_F(LocalBackend, AnswersWhoCountsWrongly) {
    const QUrl address(backend.setting(u"VANTILE_API_GE"_s));
    for (const char* length : {"-5", "-99999", "many"}) {
        QTcpSocket socket;
        // A QUrl without a port gives -1, so the setting has to name one.
        socket.connectToHost(address.host(), quint16(address.port()));
        ASSERT_TRUE(socket.waitForConnected());
        // Writing to the socket directly lets the test choose the Content-Length itself.
        socket.write(QByteArray("GET /nothing HTTP/1.1\r\nContent-Length: ") + length + "\r\n\r\n");
        EXPECT_TRUE(socket.waitForReadyRead()) << length;
    }
}

// Each header alone must be enough for a 403. The request asks for failures, so the fetch at the
// end also shows that none of the refused requests took effect.
TEST_F(LocalBackend, IsNotForPagesInABrowser) {
    const std::pair<const char*, const char*> strangers[] = {
        {"Host", "rebound.example"}, {"Origin", "https://page.example"}, {"Sec-Fetch-Site", "cross-site"}};
    for (const auto& [name, value] : strangers) {
        URLRequest request(QUrl(backend.setting(u"VANTILE_API_GE"_s) + u"trouble?fail"_s));
        request.headers.set(QString::fromLatin1(name), QString::fromLatin1(value));
        EXPECT_EQ(waitFor(URLSession::shared()->data(request)).response.status, 403) << name;
    }
    EXPECT_FALSE(waitFor(manager->fetchRandomProjects(1, {})).empty());
}

TEST_F(LocalBackend, HasACatalogueWhoseFilesAreThere) {
    const auto sections = waitFor(manager->fetchFeed());
    EXPECT_GE(sections.size(), 6u);
    std::set<QString> ids;
    for (const auto& section : sections) {
        // The second member is false if the id was there already, so this demands different ids
        // across the whole feed.
        EXPECT_TRUE(ids.insert(section.id()).second);
        const auto* tag = std::get_if<TagModel>(&section.content);
        // A section is either a tag or a gallery. The gallery's list is optional and is read
        // without a check, so the backend has to send it.
        const auto projects = tag ? tag->previewProjects : *std::get<GalleryModel>(section.content).previewProjects;
        EXPECT_GE(projects.size(), 3u) << section.id().toStdString();
    }

    for (const auto& project : waitFor(manager->fetchRandomProjects(100, true))) {
        for (const QString& path : {project.imageUrl, project.previewUrl}) {
            const auto picture =
                waitFor(URLSession::shared()->data(URLRequest(store->urlResolver().resolveImageURLs(path)->primary)));
            // A WebP file begins with RIFF and four bytes of length, so its own mark stands at
            // offset 8. This tells a real picture from an error page.
            EXPECT_EQ(picture.data.mid(8, 4), "WEBP") << path.toStdString();
        }
        // A blurhash has at least six characters: one for the number of components, one for the
        // largest value and four for the average colour.
        EXPECT_GE(project.blurhash->size(), 6);
    }
}

TEST_F(LocalBackend, HasProjectFilesThatCanBeUnpacked) {
    for (const auto& project : waitFor(manager->fetchRandomProjects(100, true))) {
        const auto addresses = store->urlResolver().resolveProjectFileURLs(project.projectUrl);
        const QUrl file = waitFor(manager->downloadProject({addresses->primary}, [](double) {}));
        // The folder is named after the project, so the files of one cannot pass for those of the
        // next.
        const QUrl folder = appendingPathComponent(FileManager::temporaryDirectory(), project.id);
        unzip(file, folder);
        // The record is read as JSON in spite of the file's ending.
        const JSONValue record = readJSON(FileManager::read(appendingPathComponent(folder, u"project.plist"_s)));
        EXPECT_EQ(record["id"], Value(project.id));
        EXPECT_EQ(record["models"].entries().size(), 1u);
        EXPECT_TRUE(FileManager::fileExists(appendingPathComponent(folder, u"thumbnail.png"_s)));
    }
}

TEST_F(LocalBackend, FindsTemplates) {
    // Works for any list whose entries have an id, both projects and search hits. A set loses the
    // order, so these checks say what was found and not how it ranked.
    const auto ids = [](const auto& projects) {
        std::set<QString> ids;
        for (const auto& project : projects)
            ids.insert(project.id);
        return ids;
    };
    EXPECT_TRUE(ids(waitFor(manager->semanticSearch(u"кофе"_s, 9, 0)).projects).contains(u"slow-sunday"_s));
    EXPECT_TRUE(waitFor(manager->semanticSearch(u"zzz"_s, 9, 0)).projects.empty());
    EXPECT_TRUE(ids(waitFor(manager->searchByColor({350, 30, 95, {}}, 9, 0)).projects).contains(u"happy-birthday"_s));

    // The last two numbers are offset and limit. The pages hold entries 0 and 1, then 2 and 3, so
    // the second must not begin with a project of the first.
    const auto first = waitFor(manager->fetchProjects({}, 1, 0, 2)).projects;
    const auto second = waitFor(manager->fetchProjects({}, 1, 2, 2)).projects;
    EXPECT_EQ(first.size(), 2u);
    EXPECT_FALSE(ids(first).contains(second.at(0).id));

    const auto similar = waitFor(VectorSearchAPI{manager->currentClient()}.similar(
        {.projectId = u"slow-sunday"_s, .limit = 5, .offset = 0, .published = true}));
    EXPECT_EQ(similar.data.items.entries.size(), 5u);
    // A project is most similar to itself, so the backend has to leave it out of the five.
    EXPECT_FALSE(ids(similar.data.items.entries).contains(u"slow-sunday"_s));
}

TEST_F(LocalBackend, SpeaksTheOlderCallsToo) {
    const auto network =
        make<TemplatesNetwork>(URLSession::shared(), backend.setting(u"VANTILE_PRIMARY_HOST"_s), QString(), QString());
    // The form 2001-01-01T00:00:00.000Z has 24 characters. The fraction matters, because the older
    // client takes a date without one for the present time.
    EXPECT_EQ(waitFor(network->fetchFeedStatus())->lastUpdated.value.size(), 24);
    const auto feed = waitFor(network->fetchFeed(2, 3));
    EXPECT_EQ(feed.size(), 3u);
    const auto& gallery = std::get<Ref<OldTemplatesGalleryModel>>(feed[0].content);
    // A search asks for 15 entries at most. A gallery with 20 previews can therefore only be
    // expected to yield 15, and one with 8 to yield 8.
    constexpr std::size_t inOnePage = 15;
    EXPECT_GE(waitFor(network->searchProjects(gallery->makeSearchModel())).size(),
              std::min(gallery->previewProjects.size(), inOnePage));
    EXPECT_FALSE(waitFor(network->searchTags(gallery->makeSearchModel())).empty());
}

TEST_F(LocalBackend, GetsIntoTroubleWhenAsked) {
    // Gives the first 24 characters of the error, enough to tell the kinds apart, or an empty text
    // if the feed arrived. An exception of another type is not caught and fails the test.
    const auto complaint = [&] {
        try {
            waitFor(manager->fetchFeed());
        } catch (const TemplatesAPIError& error) {
            return error.localizedDescription().left(24);
        }
        return QString();
    };
    trouble(u"refuse=feed/get"_s);
    EXPECT_EQ(complaint(), u"forbidden: Not for you t"_s);
    // Only the named path is refused, so other calls still work.
    EXPECT_FALSE(waitFor(manager->fetchRandomProjects(1, {})).empty());
    trouble(u"fail"_s);
    EXPECT_EQ(complaint(), u"HTTP 500: <!doctype html"_s);
    trouble(u"html"_s);
    EXPECT_EQ(complaint(), u"Decoding error: Data cor"_s);
    trouble(u"empty"_s);
    EXPECT_EQ(complaint(), u"Decoding error: Data cor"_s);
    trouble(u"cut"_s);
    EXPECT_EQ(complaint(), URLError(URLError::networkConnectionLost).localizedDescription().left(24));
    // After the trouble ends, the same manager must load the feed again.
    trouble({});
    EXPECT_EQ(complaint(), QString());
}

} // namespace
