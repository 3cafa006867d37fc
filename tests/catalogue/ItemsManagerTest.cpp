// Fonts that people bring, and news from the server.

#include "Vantile/catalogue/model/DownloadManagerODR.h"
#include "Vantile/catalogue/model/ItemProto.h"
#include "Vantile/catalogue/model/ResourceLocations.h"
#include "Vantile/catalogue/model/StickerPackModel.h"
#include "Vantile/catalogue/model/TextFontModel.h"
#include "platform/foundation/Coder.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/NSBundleResourceRequest.h"
#include "platform/foundation/NetworkPathMonitor.h"
#include "platform/foundation/NotificationCenter.h"
#include "platform/graphics/UIFont.h"
#include "tests/catalogue/Catalogue.h"
#include "tests/support/BackendProcess.h"
#include "tests/support/FontFiles.h"
#include "tests/support/SourceTree.h"
#include "tests/support/TestClock.h"
#include "tests/support/TestServer.h"

#include <QDir>

using namespace Qt::StringLiterals;

namespace {

using Ids = std::vector<QString>;

// A font that calls itself something else, in as many letters.
QByteArray fontNamed(const QString& name) {
    QByteArray font = FileManager::read(QUrl::fromLocalFile(inSourceTree(u"resources/fonts/Neucha.ttf"_s)));
    QByteArray wide[2];
    for (int i = 0; i < 2; ++i) {
        for (const QChar letter : i ? name : u"Neucha"_s)
            wide[i] += QByteArray("\0", 1) + letter.toLatin1();
    }
    return font.replace("Neucha", name.toLatin1()).replace(wide[0], wide[1]);
}

QUrl fileWith(const QByteArray& content, const QString& name = u"hand.ttf"_s) {
    const QUrl file = appendingPathComponent(FileManager::documentDirectory(), name);
    FileManager::write(content, file);
    return file;
}

} // namespace

TEST(CustomFonts, AreThereAfterARestart) {
    const Catalogue catalogue;
    const auto manager = make<ItemsManager>();
    int updates = 0;
    const Token counting = manager->itemsUpdated.sink([&] { ++updates; });
    ASSERT_TRUE(manager->importCustomFont(fileWith(fontNamed(u"MyHand"_s))));
    ASSERT_TRUE(manager->importCustomFont(fileWith(fontNamed(u"MyHand"_s), u"again.ttf"_s)));
    EXPECT_EQ(updates, 2);
    // News from the server leaves them alone.
    FileManager::write(description({}), appendingPathComponent(downloadedItemsURL(), u"allVersionedItemsiOS.plist"_s));
    manager->initializeRemote(false);
    EXPECT_EQ(idsOf(manager->items->textFonts), Ids{u"MyHand"_s});

    const auto restarted = make<ItemsManager>();
    ASSERT_EQ(idsOf(restarted->items->textFonts), Ids{u"MyHand"_s});
    const auto font = restarted->items->textFonts[0];
    EXPECT_EQ(font->fontFileName, u"again.ttf"_s);
    EXPECT_TRUE(font->isCustom);
    EXPECT_EQ(font->fontName, u"MyHand"_s);
    EXPECT_TRUE(UIFont::named(u"MyHand"_s, 20));
    EXPECT_EQ(TextFontModel::registeredFonts().at(u"MyHand"_s), font);
    font->fontName = std::nullopt;
    font->downloadingStateUpdateHandler = [&] { EXPECT_TRUE(font->fontName) << "lists write its name with it now"; };
    font->refreshDownloadState();

    EXPECT_TRUE(restarted->removeItem(u"MyHand"_s, true));
    EXPECT_FALSE(restarted->removeItem(u"MyHand"_s, true));
    EXPECT_TRUE(restarted->items->textFonts.empty());
    EXPECT_TRUE(make<ItemsManager>()->items->textFonts.empty());
}

TEST(CustomFonts, ComeTogetherInOneFile) {
    const Catalogue catalogue;
    const auto manager = make<ItemsManager>();
    EXPECT_EQ(manager->importCustomFont(fileWith(collection({fontNamed(u"Thinly"_s), fontNamed(u"Boldly"_s)}))), 2);
    EXPECT_EQ(idsOf(manager->items->textFonts), (Ids{u"Boldly"_s, u"Thinly"_s}));
    const auto restarted = make<ItemsManager>();
    for (const auto& font : restarted->items->textFonts)
        EXPECT_EQ(font->fontName, font->id);

    // Each is whole without the others.
    EXPECT_TRUE(manager->removeItem(u"Thinly"_s, true));
    const auto rest = make<ItemsManager>()->items->textFonts;
    ASSERT_EQ(idsOf(rest), Ids{u"Boldly"_s});
    EXPECT_TRUE(FileManager::fileExists(*rest[0]->fontFileURL()));
}

TEST(CustomFonts, BrokenAndHostileOnesChangeNothing) {
    const Catalogue catalogue({{u"stickerNames"_s, {u"sun"_s}}});
    catalogue.addStickerPack(u"sun"_s);
    const auto manager = make<ItemsManager>();
    ASSERT_TRUE(manager->importCustomFont(fileWith(fontNamed(u"MyHand"_s))));
    const QUrl treasure = fileWith("treasure", u"treasure"_s);

    const QByteArray font = fontNamed(u"MyHand"_s);
    for (const QByteArray& content : {QByteArray(), QByteArray("no font"), font.first(300), fontNamed(u"../../"_s)})
        EXPECT_FALSE(manager->importCustomFont(fileWith(content))) << content.size();
    EXPECT_FALSE(manager->importCustomFont(QUrl::fromLocalFile(u"/nowhere"_s)));

    // What a project brings along: no font, no font file, the name of somebody else.
    const QUrl folder = appendingPathComponent(FileManager::temporaryDirectory(), u"MyHand"_s);
    FileManager::createDirectory(folder);
    EXPECT_FALSE(manager->importCustomItemFolder(folder));
    FileManager::write(stickerPack(u"MyHand"_s, {}), appendingPathComponent(folder, u"MyHand.plist"_s));
    EXPECT_FALSE(manager->importCustomItemFolder(folder));

    const auto impostor = make<TextFontModel>(u"sun"_s);
    impostor->fontFileName = u"hand.ttf"_s;
    const QUrl other = appendingPathComponent(FileManager::temporaryDirectory(), u"sun"_s);
    FileManager::createDirectory(other);
    FileManager::write(encodePropertyList(impostor), appendingPathComponent(other, u"sun.plist"_s));
    EXPECT_FALSE(manager->importCustomItemFolder(other));
    FileManager::write(font, appendingPathComponent(other, u"hand.ttf"_s));
    EXPECT_FALSE(manager->importCustomItemFolder(other));

    EXPECT_TRUE(FileManager::fileExists(treasure));
    EXPECT_EQ(idsOf(make<ItemsManager>()->items->textFonts), Ids{u"MyHand"_s});
    EXPECT_EQ(FileManager::namesInDirectory(downloadedItemsURL()), Ids{u"MyHand"_s});
}

TEST(CustomFonts, StandInForAShippedOneOfTheirName) {
    const TemporaryHome home;
    const auto manager = make<ItemsManager>();
    const auto shipped = manager->item(u"Neucha"_s);
    ASSERT_TRUE(manager->importCustomFont(fileWith(fontNamed(u"Neucha"_s))));
    EXPECT_NE(manager->item(u"Neucha"_s), shipped);
    EXPECT_TRUE(manager->removeItem(u"Neucha"_s, true));
    EXPECT_EQ(manager->item(u"Neucha"_s), shipped);
    EXPECT_TRUE(shipped->isDownloaded);
}

TEST(CustomFonts, TravelInFolders) {
    QUrl folder;
    const QTemporaryDir post;
    {
        const Catalogue catalogue;
        const auto manager = make<ItemsManager>();
        ASSERT_TRUE(manager->importCustomFont(fileWith(fontNamed(u"Letter"_s))));
        folder = QUrl::fromLocalFile(post.filePath(u"Letter"_s));
        FileManager::copyItem(*manager->items->textFonts[0]->resourcesDirectoryURL(), folder);
    }
    const Catalogue catalogue;
    const auto manager = make<ItemsManager>();
    EXPECT_TRUE(manager->importCustomItemFolder(folder));
    EXPECT_EQ(idsOf(make<ItemsManager>()->items->textFonts), Ids{u"Letter"_s});
}

TEST(DownloadedCatalogue, IsToldWhenItCanBeAsked) {
    const Catalogue catalogue({{u"stickerNames"_s, {u"sun"_s}}});
    catalogue.addStickerPack(u"sun"_s);
    FileManager::createDirectory(downloadedItemsURL());
    FileManager::write(description({{u"stickerNames"_s, {u"sun"_s}}}),
                       appendingPathComponent(downloadedItemsURL(), u"allVersionedItemsiOS.plist"_s));
    Ref<ItemModel> asked;
    const Token token = NotificationCenter::default_().addObserver(
        u"ReloadProjects"_s, [&](const Notification&) { asked = ItemsManager::shared()->item(u"sun"_s); });
    const auto manager = ItemsManager::shared();
    EXPECT_TRUE(runUntil([&] { return bool(asked); }));
    EXPECT_EQ(manager, ItemsManager::shared());
}

class Server : public testing::Test {
protected:
    Server() {
        NetworkPathMonitor::shared().setBackendIsLocal(true);
        catalogue.addStickerPack(u"sun"_s);
        manager = make<ItemsManager>();
        manager->baseURL = server.url();
        server.answer("/allItemTags.plist", {.body = "<plist><dict/></plist>"});
    }

    void offer(const Catalogue::Entries& entries) {
        server.answer("/allVersionedItemsiOS.plist", {.body = description(entries)});
    }
    void offerPack(const QString& id, const QString& sticker) {
        const QByteArray path = "/stickers/" + id.toUtf8() + '/';
        server.answer(path + id.toUtf8() + ".plist", {.body = stickerPack(id, {sticker})});
        for (const QString& file : {id + u"Promo.webp"_s, id + u"Back.jpg"_s, sticker})
            server.answer(path + QUrl::toPercentEncoding(file), {.body = picture(8, 8)});
    }
    bool isListed(const Ids& ids) {
        return runUntil([&] { return idsOf(manager->items->stickers) == ids; });
    }

    const Catalogue catalogue{{{u"stickerNames"_s, {u"sun"_s}}}};
    TestServer server;
    Ref<ItemsManager> manager;
};

TEST_F(Server, BringsNewItems) {
    offer({{u"stickerNames"_s, {u"moon"_s, u"sun"_s, u"lost"_s}}});
    offerPack(u"moon"_s, u"half #1.png"_s);
    manager->downloadRemoteCatalogue();
    ASSERT_TRUE(isListed({u"moon"_s, u"sun"_s}));
    const auto moon = manager->items->stickers[0];
    ASSERT_TRUE(runUntil([&] { return moon->isInitialyDownloaded; })); // the first packs are fetched for the lists
    EXPECT_FALSE(moon->isDownloaded);

    std::vector<int> progress;
    moon->progressUpdateHandler = [&] { progress.push_back(moon->currentDownloadingProgress); };
    manager->downloadItem(moon, false);
    EXPECT_TRUE(moon->isDownloading);
    manager->downloadItem(moon, false);
    ASSERT_TRUE(runUntil([&] { return !moon->isDownloading; }));
    EXPECT_TRUE(moon->isDownloaded);
    EXPECT_EQ(progress.front(), 0);
    EXPECT_EQ(progress.back(), 100);
    moon->progressUpdateHandler = nullptr;

    // It also is there without a server, and can be removed and fetched anew.
    EXPECT_EQ(idsOf(make<ItemsManager>()->items->stickers), (Ids{u"moon"_s, u"sun"_s}));
    EXPECT_FALSE(manager->removeItem(u"moon"_s, false));
    EXPECT_FALSE(moon->isDownloaded);
    manager->downloadItem(moon, false);
    EXPECT_TRUE(runUntil([&] { return moon->isDownloaded; }));
}

TEST_F(Server, NonsenseLeavesTheCatalogueAlone) {
    server.answer("/allVersionedItemsiOS.plist", {.body = "<html>Sign in to this network</html>"});
    bool isThrough = false;
    Token waiting = manager->itemsUpdated.sink([&] { isThrough = true; });
    manager->downloadRemoteCatalogue();
    const bool isAnswered = runUntil([&] { return isThrough; });
    waiting = {}; // more is to come
    ASSERT_TRUE(isAnswered);
    EXPECT_EQ(idsOf(manager->items->stickers), Ids{u"sun"_s});
    EXPECT_EQ(idsOf(make<ItemsManager>()->items->stickers), Ids{u"sun"_s});
}

TEST_F(Server, AFailedDownloadLeavesNoFile) {
    offer({{u"stickerNames"_s, {u"moon"_s}}});
    server.answer("/stickers/moon/moon.plist", {.body = stickerPack(u"moon"_s, {u"a.png"_s})});
    server.answer("/stickers/moon/a.png", {.status = 500, .body = "Sorry"});
    manager->downloadRemoteCatalogue();
    ASSERT_TRUE(isListed({u"moon"_s}));
    const auto moon = manager->items->stickers[0];
    ASSERT_TRUE(runUntil([&] { return !moon->isInitialDownloading; }));
    QString told;
    manager->showError = [&](const Error& error) { told = error.localizedDescription(); };
    manager->downloadItem(moon, false);
    ASSERT_TRUE(runUntil([&] { return !moon->isDownloading; }));
    EXPECT_FALSE(moon->isDownloaded);
    EXPECT_FALSE(told.isEmpty());
    EXPECT_EQ(FileManager::namesInDirectory(*moon->resourcesDirectoryURL()), Ids{u"moon.plist"_s});
}

TEST_F(Server, WithoutANetworkPeopleAreTold) {
    offer({{u"stickerNames"_s, {u"moon"_s}}});
    server.answer("/stickers/moon/moon.plist", {.body = stickerPack(u"moon"_s, {u"a.png"_s})});
    manager->downloadRemoteCatalogue();
    ASSERT_TRUE(isListed({u"moon"_s}));
    const auto moon = manager->items->stickers[0];
    ASSERT_TRUE(runUntil([&] { return !moon->isInitialDownloading; }));

    NetworkPathMonitor::shared().setBackendIsLocal(false);
    NetworkPathMonitor::shared().update(false);
    QString told;
    manager->showError = [&](const Error& error) { told = error.localizedDescription(); };
    manager->downloadItem(moon, true);
    EXPECT_TRUE(told.isEmpty()) << "lists ask by themselves";
    manager->downloadItem(moon, false);
    EXPECT_FALSE(moon->isDownloading);
    EXPECT_FALSE(std::exchange(told, {}).isEmpty());

    // Nor is there one when no server answers at all.
    manager->baseURL = std::nullopt;
    manager->downloadItem(moon, false);
    EXPECT_TRUE(runUntil([&] { return !told.isEmpty(); }));
    EXPECT_FALSE(moon->isDownloading);
}

TEST(SampleBackend, HasAPackThatIsNotShipped) {
    const TemporaryHome home;
    const BackendProcess backend;
    NetworkPathMonitor::shared().setBackendIsLocal(true);
    const auto manager = make<ItemsManager>();
    const std::size_t shipped = manager->items->itemsMap.size();
    manager->baseURL = QUrl(backend.setting(u"VANTILE_CONTENT_HOSTS"_s));
    manager->downloadRemoteCatalogue();
    ASSERT_TRUE(runUntil([&] { return manager->items->itemsMap.size() == shipped + 1; }));
    const auto pack = manager->item(u"Seaside"_s);
    EXPECT_FALSE(pack->isDownloaded);
    manager->downloadItem(pack, false);
    EXPECT_TRUE(runUntil([&] { return pack->isDownloaded; }));
    EXPECT_TRUE(pack->previewImage());
}

TEST(OnDemandResources, AreFetchedOnceAndReportEachOutcome) {
    const QTemporaryDir folder;
    QDir(folder.path()).mkdir(u"here"_s);
    const Bundle bundle(folder.path());
    const auto request = [&](const QString& tag) {
        return DownloadManagerODR::RequestObject{tag, make<NSBundleResourceRequest>(std::set{tag}, bundle)};
    };

    const auto here = DownloadManagerODR::download(request(u"here"_s), true);
    EXPECT_EQ(DownloadManagerODR::download(request(u"here"_s), true), here);
    std::vector<int> progress;
    here->downloadingProgressHandler = [&](int percentage) { progress.push_back(percentage); };
    ASSERT_TRUE(runUntil([&] { return here->downloadState() == DownloadState::downloaded; }));
    EXPECT_EQ(progress, (std::vector{0, 100}));
    bool isToldAtOnce = false;
    here->onCompletion([&](const auto& error) { isToldAtOnce = !error; });
    EXPECT_TRUE(isToldAtOnce);

    const auto missing = DownloadManagerODR::download(request(u"missing"_s), false);
    std::optional<Error> reason;
    missing->onCompletion([&](const auto& error) { reason = error; });
    ASSERT_TRUE(runUntil([&] { return missing->downloadState() == DownloadState::failed; }));
    EXPECT_TRUE(reason);
    EXPECT_NE(DownloadManagerODR::download(request(u"missing"_s), false), missing);
}
