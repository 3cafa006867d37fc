/*
 * Checks the settings store from typed values in memory down to its file on disk. Writes are held
 * back and reach the file after a short delay, on synchronize, when the object is destroyed or
 * when the application ends. Tests therefore read the file through a second object, which cannot
 * see what the first merely holds in memory. The later tests damage the file or kill the writer,
 * to show what remains.
 */
#include "platform/foundation/UserDefaults.h"

#include "platform/foundation/FileManager.h"
#include "tests/support/TestClock.h"

#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cmath>
#include <map>

// Qt's own: what the application's destructor runs.
void qt_call_post_routines();

namespace {

// Gives a name not used before in this process and creates no file, so tests can check when one
// first appears.
QUrl newFile() {
    static int count = 0;
    return appendingPathComponent(FileManager::temporaryDirectory(), QString::number(++count) + ".plist");
}

// The same fields method serves writing and reading, so the two cannot disagree on the key.
struct Choice {
    QString name;
    bool operator==(const Choice&) const = default;
    void fields(Coder& c) { c.required("name", name); }
};

TEST(UserDefaults, EveryTypeSurvivesARestart) {
    const QUrl file = newFile();
    const std::vector<QString> words{"a", "ж"};
    const std::vector<double> numbers{1, 0.1};
    const std::map<QString, int> counts{{"x", 1}};
    const Date date{762'514'200.123456};
    {
        // Leaving this block destroys the writer, which brings its values to the file without a
        // call to synchronize.
        UserDefaults defaults(file);
        defaults.set("text", "text");
        defaults.set(true, "flag");
        defaults.set(7, "whole");
        defaults.set(7.9, "real");
        defaults.set(date, "date");
        // The length is given because the text starts with a zero byte, where a plain C string
        // would end.
        defaults.set(QByteArray("\0\xff", 2), "bytes");
        defaults.set(words, "words");
        defaults.set(numbers, "numbers");
        defaults.set(counts, "counts");
        defaults.setCodable(Choice{"c"}, "choice");
        defaults.setCodable(true, "flag as JSON");
        defaults.set("gone", "removed");
        defaults.removeObject("removed");
    }
    const UserDefaults defaults(file);
    EXPECT_EQ(defaults.object("text").text(), "text");
    EXPECT_EQ(defaults.object("flag").boolean(), true);
    EXPECT_EQ(defaults.object("whole").kind(), Value::Kind::integer);
    EXPECT_EQ(defaults.object("date").date(), date);
    EXPECT_EQ(defaults.object("bytes").bytes(), QByteArray("\0\xff", 2));
    EXPECT_EQ(defaults.value<std::vector<QString>>("words"), words);
    EXPECT_EQ(defaults.value<std::vector<double>>("numbers"), numbers);
    EXPECT_EQ((defaults.value<std::map<QString, int>>("counts")), counts);
    EXPECT_EQ(defaults.codable<Choice>("choice"), Choice{"c"});
    // Unlike set, setCodable keeps the value as JSON bytes, so even a boolean is stored as the
    // text "true".
    EXPECT_EQ(defaults.object("flag as JSON").bytes(), "true");
    EXPECT_TRUE(defaults.object("removed").isNull());

    // Numbers convert on reading: 7.9 is cut to 7, not rounded, and true counts as 1. Text that is
    // no number gives 0, and a missing key gives false.
    EXPECT_EQ(defaults.integer("real"), 7);
    EXPECT_EQ(defaults.integer("flag"), 1);
    EXPECT_EQ(defaults.double_("whole"), 7);
    EXPECT_TRUE(defaults.bool_("whole"));
    EXPECT_FALSE(defaults.bool_("text") || defaults.bool_("missing"));
    EXPECT_EQ(defaults.integer("text"), 0);
}

TEST(UserDefaults, WhatDoesNotFitIsNoneAndChangesNothing) {
    UserDefaults defaults;
    defaults.setCodable(0.5, "number");
    // Neither NaN nor infinity is stored, and refusing them leaves the earlier 0.5 in place
    // instead of clearing the key.
    defaults.setCodable(NAN, "number");
    defaults.set(INFINITY, "number");
    EXPECT_EQ(defaults.codable<double>("number"), 0.5);
    EXPECT_FALSE(defaults.codable<Choice>("number") || defaults.value<std::vector<QString>>("number"));
    defaults.set("{\"name\":\"a text, not bytes\"}", "choice");
    EXPECT_FALSE(defaults.codable<Choice>("choice"));
}

// Long-lived things keep them.
TEST(UserDefaults, TheStandardOnesFollowTheirReplacement) {
    UserDefaults& kept = UserDefaults::standard();
    UserDefaults* const former = UserDefaults::replaceStandard(nullptr);
    for (const char* text : {"one", "other"}) {
        // Lives for one pass, so the next replacement must come before the kept reference is used
        // again. Starting out empty shows that the reference has moved on to the new object.
        UserDefaults own;
        UserDefaults::replaceStandard(&own);
        EXPECT_TRUE(kept.object("text").isNull()) << text;
        kept.set(QString::fromLatin1(text), "text");
        EXPECT_EQ(own.object("text").text(), text);
    }
    UserDefaults::replaceStandard(former);
}

TEST(UserDefaults, ABurstOfWritesIsOneWriteSoonAfter) {
    TestClock clock;
    const QUrl file = newFile();
    UserDefaults defaults(file);
    for (int i = 0; i < 1000; ++i)
        defaults.set(i, "count");
    EXPECT_EQ(defaults.integer("count"), 999);
    EXPECT_FALSE(FileManager::fileExists(file));
    // The delay runs on the test clock, so the file cannot appear before this line. The write
    // itself may finish a little later, hence the wait.
    clock.advance(0.5);
    EXPECT_TRUE(runUntil([&] { return FileManager::fileExists(file); }));
    EXPECT_EQ(UserDefaults(file).integer("count"), 999);
}

TEST(UserDefaults, TheEndOfTheApplicationWritesWhatIsLeft) {
    const QUrl file = newFile();
    UserDefaults defaults(file);
    defaults.set(1, "key");
    // The object is still alive here, so its destructor cannot be what wrote the value.
    qt_call_post_routines();
    EXPECT_EQ(UserDefaults(file).integer("key"), 1);
}

TEST(UserDefaults, ADamagedFileIsKeptAsideAndTheDefaultsHold) {
    const QUrl file = newFile();
    const QUrl aside = QUrl::fromLocalFile(file.toLocalFile() + ".damaged");
    // Three kinds of damage: a binary file cut short, a well-formed list whose root is no
    // dictionary, and an empty file. Each pass overwrites the good file and the copy set aside by
    // the pass before.
    for (const QByteArray bytes : {"bplist00 half a file", "<plist><true/></plist>", ""}) {
        FileManager::write(bytes, file);
        // The constructor reads the file and reports the damage, so capturing has to start before
        // it.
        testing::internal::CaptureStdout();
        UserDefaults defaults(file);
        EXPECT_TRUE(testing::internal::GetCapturedStdout().starts_with("The settings are damaged"));
        EXPECT_TRUE(defaults.object("key").isNull());
        EXPECT_EQ(FileManager::read(aside), bytes);
        defaults.set(1, "key");
        defaults.synchronize();
        EXPECT_EQ(UserDefaults(file).integer("key"), 1);
    }
}

TEST(UserDefaults, AProcessKilledWhileWritingLeavesTheOldFile) {
    const QUrl file = newFile();
    // The temporary is destroyed at the end of this statement, so the file is complete before the
    // fork.
    UserDefaults(file).set(QByteArray(100'000, 'a'), "bytes");
    const pid_t child = fork();
    if (child == 0) {
        // The system kills the process when its file grows beyond this.
        const rlimit half{50'000, 50'000};
        setrlimit(RLIMIT_FSIZE, &half);
        UserDefaults(file).set(QByteArray(100'000, 'b'), "bytes");
        // Reached only if the write survived the limit; the child then ends without running the
        // remaining tests, and the parent sees a normal exit and fails.
        _exit(0);
    }
    int status = 0;
    waitpid(child, &status, 0);
    ASSERT_TRUE(WIFSIGNALED(status));
    EXPECT_EQ(UserDefaults(file).object("bytes").bytes(), QByteArray(100'000, 'a'));
}

} // namespace
