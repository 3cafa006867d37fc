/*
 * Checks how a large model file is fetched, resumed, refused and offered on screen, against a
 * scripted local server. Each test scripts the answers, makes a CaptionModel that knows the
 * address, size and digest, and runs it until its progress is empty again. It then looks at the
 * failure text and at the file in the temporary home. That home lasts for the whole test, so a
 * second CaptionModel finds what the first one left there.
 */
#include "Vantile/subtitles/tool/CaptionModel.h"

#include "Vantile/subtitles/tool/BetterCaptionsView.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Localized.h"
#include "platform/speech/SentenceEngine.h"
#include "tests/support/FullDisk.h"
#include "tests/support/ScreenDriver.h"
#include "tests/support/TemporaryHome.h"
#include "tests/support/TestServer.h"
#include "tests/support/WaitFor.h"

#include <QCryptographicHash>
#include <QFile>

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

// Three pieces, the last one short.
const QByteArray model = [] {
    // The ranges asked for below show pieces of 4194304 bytes: two make 8388608, which leaves
    // 611393 for the third.
    QByteArray bytes(9'000'001, '\0');
    // i * 31 alone would repeat every 256 bytes. With i / 977 the pattern repeats only after
    // 250112 bytes, and 4194304 is no multiple of that, so swapped pieces cannot pass for the
    // right file.
    for (qsizetype i = 0; i < bytes.size(); ++i)
        bytes[i] = char(i * 31 + i / 977);
    return bytes;
}();

struct CaptionModelTest : testing::Test {
    // Each call makes a new object, as a new start of the program would. Size and digest are those
    // of the right model, whatever the server sends.
    Ref<CaptionModel> caption(const QByteArray& path = "/model") const {
        return make<CaptionModel>(CaptionModel::Source{
            server.url(path), model.size(), QCryptographicHash::hash(model, QCryptographicHash::Sha256).toHex()});
    }

    // As a server for large files. It may end in the middle of a piece, or have another file.
    void serve(const QByteArray& bytes, int pieces = 1000) {
        // Counts down over all requests that this script answers. fetch_sub gives the value before
        // the subtraction, so with 2 the first two answers are whole and the third is cut to 1000
        // bytes.
        const auto left = std::make_shared<std::atomic<int>>(pieces);
        server.script("/model", [bytes, left](TestServer::Exchange& exchange) {
            // Drops "bytes=" and splits the rest: "bytes=0-4194303" gives 0 and 4194303. Both ends
            // belong to the range, hence the + 1 for its length.
            const QList<QByteArray> range = exchange.request().header("Range").sliced(6).split('-');
            const qsizetype from = range[0].toLongLong(), to = range[1].toLongLong();
            const QByteArray body = bytes.sliced(from, to - from + 1);
            // The length announced is that of the whole piece even when less follows, so a cut
            // answer looks like a broken line.
            exchange.send("HTTP/1.1 206 Partial Content\r\nContent-Length: " + QByteArray::number(body.size()) +
                          "\r\nContent-Range: bytes " + range[0] + '-' + range[1] + "/*\r\n\r\n" +
                          (left->fetch_sub(1) > 0 ? body : body.first(1000)));
        });
    }

    static bool isThere() {
        return FileManager::fileExists(SentenceEngine::modelFile()) &&
               FileManager::read(SentenceEngine::modelFile()) == model;
    }
    static QString tryWith(const Ref<CaptionModel>& caption) {
        caption->fetch();
        // Progress has a value only while a download runs, so an empty one marks the end of
        // success and failure alike. The failure text is empty after a success.
        EXPECT_TRUE(runUntil([&] { return !caption->progress.get(); }));
        return caption->failure;
    }

    const TemporaryHome home;
    TestServer server;
};

} // namespace

TEST_F(CaptionModelTest, ComesInPiecesAndOnce) {
    serve(model);
    const auto caption = this->caption();
    std::vector<double> steps;
    int arrivals = 0;
    const Token watching = caption->progress.sink([&](const auto& part) { steps.push_back(part.value_or(-1)); });
    const Token arrival = caption->didArrive.sink([&] { ++arrivals; });
    // tryWith calls fetch again while this download is running. The second call must join it:
    // three requests and one arrival are expected, not twice as many.
    caption->fetch();
    EXPECT_EQ(tryWith(caption), QString());
    EXPECT_TRUE(isThere());
    EXPECT_EQ(arrivals, 1);
    EXPECT_EQ(server.requests().size(), 3u);
    // The first step is the value at subscription and the last is the -1 for the end. Only the
    // steps between them have to rise.
    EXPECT_TRUE(std::is_sorted(steps.begin() + 1, steps.end() - 1));
}

TEST_F(CaptionModelTest, GoesOnWhereItStopped) {
    serve(model, 2);
    EXPECT_FALSE(tryWith(caption()).isEmpty()) << "the line broke";
    EXPECT_FALSE(isThere());
    serve(model);
    // Another start of the program.
    EXPECT_EQ(tryWith(caption()), QString());
    EXPECT_TRUE(isThere());
    // Two whole pieces were kept, bytes 0 to 8388607. The 1000 bytes of the broken third are asked
    // for again, otherwise the range would start at 8389608.
    EXPECT_EQ(server.requests().back().header("Range"), "bytes=8388608-9000000");
}

TEST_F(CaptionModelTest, EndsQuietlyWhenAPersonStopsIt) {
    server.script("/model", [](TestServer::Exchange& exchange) { exchange.stall(); });
    const auto caption = this->caption();
    caption->fetch();
    // Stops only after the request has reached the server, so that a running transfer is cancelled
    // and not one still to begin.
    EXPECT_TRUE(runUntil([&] { return !server.requests().empty(); }));
    caption->cancel();
    EXPECT_TRUE(runUntil([&] { return !caption->progress.get(); }));
    EXPECT_EQ(caption->failure, QString());
}

TEST_F(CaptionModelTest, EachBreakIsTold) {
    QByteArray other = model;
    // One byte differs and the size stays the same, so only the digest can tell the files apart.
    other[5] = char(other[5] + 1);
    const struct {
        const char* name;
        std::function<void()> prepare;
        QString told;
    } breaks[] = {
        {"other bytes", [&] { serve(other); }, u"captions.model_other_file"_s},
        {"no such file", [&] { server.answer("/model", {.status = 404}); }, u"captions.model_failed"_s},
        {"a page that asks to log in", [&] { server.answer("/model", {.body = "<html>"}); },
         u"captions.model_failed"_s},
        {"sent on to an unsafe place",
         [&] { server.answer("/model", {.status = 302, .headers = {{"Location", "ftp://example.org/model"}}}); },
         u"captions.model_failed"_s},
    };
    for (const auto& each : breaks) {
        each.prepare();
        EXPECT_EQ(tryWith(caption()), localized(each.told)) << each.name;
        EXPECT_FALSE(FileManager::fileExists(SentenceEngine::modelFile())) << each.name;
    }
    TestServer gone;
    // With no connection at all the message is about the network, unlike the cases above, where a
    // server did answer.
    gone.refuse();
    EXPECT_EQ(tryWith(make<CaptionModel>(CaptionModel::Source{gone.url("/model"), model.size(), {}})),
              localized("captions.model_no_network"));
    EXPECT_EQ(tryWith(make<CaptionModel>(CaptionModel::Source{QUrl(u"http://example.org/model"_s), model.size(), {}})),
              localized("captions.model_failed"))
        << "nobody is asked without a safe line";
}

TEST_F(CaptionModelTest, IsSentOnToAnotherAddress) {
    serve(model);
    // The script at /model reads the Range header, so the range has to be sent along to the new
    // address too.
    server.answer("/latest", {.status = 302, .headers = {{"Location", "/model"}}});
    EXPECT_EQ(tryWith(caption("/latest")), QString());
    EXPECT_TRUE(isThere());
}

TEST_F(CaptionModelTest, LeavesNoPartOnAFullDisk) {
    serve(model);
    {
        const FullDisk disk(5'000'000);
        EXPECT_EQ(tryWith(caption()), localized("captions.model_no_room"));
    }
    // Resolving "." gives the folder of the model file. It must be empty: after a full disk the
    // finished pieces go as well, whereas a broken line leaves them for the next start.
    EXPECT_TRUE(FileManager::namesInDirectory(QUrl(SentenceEngine::modelFile().resolved(QUrl(u"."_s)))).empty());
    EXPECT_EQ(tryWith(caption()), QString());
}

TEST_F(CaptionModelTest, IsOfferedUntilItIsThere) {
    ScreenDriver screen;
    const auto offer = [&] {
        const auto view = make<BetterCaptionsView>(caption());
        view->setFrame({16, 100, 358, BetterCaptionsView::height});
        screen.window().addSubview(view);
        return view;
    };
    EXPECT_TRUE(offer()->isHidden()) << "nothing could use it";
    // Resolving a bare name replaces the last part of the path, so the program lies beside the
    // model. The offer is hidden without it and can be tapped once it is there.
    const QUrl program = SentenceEngine::modelFile().resolved(QUrl(u"vantile-listener"_s));
    FileManager::createDirectory(program.resolved(QUrl(u"."_s)));
    FileManager::write("#!/bin/sh", program);
    QFile::setPermissions(program.toLocalFile(), QFile::ReadOwner | QFile::ExeOwner);

    const auto view = offer();
    // The first tap meets this error and the second try meets the pieces, so one view goes through
    // failure and success.
    server.script("/model", [](TestServer::Exchange& exchange) {
        exchange.send("HTTP/1.1 500 Internal Server Error\r\nContent-Length: 0\r\n\r\n");
    });
    serve(model); // the next time
    screen.tap(localized("captions.better"));
    EXPECT_TRUE(screen.until([&] { return screen.shows(localized("captions.model_failed")); }));
    screen.save("better-captions-failed");
    screen.tap("Try again");
    EXPECT_TRUE(screen.until([&] { return view->isHidden(); }));
    EXPECT_TRUE(isThere());
    EXPECT_TRUE(offer()->isHidden());
}
