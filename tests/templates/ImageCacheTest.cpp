/*
 * Checks how the image cache picks among several addresses, shares downloads and gives them up,
 * and how the view built on it behaves meanwhile. A local TestServer plays the image host; its
 * scripts hold a reply back until the test has brought about the state it wants. The number of
 * recorded requests shows what was really downloaded, and the size of a picture shows which
 * address it came from.
 */
#include "Vantile/templates/ImageCache.h"

#include "Vantile/backend/TemplatesURLResolver.h"
#include "Vantile/templates/CachedAsyncImage.h"
#include "platform/declarative/declarative.h"
#include "platform/foundation/URLSession.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/ImageData.h"
#include "platform/graphics/UIImage.h"
#include "tests/declarative/Screen.h"
#include "tests/support/TestServer.h"
#include "tests/support/WaitFor.h"

using namespace Qt::StringLiterals;

namespace {

QByteArray picture(int width, int height) {
    QImage pixels(width, height, QImage::Format_RGB32);
    pixels.fill(Qt::darkCyan);
    return pngData(make<CGImage>(pixels));
}

struct Images : testing::Test {
    Images() { server.answer("/wind.png", {.body = picture(8, 6)}); }

    // The catalogue's own host has no pictures, so the server goes by another name.
    QUrl address(const char* path) const {
        QUrl url = server.url(path);
        url.setHost(u"localhost"_s);
        return url;
    }
    // Keys of this test alone: all share one memory.
    ResolvedURLSet wind(std::vector<const char*> paths) const {
        // A key used twice would find the picture of an earlier test in memory, and no request
        // would be made.
        static int count = 0;
        ResolvedURLSet set{u"wind %1"_s.arg(++count), address(paths.front()), {}};
        // The first path is the main address; the others become fallbacks in the given order.
        for (std::size_t next = 1; next < paths.size(); ++next)
            set.fallbacks.push_back(address(paths[next]));
        return set;
    }

    TestServer server;
    const Ref<ImageCache> cache = make<ImageCache>(URLSession::shared());
};

TEST_F(Images, ComeFromTheFirstAddressThatHasThem) {
    // A reply that succeeds but holds no picture must be passed over.
    server.answer("/page", {.body = "<html>"});
    // The picture itself is fine here, so only the status can rule it out. Its size of 2 by 2
    // would give it away.
    server.answer("/gone.png", {.status = 410, .body = picture(2, 2)});
    const ResolvedURLSet set = wind({"/missing", "/page", "/gone.png", "/wind.png", "/never"});
    EXPECT_EQ(waitFor(cache->load(set))->size(), CGSize(8, 6));
    EXPECT_TRUE(cache->image(set.cacheKey));
    // The key is the same but there is no address left, so only memory can supply the picture.
    EXPECT_EQ(waitFor(cache->load({set.cacheKey, {}, {}}))->size(), CGSize(8, 6)) << "from memory";
    // One each for the first four paths. "/never" comes after the picture was found, and the load
    // from memory asks nobody.
    EXPECT_EQ(server.requests().size(), 4u);

    // The first address has the server's number for a host instead of localhost, the second is no
    // proper address. Neither may lead to a request, so the count stays at 4.
    EXPECT_FALSE(waitFor(cache->load({u"host of calls"_s, server.url("/wind.png"), {QUrl(u"no address"_s)}})));
    EXPECT_EQ(server.requests().size(), 4u);
}

TEST_F(Images, AreDownloadedOnceForAllWhoWait) {
    server.script("/slow.png", [](TestServer::Exchange& exchange) {
        // Keeps the download open until all three tasks wait for it and one has been cancelled.
        exchange.pause();
        exchange.send("HTTP/1.1 200 OK\r\nConnection: close\r\n\r\n" + picture(4, 4));
    });
    const ResolvedURLSet set = wind({"/slow.png"});
    int came = 0;
    const auto wait = [&] {
        return Task<>::start([&]() -> Task<> {
            // A cancelled wait must not count, so 2 of the 3 are expected below.
            if (co_await cache->load(set)) ++came;
        });
    };
    const TaskHandle first = wait(), second = wait(), third = wait();
    ASSERT_TRUE(runUntil([&] { return server.requests().size() == 1; }));
    // Others still wait, so the download has to survive this.
    first.cancel();
    server.proceed();
    ASSERT_TRUE(runUntil([&] { return came == 2; }));
    EXPECT_EQ(server.requests().size(), 1u);
}

TEST_F(Images, ThatNobodyWaitsForAreGivenUpAndCanBeAskedForAgain) {
    int requests = 0;
    server.script("/slow.png", [&](TestServer::Exchange& exchange) {
        // The first download hangs until the client gives it up; later ones are answered.
        if (++requests == 1) return exchange.stall();
        exchange.send("HTTP/1.1 200 OK\r\nConnection: close\r\n\r\n" + picture(4, 4));
    });
    const ResolvedURLSet set = wind({"/slow.png", "/wind.png"});
    const TaskHandle only = Task<>::start([&]() -> Task<> { co_await cache->load(set); });
    ASSERT_TRUE(runUntil([&] { return server.requests().size() == 1; }));
    only.cancel();
    // The size tells that "/slow.png" was asked again: the fallback "/wind.png" would have given 8
    // by 6.
    EXPECT_EQ(waitFor(cache->load(set))->size(), CGSize(4, 4)) << "the end of the former download is not its answer";
}

TEST_F(Images, ShowTheirColoursUntilTheyAreThere) {
    server.script("/slow.png", [](TestServer::Exchange& exchange) {
        exchange.pause();
        exchange.send("HTTP/1.1 200 OK\r\nConnection: close\r\n\r\n" + picture(4, 4));
    });
    int told = 0;
    const auto image = [&](const ResolvedURLSet& addresses, std::optional<QString> blurhash) {
        return View(CachedAsyncImage{.addresses = addresses,
                                     .blurhash = std::move(blurhash),
                                     .onImageLoad = [&](const Ref<UIImage>&) { ++told; },
                                     .content = [](const View& image) { return image; },
                                     .placeholder = [] { return View(UIColor(1, 0, 0)); }});
    };
    // A single colour.
    Screen screen(VStack(0, {image(wind({"/slow.png"}), u"00OZZy"_s), image(wind({"/missing"}), {})}));
    // One point in each of the two images, which stand one above the other.
    const auto colors = [&] {
        const QImage seen = screen.picture(1);
        return std::pair(seen.pixelColor(100, 200).name(), seen.pixelColor(100, 600).name());
    };
    const auto before = colors();
    // Neither empty nor the finished picture, whose dark cyan is #008080: the colour comes from
    // the blurhash.
    EXPECT_NE(before.first, "#000000");
    EXPECT_NE(before.first, "#008080");
    // Without a blurhash the red placeholder is shown.
    EXPECT_EQ(before.second, "#ff0000");
    server.proceed();
    ASSERT_TRUE(runUntil([&] { return told == 1; }));
    screen.wait(0.1);
    // The upper image has arrived. The lower one was not found, so it keeps its placeholder and
    // never calls onImageLoad.
    EXPECT_EQ(colors(), std::pair(u"#008080"_s, u"#ff0000"_s));
}

} // namespace
