// What the catalogue's makers are told, as their server sees it.

#include "Vantile/catalogue/model/ItemReports.h"

#include "tests/support/TemporaryHome.h"
#include "tests/support/TestServer.h"
#include "tests/support/WaitFor.h"

#include <QUrl>

#include <gtest/gtest.h>

#include <future>

using namespace Qt::StringLiterals;

namespace {

bool taken(const std::function<void(ReportCompletion)>& report) {
    std::promise<bool> answer;
    report([&](bool isTaken) { answer.set_value(isTaken); });
    return answer.get_future().get();
}

TEST(ItemReports, OnlyLeaveWithAnAddressAndAKey) {
    const TemporaryHome home;
    TestServer server;
    server.answer("/updateCount", {.status = 200});
    server.answer("/likes/update", {.status = 204});
    const auto use = [](const ReportCompletion& completion) {
        sendItemUsageCount(u"Caveat"_s, ItemType::text, completion);
    };
    qputenv("VANTILE_REPORTS", server.url("").toString(QUrl::StripTrailingSlash).toUtf8());
    EXPECT_FALSE(taken(use));
    EXPECT_TRUE(server.requests().empty());

    qputenv("VANTILE_REPORTS_KEY", "12345678");
    EXPECT_TRUE(taken(use));
    EXPECT_FALSE(taken([](const ReportCompletion& completion) {
        sendItemLikeStatus(u"Garden"_s, 2, ItemType::sticker, completion);
    })) << "only 200 counts";
    qunsetenv("VANTILE_REPORTS");
    qunsetenv("VANTILE_REPORTS_KEY");

    const auto requests = server.requests();
    ASSERT_EQ(requests.size(), 2u);
    EXPECT_EQ(requests[0].method + requests[0].target, "POST/updateCount");
    EXPECT_EQ(requests[0].header("key") + requests[0].header("fontName") + requests[0].header("type"),
              "12345678CaveattextFont");
    EXPECT_EQ(requests[1].method + requests[1].target, "PUT/likes/update");
    EXPECT_EQ(requests[1].header("likeOrDislike"), "dislike");
}

} // namespace
