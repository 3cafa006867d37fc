/*
 * Checks the log files and the list of reported events. `RollingFile` is tested alone for its
 * limits on size and number, then through `Logging`, where `print` is called from several threads
 * at once. `Logging` and the event list are shared by the whole process, so the tests set them up
 * or empty them before use.
 */
#include "platform/foundation/Logging.h"

#include "platform/foundation/Analytics.h"
#include "platform/foundation/RollingFile.h"
#include "tests/support/TestClock.h"

#include <QDir>
#include <QTemporaryDir>

#include <thread>

namespace {

QByteArray contentOf(const QString& path) {
    QFile file(path);
    // A missing file is recorded as a failure here, and the caller then gets empty content.
    EXPECT_TRUE(file.open(QFile::ReadOnly));
    return file.readAll();
}

TEST(RollingFile, KeepsTheNewestLinesInFilesOfBoundedSize) {
    const QTemporaryDir folder;
    for (int start = 0; start < 10; start += 5) {
        RollingFile log(folder.filePath("logs"), "test", 10, 3);
        for (int line = start; line < start + 5; ++line)
            log.append("line" + QByteArray::number(line));
    }
    const QDir logs(folder.filePath("logs"));
    EXPECT_EQ(logs.entryList(QDir::Files), (QStringList{"test.1.log", "test.2.log", "test.log"}));
    EXPECT_EQ(contentOf(logs.filePath("test.log")), "line9\n");
    EXPECT_EQ(contentOf(logs.filePath("test.2.log")), "line7\n");

    // The limit of 10 bytes includes the newline, which leaves 9 for the text.
    RollingFile(logs.path(), "test", 10, 3).append("much too long for this file");
    EXPECT_EQ(contentOf(logs.filePath("test.log")), "much too \n");
}

TEST(Logging, WritesWholeLinesFromAllThreads) {
    const TestClock clock;
    const QTemporaryDir folder;
    testing::internal::CaptureStdout();
    Logging::shared().keepLogs(folder.path());
    print("only for the log");
    Logging::shared().keepLogs(folder.path(), true);
    std::vector<std::thread> threads;
    for (int i = 0; i < 4; ++i) {
        threads.emplace_back([] {
            // The percent signs must arrive unchanged, not be taken as a format. As the 4 × 50
            // lines are equal, the order of the threads doesn't matter, but a torn or mixed line
            // would show.
            for (int line = 0; line < 50; ++line)
                print("100% of %s");
        });
    }
    for (auto& thread : threads)
        thread.join();
    const std::string console = testing::internal::GetCapturedStdout();
    EXPECT_EQ(QByteArray::fromStdString(console), QByteArray("100% of %s\n").repeated(200));

    EXPECT_EQ(contentOf(folder.filePath("vantile.log")),
              "2026-05-09T06:30:00Z only for the log\n" +
                  QByteArray("2026-05-09T06:30:00Z 100% of %s\n").repeated(200));
}

TEST(Analytics, RemembersWhatWasReported) {
    // Throws away what earlier tests reported.
    takeReportedEvents();
    reportEvent("Permissions", {{"Photos", "Denied"}});
    reportEvent("Opened");
    const auto events = takeReportedEvents();
    ASSERT_EQ(events.size(), 2u);
    EXPECT_EQ(events[0].name, "Permissions");
    EXPECT_EQ(events[0].parameters["Photos"], "Denied");
    EXPECT_TRUE(takeReportedEvents().empty());

    // One report more than the 1000 that are kept: `0` is dropped and `1` is now the oldest.
    for (int i = 0; i < 1001; ++i)
        reportEvent(QString::number(i));
    EXPECT_EQ(takeReportedEvents().front().name, "1");
}

} // namespace
