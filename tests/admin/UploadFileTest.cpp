// The way of a project's file to the storage.

#include "Vantile/admin/AdminProjectsAPI.h"
#include "Vantile/backend/AdminAPIProvider.h"
#include "Vantile/backend/AdminCredentials.h"
#include "Vantile/backend/TemplatesAPIError.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/URLSession.h"
#include "tests/support/BackendProcess.h"
#include "tests/support/TestServer.h"
#include "tests/support/WaitFor.h"

using namespace Qt::StringLiterals;

namespace {

using Failure = TemplatesAPIError;

struct UploadFile : testing::Test {
    // Members are initialised before this body runs, so the path in file is ready although it is
    // declared further down. The text is twelve bytes long, which a test counts on.
    UploadFile() { FileManager::write("twelve bytes", file); }

    std::optional<QString> upload(const QString& address) {
        const AdminProjectsAPI api{{{}, URLSession::shared()}};
        // The prepared headers claim 5 bytes while the file has 12, so a test can see which number
        // goes out.
        return waitFor(
            api.uploadFile(file, {.uploadMethod = u"PATCH"_s,
                                  .uploadUrl = address,
                                  .uploadHeaders = {{{u"Content-Length"_s, u"5"_s}, {u"x-part"_s, u"1"_s}}}}));
    }
    std::optional<QString> upload() {
        return upload(server.url("/bucket/a%7eb?sign=%2F").toString(QUrl::FullyEncoded));
    }
    // Gives the reason when the upload throws a Failure and nullopt when it goes through. Other
    // exceptions pass on and fail the test.
    std::optional<Failure::Reason> failure(const QString& address) {
        try {
            upload(address);
        } catch (const Failure& error) {
            return error.reason();
        }
        return std::nullopt;
    }

    const QUrl file = appendingPathComponent(FileManager::temporaryDirectory(), u"project"_s);
    TestServer server;
};

TEST_F(UploadFile, SendsTheBytesAndNoKeys) {
    // The quotes go, the inner one too, but the mark in front stays: W/"a"b" comes back as W/ab.
    server.answer("/bucket/file", {.headers = {{"etag", "W/\"a\"b\""}}});
    // The target has to arrive letter for letter, so the small %7e must not become %7E or a tilde
    // on the way.
    EXPECT_EQ(upload(server.url().toString() + u"bucket/file?sign=%7e%2F"_s), u"W/ab"_s);
    const auto request = server.requests().at(0);
    EXPECT_EQ(request.method, "PATCH");
    EXPECT_EQ(request.target, "/bucket/file?sign=%7e%2F");
    EXPECT_EQ(request.body, "twelve bytes");
    EXPECT_EQ(request.header("Content-Length"), "12");
    EXPECT_EQ(request.header("x-part"), "1");
    for (const char* name : {"api-key", "admin-key", "admin-user-id", "x-client-platform"})
        EXPECT_EQ(request.header(name), "") << name;

    // A reply without a tag is still a success. Here nullopt means no tag, not a failed upload.
    server.answer("/untagged", {.status = 204});
    EXPECT_EQ(upload(server.url("/untagged").toString()), std::nullopt);
}

TEST_F(UploadFile, TellsWhyItFailed) {
    using Reason = std::optional<Failure::Reason>;
    // White space around the body is cut off: the first gives Expired, and the second has nothing
    // left, so its reason carries no text.
    server.answer("/refused", {.status = 403, .body = " \n Expired \n"});
    server.answer("/silent", {.status = 403, .body = " \n"});
    EXPECT_EQ(failure({}), Reason(Failure::InvalidURL{{}}));
    EXPECT_EQ(failure(server.url("/refused").toString()), Reason(Failure::HTTP{403, u"Expired"_s}));
    EXPECT_EQ(failure(server.url("/silent").toString()), Reason(Failure::HTTP{403, std::nullopt}));
    TestServer closed;
    closed.refuse();
    EXPECT_EQ(failure(closed.url().toString()), Reason(Failure::Transport{URLError(URLError::cannotConnectToHost)}));
}

// All the way, against the sample backend.
TEST_F(UploadFile, BringsAProjectIntoTheCatalogue) {
    // Declared before the API because the key function holds a reference to it, so the process has
    // to outlive the API.
    const BackendProcess backend;
    AdminCredentials::provide([] { return AdminCredentials{u"local"_s, {}}; });
    const AdminProjectsAPI api{{clientConfiguration(QUrl(backend.setting(u"VANTILE_API_GE"_s)),
                                                    [&] { return backend.setting(u"VANTILE_API_KEY"_s); }),
                                URLSession::shared()}};
    const auto prepared = waitFor(api.prepareUpload(
        {{u"originalName"_s, u"project"_s}, {u"author"_s, u"Quiet House"_s}, {u"published"_s, true}}));
    const auto etag = waitFor(api.uploadFile(file, prepared));
    EXPECT_TRUE(waitFor(api.completeUpload(prepared.uploadId, etag)).enqueued);

    std::vector<V2UploadStatus> way;
    std::optional<V2UploadResultInfo> result;
    // The loop ends with the first reply that has a result, here the third. The limit of five
    // keeps a stuck upload from holding up the tests for good.
    while (way.size() < 5 && !result) {
        const auto details = waitFor(api.uploadDetails(prepared.uploadId));
        way.push_back(details.status);
        result = details.result;
    }
    EXPECT_EQ(way, (std::vector{V2UploadStatus::pending, V2UploadStatus::processing, V2UploadStatus::succeeded}));
    const auto newest = waitFor(api.list({.published = true, .limit = 1})).data.at(0);
    EXPECT_EQ(newest.id, result->projectId);
    EXPECT_EQ(newest.author, u"Quiet House"_s);
    // The provider is shared by the process, so later tests would be signed in as local without
    // this.
    AdminCredentials::provide({});
}

} // namespace
