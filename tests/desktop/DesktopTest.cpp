/*
 * Runs the real program and a second one, neighbour, as processes on a virtual X server and drives
 * them with xdotool. The fixture gives them an empty home and a shared environment, and the test
 * follows the running program by counting the picture files in its project folder. Once the
 * program has ended, the test opens the same folder with the project classes in its own process
 * and compares the elements of the page with what was handed over.
 */
#include "Vantile/catalogue/model/ItemsManager.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/store/Project.h"
#include "Vantile/store/ProjectManager.h"
#include "platform/foundation/FileManager.h"
#include "tests/support/KeptPictures.h"
#include "tests/support/TestClock.h"

#include <QCoreApplication>
#include <QDir>
#include <QElapsedTimer>
#include <QImage>
#include <QProcess>
#include <QTemporaryDir>
#include <QThread>

#include <gtest/gtest.h>

#include <csignal>

// The program itself on a desktop of its own, with another program beside it.

namespace {

class Desktop : public testing::Test {
protected:
    Desktop() {
        environment.insert("HOME", home.path());
        // Without these, data folders fall back to places under HOME, as data() expects, and the
        // programs stay away from the session of whoever runs the test.
        for (const char* name : {"XDG_DATA_HOME", "XDG_CONFIG_HOME", "XDG_CACHE_HOME", "XDG_RUNTIME_DIR",
                                 "DBUS_SESSION_BUS_ADDRESS", "WAYLAND_DISPLAY"})
            environment.remove(name);
        environment.insert("QT_QPA_PLATFORM", "xcb");
        environment.insert("VANTILE_ONBOARDING", "none");
        // It finds a free number and tells it.
        screen.start("Xvfb", {"-displayfd", "1", "-screen", "0", "1280x1000x24", "-nolisten", "tcp"});
        // Xvfb writes the number once it is ready, so this wait also keeps the other programs from
        // starting too early.
        screen.waitForReadyRead(10'000);
        environment.insert("DISPLAY", ":" + screen.readAllStandardOutput().trimmed());
    }
    ~Desktop() override {
        // The screen goes last, since the other two are connected to it.
        for (QProcess* process : {&neighbour, &vantile, &screen}) {
            process->terminate();
            if (!process->waitForFinished(10'000)) process->kill();
        }
    }

    QString picture(const char* name, QSize size, const char* color) const {
        QImage image(size, QImage::Format_RGB32);
        image.fill(QColor(color));
        image.save(home.filePath(name));
        return home.filePath(name);
    }
    static QString program(const char* name) { return QDir(QCoreApplication::applicationDirPath()).filePath(name); }
    // A failed ASSERT leaves only this function, not the test that called it. Standard output
    // isn't forwarded, because offer() and hand() read it.
    void start(QProcess& process, const QString& path, const QStringList& arguments) const {
        process.setProcessEnvironment(environment);
        process.setProcessChannelMode(QProcess::ForwardedErrorChannel);
        process.start(path, arguments);
        ASSERT_TRUE(process.waitForStarted());
    }
    // The clipboard of X lives in the program that filled it, so the neighbour runs on until the
    // next offer. It prints its line after setting the clipboard, and waiting for that keeps
    // paste() from coming too early.
    void offer(const QStringList& what) {
        neighbour.terminate();
        neighbour.waitForFinished();
        start(neighbour, program("neighbour"), what);
        ASSERT_TRUE(neighbour.waitForReadyRead(10'000));
    }
    // Mouse and keys, in the words of xdotool.
    QString hand(const QString& words) const {
        QProcess tool;
        start(tool, "xdotool", words.split(' '));
        tool.waitForFinished();
        return QString::fromUtf8(tool.readAllStandardOutput()).trimmed();
    }
    void paste() const { hand("search --onlyvisible --name ^Vantile$ windowfocus --sync key ctrl+v"); }

    bool comes(const std::function<bool()>& condition) const {
        QElapsedTimer waited;
        waited.start();
        while (!condition()) {
            if (waited.elapsed() > 30'000) return false;
            QThread::msleep(50);
        }
        return true;
    }
    void save(const char* name) const {
        QProcess tool;
        const QString file = home.filePath("screen.png");
        start(tool, "import", {"-window", "root", file});
        tool.waitForFinished();
        keep(name, QImage(file));
    }

    QString data() const { return home.filePath(".local/share/vantile"); }
    // In the only project.
    QStringList pictures() const {
        QStringList found;
        for (const QFileInfo& folder :
             QDir(data() + "/Documents/projects").entryInfoList(QDir::Dirs | QDir::NoDotAndDotDot))
            found += QDir(folder.filePath()).entryList({"*.png", "*.jpg"});
        // Those of pages and projects.
        found.removeIf([](const QString& name) { return name.contains("humb"); });
        return found;
    }

    // Declared first and so destroyed last, after the processes that use it.
    const QTemporaryDir home;
    QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
    QProcess screen, vantile, neighbour;
};

} // namespace

TEST_F(Desktop, TakesWhatOtherProgramsGive) {
    // The sizes differ because the list at the end tells pictures apart by size alone.
    const QString red = picture("red.png", {80, 40}, "red"), blue = picture("blue.jpg", {30, 60}, "blue"),
                  green = picture("green.png", {50, 50}, "green");
    // Handed over at the start.
    start(vantile, program("../vantile"), {red});
    ASSERT_TRUE(comes([&] { return pictures().size() == 1; }));

    offer({"picture", green});
    paste();
    EXPECT_TRUE(comes([&] { return pictures().size() == 2; })) << "a picture from the clipboard";
    offer({"files", red, blue});
    paste();
    EXPECT_TRUE(comes([&] { return pictures().size() == 4; })) << "files from the clipboard";
    // The neighbour's window is 100 wide and high and starts at 1000, 0, so 1050, 50 is its
    // middle. The small move with the button down starts the drag, the pauses give both programs
    // time to answer, and %1 is the window that the search found, where the files are dropped.
    hand("search --onlyvisible --name ^Vantile$ mousemove 1050 50 mousedown 1 mousemove_relative 10 10 sleep 0.2 "
         "mousemove --window %1 200 400 sleep 0.2 mousemove_relative 5 5 sleep 0.2 mouseup 1");
    EXPECT_TRUE(comes([&] { return pictures().size() == 6; })) << "dropped files";
    offer({"text", "Words from outside"});
    paste();
    // Words make no picture file that comes() could wait for.
    QThread::sleep(1);
    save("desktop-taken");

    // Waiting for the end makes sure that the program no longer writes to the project when it is
    // read here.
    vantile.terminate();
    ASSERT_TRUE(vantile.waitForFinished(10'000));
    FileManager::useRoot(data());
    ItemsManager::replaceShared(make<ItemsManager>());
    const auto manager = make<ProjectManager>();
    ASSERT_TRUE(runUntil([&] { return manager->allProjects->size() == 1; }));
    QStringList seen;
    for (const auto& element : manager->allProjects->begin()->second->models().front()->previewModels.get()) {
        const auto sticker = as<Sticker>(element->item.get());
        const CGSize size = sticker && sticker->image() ? sticker->image()->size() : CGSize();
        seen.push_back(sticker ? QString("%1x%2").arg(size.width).arg(size.height)
                               : element->additionalInfo->currentText.get());
    }
    // The order is that of the steps: the start, the copied picture, two pasted files, the same
    // two dropped, and the words.
    EXPECT_EQ(seen, QStringList({"80x40", "50x50", "80x40", "30x60", "80x40", "30x60", "Words from outside"}));
}
