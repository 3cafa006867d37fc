#include "platform/foundation/Bundle.h"

#include "platform/foundation/Locale.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/NSBundleResourceRequest.h"
#include "tests/support/SourceTree.h"
#include "tests/support/TestClock.h"

#include <QDir>
#include <QFile>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

namespace {

class BundleTest : public testing::Test {
protected:
    BundleTest() { Bundle::useAsMain(folder.path()); }
    ~BundleTest() override { Bundle::useAsMain({}); }

    void write(const QString& name, const QByteArray& content) {
        const QString path = folder.filePath(name);
        QDir().mkpath(QFileInfo(path).path());
        QFile file(path);
        ASSERT_TRUE(file.open(QFile::WriteOnly));
        file.write(content);
    }

    QTemporaryDir folder;
};

TEST_F(BundleTest, LooksForATextInItsOwnTableThenInThatOfTheToolkit) {
    write("strings/en.json", R"({"save": "Save", "same": "same", "half": "50% of it", "с": "Cyrillic", "c": "Latin"})");
    write("strings/kit-en.json", R"({"save": "Kit", "same": "The same", "close": "Close at 100%%"})");
    write("strings/ru.json", R"({"save": "Сохранить"})");
    {
        const LocaleOverride german("de_DE", "Europe/Berlin", {"de-DE", "en-DE", "ru"});
        EXPECT_EQ(localized("save"), "Save");
        EXPECT_EQ(localized("same"), "The same");
        EXPECT_EQ(localized("half"), "50% of it");
        EXPECT_EQ(localized("close"), "Close at 100%");
        EXPECT_EQ(localized("с"), "Cyrillic");
        EXPECT_EQ(localized("c"), "Latin");
        EXPECT_EQ(localized("Not there, 5%"), "Not there, 5%");
    }
    const LocaleOverride russian("ru_RU");
    EXPECT_EQ(localized("save"), QString::fromUtf8("Сохранить"));
}

TEST_F(BundleTest, ChoosesThePluralFormOfTheLanguage) {
    write("strings/en.json", R"({"pages": {"one": "%lld page", "other": "%lld pages"}, "plain": "Nr. %d"})");
    write("strings/ru.json",
          R"({"pages": {"one": "%d лист", "few": "%d листа", "many": "%d листов", "other": "%d листа"}})");
    const auto pages = [] {
        QStringList texts;
        for (const int count : {0, 1, 2, 5, 11, 21})
            texts.append(localizedCount("pages", count));
        return texts.join(u'|');
    };
    {
        const LocaleOverride english("en_US");
        EXPECT_EQ(pages(), "0 pages|1 page|2 pages|5 pages|11 pages|21 pages");
        EXPECT_EQ(localizedCount("plain", 3), "Nr. 3");
        EXPECT_EQ(localizedCount("%d missing", 3), "3 missing");
    }
    const LocaleOverride russian("ru_RU");
    EXPECT_EQ(pages(), QString::fromUtf8("0 листов|1 лист|2 листа|5 листов|11 листов|21 лист"));
}

TEST_F(BundleTest, FindsFilesAndFoldersButNothingOutside) {
    write("clip.mp4", "clip");
    write("tutorials/first.mp4", "first");
    write("Kit.bundle/Info.json", R"({"CFBundleIdentifier": "kit"})");
    const Bundle bundle = Bundle::main();
    const auto path = [&](const char* relative) { return QUrl::fromLocalFile(folder.filePath(relative)); };

    EXPECT_EQ(bundle.url("clip", "mp4"), path("clip.mp4"));
    EXPECT_EQ(bundle.url("clip.mp4"), path("clip.mp4"));
    EXPECT_EQ(bundle.url("first", "mp4", "tutorials"), path("tutorials/first.mp4"));
    EXPECT_EQ(bundle.url("tutorials"), path("tutorials"));
    EXPECT_EQ(Bundle::ofModule("Kit").info("CFBundleIdentifier"), "kit");
    for (const char* name : {"", "clip", "../", "../../../../etc/passwd", "tutorials/../.."}) {
        EXPECT_EQ(bundle.url(name), std::nullopt) << name;
    }
    EXPECT_DEATH(Bundle::ofModule("Lost"), "unable to find bundle named Lost");
}

TEST_F(BundleTest, HoldsTheResourcesOfATagInAFolderOfThatName) {
    write("tutorials/first.mp4", "first");
    write("Model.mlmodelc/weights", "weights");
    write("font.plist", "only a description");
    const std::pair<std::set<QString>, bool> cases[] = {
        {{"tutorials"}, true}, {{"Model", "tutorials"}, true}, {{"font"}, false}, {{"Model", "font"}, false}};
    for (const auto& [tags, isAvailable] : cases) {
        const auto request = make<NSBundleResourceRequest>(tags);
        std::atomic<int> answers = 0;
        std::optional<bool> found;
        std::optional<Error> error;
        request->conditionallyBeginAccessingResources([&](bool answer) {
            found = answer;
            ++answers;
        });
        request->beginAccessingResources([&](std::optional<Error> answer) {
            error = std::move(answer);
            ++answers;
        });
        ASSERT_TRUE(runUntil([&] { return answers == 2; }));
        EXPECT_EQ(found, isAvailable);
        EXPECT_EQ(error.has_value(), !isAvailable);
        EXPECT_EQ(request->fractionCompleted, isAvailable ? 1.0 : 0.0);
    }
}

TEST(Bundle, OfTheProgramIsTheSourceTreeWhileDeveloping) {
    EXPECT_EQ(Bundle::main().path(), inSourceTree(u"resources"_s));
    EXPECT_TRUE(Bundle::main().info("CFBundleShortVersionString"));
}

} // namespace
