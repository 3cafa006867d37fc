/*
 * Runs the older catalogue client against a small server in the test, checking the requests it
 * sends and the models it makes of the replies. A test usually registers an answer for a path,
 * waits for the call and then reads the recorded request. Requests are looked up by their place in
 * the record, so the order of the calls matters. The JSON texts at the top are shared and the tag
 * contains the project, so a change to one reaches several tests.
 */
#include "Vantile/templates/TemplatesNetwork.h"
#include "platform/foundation/Coder.h"
#include "platform/foundation/Locale.h"
#include "platform/foundation/URLSession.h"
#include "tests/support/TestServer.h"
#include "tests/support/WaitFor.h"

#include <QTemporaryFile>

using namespace Qt::StringLiterals;

namespace {

// The feed test compares the written project with this text, so it has to hold just the fields
// that are written out.
const QByteArray project =
    R"({"_id": "p", "imageUrl": "i", "previewUrl": "v", "projectUrl": "u", "paid": false, "width": 1,
    "height": 2, "blurhash": "b", "keyColors": [{"h": 1, "s": 2, "v": 3, "weight": 4}]})";
// Holds the same project twice to show that duplicates are dropped. The empty emoji is why the
// displayed title later begins with a space.
const QByteArray tag =
    R"({"_id": "t", "identifier": 4, "translationsMap": {"en": "Music"}, "emoji": "", "colorText": "#FFF",
    "colorBackground": "#000", "previewProjects": [)" +
    project + "," + project + "]}";
// Here test is a text and previewProjects a number. Reading must turn them into no value and an
// empty list instead of giving up the gallery.
const QByteArray gallery = R"({"_id": "g", "name": "G", "translationsMap": {}, "test": "no boolean", "author": "a",
    "authorUrl": "l", "projectSort": "popular", "filterTags": [1], "previewProjects": 5})";

// The server is declared before the network, whose initializer needs its address.
struct OldTemplates : testing::Test {
    TestServer server;
    const Ref<TemplatesNetwork> network =
        make<TemplatesNetwork>(URLSession::shared(), server.url("").toString(), u"key"_s, u"person"_s);
};

TEST_F(OldTemplates, ReadAFeedOfManyKinds) {
    // The fourth entry has data of the wrong shape and the fifth an unknown type. Neither may cost
    // the person the rest of the feed.
    server.answer(
        "/api/feed/",
        {.body = R"([{"type": "tag", "data": )" + tag + R"(}, {"type": "gallery", "data": )" + gallery +
                 R"(}, {"type": "tagsHorizontal", "data": [)" + tag +
                 R"(], "loadData": true}, {"type": "tagsHorizontal", "data": {}}, {"type": "film", "data": 1}])"});
    std::vector<BaseModel> feed = waitFor(network->fetchFeed(24, 12));
    const auto request = server.requests().at(0);
    EXPECT_EQ(request.method, "GET");
    EXPECT_EQ(request.target, "/api/feed/?offset=24&limit=12&lang=en&published=true");
    EXPECT_EQ(request.header("api-key"), "key");

    ASSERT_EQ(feed.size(), 5u);
    // Refers to the object that the feed holds, so what is appended to the feed later can be seen
    // here without another lookup.
    const auto& music = *std::get<Ref<OldTemplatesTagModel>>(feed[0].content);
    EXPECT_EQ(music.previewProjects.size(), 1u); // it came twice
    EXPECT_EQ(music.displayTitle(), u" Music"_s);
    const auto& collection = *std::get<Ref<OldTemplatesGalleryModel>>(feed[1].content);
    EXPECT_EQ(collection.test, std::nullopt);
    EXPECT_TRUE(collection.previewProjects.empty());
    EXPECT_EQ(feed[1].authorLink(), (BaseModel::AuthorLink{u"a"_s, u"l"_s}));
    EXPECT_EQ(feed[0].authorLink(), std::nullopt);
    EXPECT_TRUE(std::get<Ref<OldTemplatesTagHorizontalModel>>(feed[2].content)->loadData);
    EXPECT_TRUE(std::get<Ref<OldTemplatesTagHorizontalModel>>(feed[3].content)->data.empty());

    // Only what is new is added, and all who hold the gallery see it.
    feed[0].appendPreviewProjects(music.previewProjects);
    feed[1].appendPreviewProjects(music.previewProjects);
    // An entry of unknown type has nowhere to put projects, and the call must simply do nothing.
    feed[4].appendPreviewProjects(music.previewProjects);
    EXPECT_EQ(music.previewProjects.size(), 1u);
    EXPECT_EQ(collection.previewProjects.size(), 1u);

    const JSONValue written = Coder::write(feed);
    // Neither the name film nor its data is kept, so an unknown entry is written as just that.
    // Likewise loadData is read but not written.
    EXPECT_EQ(written.entries()[4], readJSON(R"({"type": "unknown"})"));
    EXPECT_TRUE(written.entries()[2]["loadData"].isNull());
    EXPECT_EQ(written.entries()[0]["data"]["previewProjects"], readJSON("[" + project + "]"));
}

TEST_F(OldTemplates, AskForTheTemplatesOfATagOrGallery) {
    server.answer("/api/projects/search", {.body = "[" + project + "]"});
    server.answer("/api/tags", {.body = "[" + tag + "]"});
    const auto music = decodeJSON<Ref<OldTemplatesTagModel>>(tag);
    EXPECT_EQ(waitFor(network->searchProjects(music->makeSearchModel())).at(0)->_id, u"p"_s);
    const auto request = server.requests().at(0);
    EXPECT_EQ(request.method, "POST");
    EXPECT_EQ(request.header("content-type"), "application/json");
    // The tag's identifier 4 becomes the filter, while offset 0 and limit 15 come from the search
    // model.
    EXPECT_EQ(readJSON(request.body), readJSON(R"({"offset": 0, "limit": 15, "lang": "en", "published": true,
                                                   "filterOptions": {"filterTags": [4], "noFeed": false}})"));

    const auto collection = decodeJSON<Ref<OldTemplatesGalleryModel>>(gallery);
    EXPECT_EQ(waitFor(network->searchTags(collection->makeSearchModel())).at(0)->_id, u"t"_s);
    // Unlike a tag, a gallery brings its own sort order and also sends empty time options.
    EXPECT_EQ(readJSON(server.requests().at(1).body),
              readJSON(R"({"offset": 0, "limit": 15, "lang": "en", "sort": "popular", "published": true,
                           "filterOptions": {"filterTags": [1], "noFeed": false}, "timeOptions": {}})"));

    // A status of 201 with an empty list counts as success. The repeated call, for which no new
    // answer was registered, has to throw.
    server.answer("/api/tags", {.status = 201, .body = "[]"});
    waitFor(network->searchTags(collection->makeSearchModel()));
    EXPECT_THROW(waitFor(network->searchTags(collection->makeSearchModel())), Error);
    // The address is read for each call, so changing it affects a network already in use.
    network->baseURLString = u"nowhere"_s;
    EXPECT_THROW(waitFor(network->fetchFeed(0, 1)), Error);
}

TEST_F(OldTemplates, TakeADateWithoutAFractionForNow) {
    // Holds the time still, so that a date replaced by the present one can be compared exactly.
    const TestClock clock;
    const auto read = [](const QByteArray& text) {
        return decodeJSON<Ref<FeedStatusModel>>(R"({"lastUpdated": ")" + text + "\"}");
    };
    // One o'clock at +01:00 is midnight in UTC, and dates count in seconds from the start of 2001,
    // which leaves 0.5.
    EXPECT_EQ(read("2001-01-01T01:00:00.500+01:00")->lastUpdated.wrappedValue, Date{0.5});
    EXPECT_EQ(read("2001-01-01T00:00:00Z")->lastUpdated.wrappedValue, clock.now());
    // The text as received is kept beside the date, so even one that cannot be read is written
    // back unchanged.
    EXPECT_EQ(encodeJSON(read("soon")), R"({"lastUpdated":"soon"})");
    // The date of an empty feed is the start of 1970: 11323 days of 86400 seconds before 2001.
    EXPECT_EQ(encodeJSON(*make<FeedModel>()), R"({"templateModels":[],"lastUpdate":{"lang":"","date":-978307200}})");
}

TEST_F(OldTemplates, CountAUseInTheBackground) {
    network->updateRank(*decodeJSON<Ref<ProjectModel>>(project));
    // The call returns nothing to wait for, so the test runs until the request arrives. It stops
    // here if none does, as the next lines read the first entry.
    ASSERT_TRUE(runUntil([&] { return server.requests().size() == 1; }));
    EXPECT_EQ(server.requests()[0].method, "POST");
    EXPECT_EQ(server.requests()[0].target, "/api/projects/rank/?id=p&lang=en&favorite=false&userId=person");
}

TEST_F(OldTemplates, HandInAProjectFile) {
    QTemporaryFile file;
    ASSERT_TRUE(file.open());
    // The length is given because the text ends in a zero byte. That byte and the line break show
    // whether the upload keeps binary content as it is.
    file.write("PK\r\n\0", 5);
    // Closing writes the bytes to disk, where the upload reads them; the file itself stays until
    // the object goes.
    file.close();
    const QUrl url = QUrl::fromLocalFile(file.fileName());
    auto author = make<UserInfoModel>();
    author->author = u"Ann"_s;

    server.answer("/api/projects/", {.body = "thanks"});
    double sent = 0;
    waitFor(network->uploadProject(author, url, [&](double fraction) { sent = fraction; }));
    EXPECT_EQ(sent, 1);
    const auto request = server.requests().at(0);
    const QByteArray type = request.header("content-type");
    // The test cannot know the boundary beforehand, so it takes it from the header and builds the
    // expected body with it.
    const QByteArray boundary = type.mid(type.indexOf('=') + 1);
    EXPECT_EQ(type, "multipart/form-data; boundary=" + boundary);
    EXPECT_EQ(boundary.size(), 45);
    // Each boundary in the body has two dashes in front, and the last has two more behind it to
    // end the form. Only the author's field that was set is written.
    EXPECT_EQ(request.body,
              "\r\n--" + boundary +
                  "\r\nContent-Disposition: form-data; name=\"projectObj\"\r\nContent-Type: application/json\r\n\r\n"
                  "{\"author\":\"Ann\"}\r\n--" +
                  boundary +
                  "\r\nContent-Disposition: form-data; name=\"projectFile\"; filename=\"projectFile.pellamproj\"\r\n"
                  "Content-Type: application/octet-stream\r\n\r\n" +
                  QByteArray("PK\r\n\0", 5) + "\r\n--" + boundary + "--\r\n");

    // What the server says goes to the person; a file that cannot be read is not sent.
    TestServer full;
    full.answer("/api/projects/", {.status = 500, .body = "The shelf is full"});
    network->baseURLString = full.url("").toString();
    try {
        // An upload without an author is allowed and still reaches the server.
        waitFor(network->uploadProject(nullptr, url, [](double) {}));
        ADD_FAILURE();
    } catch (const Error& error) {
        // The body of the reply becomes the message, while the code is -1 and not the status 500.
        EXPECT_EQ(error, Error(u"uploadProject"_s, -1, u"The shelf is full"_s));
    }
    EXPECT_THROW(waitFor(network->uploadProject(author, QUrl(u"file:///nowhere"_s), [](double) {})), Error);
    // Still only the request from before: the unreadable file failed without anything being sent.
    EXPECT_EQ(full.requests().size(), 1u);
}

} // namespace
