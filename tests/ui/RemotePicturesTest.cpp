/*
 * Loads pictures from a local test server and checks that a second load needs no second request,
 * that the stored file can be loaded as well, and that an answer which is no picture yields
 * nothing and leaves no file.
 */
#include "platform/ui/RemotePictures.h"

#include "platform/graphics/CGImage.h"
#include "platform/graphics/ImageData.h"
#include "platform/graphics/UIImage.h"
#include "tests/support/TemporaryHome.h"
#include "tests/support/TestServer.h"
#include "tests/support/WaitFor.h"

namespace {

TEST(RemotePictures, AreLoadedOnce) {
    const TemporaryHome home;
    TestServer server;
    QImage picture(8, 6, QImage::Format_RGB32);
    picture.fill(Qt::darkCyan);
    server.answer("/wind.png", {.body = pngData(make<CGImage>(picture))});
    server.answer("/page", {.body = "<html>"});
    const QUrl address = server.url("/wind.png");
    EXPECT_FALSE(RemotePictures::recent(address));
    EXPECT_FALSE(RemotePictures::storedFile(address));
    for (int i = 0; i < 2; ++i)
        EXPECT_EQ(waitFor(RemotePictures::load(address))->size(), CGSize(8, 6));
    EXPECT_EQ(server.requests().size(), 1u);
    const auto stored = RemotePictures::storedFile(address);
    // Ends the test when there is no file, since the address is dereferenced next.
    ASSERT_TRUE(stored);
    EXPECT_EQ(waitFor(RemotePictures::load(*stored))->size(), CGSize(8, 6)) << "files of this computer are read";

    EXPECT_FALSE(waitFor(RemotePictures::load(server.url("/page"))));
    EXPECT_FALSE(RemotePictures::storedFile(server.url("/page")));
}

} // namespace
