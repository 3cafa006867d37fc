// How long a person waits between starting the program and its first picture: on a virtual screen whose memory is
// watched.

#include "bench/support/Bench.h"

#include <QDir>
#include <QFile>
#include <QProcess>
#include <QTemporaryDir>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <thread>

using namespace Qt::StringLiterals;

namespace {

using Clock = std::chrono::steady_clock;

constexpr int width = 460, height = 920;
// The limit for each single wait, not for the whole program.
constexpr std::chrono::seconds patience(20);

// The pixels end the file, four bytes each, the last of them unused. Until the program has painted, all are black.
bool showsPicture(const uchar* memory, qint64 size) {
    // Counted from the end, since a header of its own length precedes the pixels. Half of 460 x
    // 920 pixels back is the beginning of row 460, in the middle of the screen.
    const uchar* middle = memory + size - width * height * 4 / 2;
    for (int pixel = 0; pixel < width; ++pixel) {
        // One byte of each pixel is enough to tell; values up to 8 still pass for black.
        if (middle[4 * pixel] > 8) return true;
    }
    return false;
}

// Asks first and sleeps afterwards, so a condition that already holds costs no wait. The pause of
// 200 microseconds bounds how finely the start can be timed.
bool waitUntil(auto condition) {
    const auto end = Clock::now() + patience;
    while (!condition()) {
        if (Clock::now() > end) return false;
        std::this_thread::sleep_for(std::chrono::microseconds(200));
    }
    return true;
}

} // namespace

int main() {
    // Found from the place of this executable, so the working directory does not matter.
    const QString program = QDir(QFileInfo(u"/proc/self/exe"_s).canonicalPath()).filePath("../vantile");
    QTemporaryDir folder;
    QProcess server;
    // Xvfb writes the number of the display it has chosen to its standard output and keeps the
    // screen as a file in the folder.
    server.start(u"Xvfb"_s, {"-displayfd", "1", "-fbdir", folder.path(), "-screen", "0",
                             QString::asprintf("%dx%dx24", width, height), "-nolisten", "tcp"});
    if (!server.waitForReadyRead(10000)) {
        std::fprintf(stderr, "No virtual screen could be started.\n");
        return 1;
    }
    QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
    // An output of "99" and a line break becomes ":99".
    environment.insert(u"DISPLAY"_s, u':' + QString::fromLatin1(server.readAllStandardOutput()).trimmed());
    environment.insert(u"QT_QPA_PLATFORM"_s, u"xcb"_s);
    // The program gets the temporary folder as its home, which all seven runs share.
    environment.insert(u"HOME"_s, folder.path());
    environment.insert(u"VANTILE_ONBOARDING"_s, u"none"_s);
    environment.insert(u"XDG_RUNTIME_DIR"_s, folder.path());
    QFile screen(folder.filePath(u"Xvfb_screen0"_s));
    if (!screen.open(QIODevice::ReadOnly)) return 1;
    // The mapping follows what the server writes, so the loops below see new pixels without
    // reading the file again.
    const uchar* memory = screen.map(0, screen.size());

    double best = 1e9;
    for (int run = 0; run < 7; ++run) {
        QProcess vantile;
        vantile.setProcessEnvironment(environment);
        // Taken before the start, so that creating the process counts too.
        const auto begin = Clock::now();
        vantile.start(program, QStringList());
        const bool isShown = waitUntil([&] { return showsPicture(memory, screen.size()); });
        const double waited = std::chrono::duration<double>(Clock::now() - begin).count();
        vantile.kill();
        vantile.waitForFinished();
        if (!isShown) {
            std::fprintf(stderr, "No picture came.\n");
            server.kill();
            server.waitForFinished();
            return 1;
        }
        best = std::min(best, waited);
        // Nobody cleans the screen behind the program.
        waitUntil([&] { return !showsPicture(memory, screen.size()); });
    }
    report("start to first picture", best, 0.5, "s");
    server.kill();
    server.waitForFinished();
    return benchResult();
}
