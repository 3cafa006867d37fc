// Where people with photos and films of their own wait: the program on a laptop's screen and two of the cores, led by
// mouse and keys. A virtual screen, whose memory is watched, tells when something moves.
//
//     bench/run real [step…]   only these; KEEP=folder keeps a picture of the end of each

#include "bench/real/Projects.h"
#include "bench/support/Bench.h"

#include <QCoreApplication>
#include <QDir>
#include <QFile>
#include <QImage>
#include <QProcess>
#include <QTemporaryDir>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <functional>
#include <optional>
#include <stdexcept>
#include <thread>

using namespace Qt::StringLiterals;

namespace {

// The window's size is written out once more in Program's constructor and has to match.
constexpr int width = 1366, height = 768;

// Counts from an arbitrary start, so only differences between two calls mean something. Setting
// the system's clock doesn't disturb them.
double now() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

void sleep(double seconds) {
    std::this_thread::sleep_for(std::chrono::duration<double>(seconds));
}

// Whatever was started ends with it.
[[noreturn]] void fail(const QString& what) {
    throw std::runtime_error(what.toStdString());
}

// Xvfb keeps its screen in a file below `folder`, and that file is mapped into memory here.
// Looking at the pixels therefore costs the X server no request and doesn't disturb what is
// measured.
class Desktop {
public:
    Desktop() {
        // With -displayfd the server picks a free display itself and writes its number to the
        // standard output once it takes connections. The first output is thus also the sign that
        // it is ready: "7" and a line break become ":7".
        server.start(u"Xvfb"_s, {"-displayfd", "1", "-fbdir", folder.path(), "-screen", "0",
                                 QString::asprintf("%dx%dx24", width, height), "-nolisten", "tcp",
                                 // It would count as something that moves.
                                 "-nocursor"});
        if (!server.waitForReadyRead(10'000)) fail("No virtual screen could be started.");
        name = u':' + QString::fromLatin1(server.readAllStandardOutput()).trimmed();
        file.setFileName(folder.filePath("Xvfb_screen0"));
        if (!file.open(QIODevice::ReadOnly)) fail("The screen cannot be watched.");
        // The pixels end the file.
        pixels = reinterpret_cast<const std::uint32_t*>(file.map(0, file.size()) + file.size() - width * height * 4);
        // Remembers the screen as it is now, so the next call compares with a real picture and not
        // with 0.
        hasChanged();
    }
    ~Desktop() {
        server.terminate();
        server.waitForFinished();
    }

    // Tells whether the screen differs from what the previous call saw, and each call uses that
    // answer up. Every second row is read at every fifth pixel, starting at 0 or 2 in turn, which
    // is about 105,000 of 1,049,088 pixels. A change that lies wholly between them goes unnoticed.
    // The sum depends on the order of the pixels, so something that merely moves changes it too,
    // and its overflow simply wraps.
    bool hasChanged() {
        std::uint64_t sum = 0;
        for (int y = 0; y < height; y += 2) {
            for (int x = y % 4; x < width; x += 5)
                sum = sum * 1'000'003 + pixels[y * width + x];
        }
        return std::exchange(seen, sum) != sum;
    }
    // The image borrows the mapped pixels without copying them, 32 bits each as the server stores
    // them.
    void save(const QString& path) const {
        QImage(reinterpret_cast<const uchar*>(pixels), width, height, QImage::Format_RGB32).save(path);
    }

    QString name;

private:
    const QTemporaryDir folder;
    QProcess server;
    QFile file;
    const std::uint32_t* pixels = nullptr;
    std::uint64_t seen = 0;
};

// The program with a person before it.
class Program {
public:
    Program(Desktop& desktop, const QString& home)
        : desktop(desktop) {
        // Without the XDG folders the program falls back to those below HOME, so it finds the
        // projects made there and leaves the user's own alone. Without WAYLAND_DISPLAY and with
        // xcb it can only open on the virtual screen.
        QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
        for (const char* variable :
             {"XDG_DATA_HOME", "XDG_CONFIG_HOME", "XDG_CACHE_HOME", "DBUS_SESSION_BUS_ADDRESS", "WAYLAND_DISPLAY"})
            environment.remove(variable);
        environment.insert("DISPLAY", desktop.name);
        environment.insert("HOME", home);
        environment.insert("XDG_RUNTIME_DIR", home);
        environment.insert("QT_QPA_PLATFORM", "xcb");
        environment.insert("VANTILE_ONBOARDING", "none");
        environment.insert("PULSE_SERVER", "none");
        environment.insert("LANG", "en_US.UTF-8");
        hands.insert("DISPLAY", desktop.name);
        process.setProcessEnvironment(environment);
        // Errors go straight to the terminal, so the standard output carries only what ask()
        // reads.
        process.setProcessChannelMode(QProcess::ForwardedErrorChannel);
        // taskset replaces itself with the program, so the process id is the program's own, which
        // memory() relies on.
        process.start("taskset", {"-c", "0,1", QCoreApplication::applicationDirPath() + "/../vantile-watched"});
        if (!process.waitForStarted()) fail("The program doesn't start.");
        const QString window = "search --sync --onlyvisible --name ^Vantile$";
        // The window lies at 0, 0, so places that the program gives within its window are also
        // places on the screen for the mouse.
        use(window + " windowmove 0 0 windowsize 1366 768 windowfocus");
        see("New project");
        // The colours behind the first screen never rest.
        rest(0.6, 1.5);
    }
    ~Program() {
        // Whoever still reads keeps the program from ending.
        process.closeWriteChannel();
        process.terminate();
        // After 20 seconds it is killed, so a program that hangs can't hold up the steps that
        // follow.
        if (!process.waitForFinished(20'000)) process.kill();
    }

    void click(const QString& text) { click(see(text)); }
    void click(const QPoint& place) {
        point(place);
        click();
    }
    void click() { use("click 1"); }
    void point(const QPoint& place) { use(u"mousemove %1 %2"_s.arg(place.x()).arg(place.y())); }
    void press(const QString& keys) { use("key " + keys); }
    // Waits for it, as a person would.
    QPoint see(const QString& text, double patience = 30) {
        for (const double end = now() + patience; now() < end; sleep(0.02)) {
            // A place comes as two numbers, such as "683 384", and a text that isn't in sight as
            // the one word "nowhere", so counting the parts is enough.
            const QStringList answer = ask(text).split(' ');
            if (answer.size() == 2) return {answer[0].toInt(), answer[1].toInt()};
        }
        desktop.save("/tmp/not-seen.png");
        fail(u"\"%1\" didn't come. See /tmp/not-seen.png"_s.arg(text));
    }
    // Returns once nothing has moved for `still` seconds, or when patience runs out, without
    // telling which. The count starts at the call, so even a quiet screen takes the full 0.6
    // seconds. With a last movement after 2 seconds it returns at about 2.6.
    void rest(double still = 0.6, double patience = 30) {
        double last = now();
        for (const double end = now() + patience; now() < end && now() - last < still; sleep(0.005)) {
            if (desktop.hasChanged()) last = now();
        }
    }

    struct Wait {
        double first = 0, finished = 0; // seconds until something moved, and until nothing did any more
        double stood = 0, worked = 0;   // milliseconds
    };
    // It isn't finished before that text is there.
    Wait watch(const std::function<void()>& act, double still = 0.6, const QString& awaited = {}) {
        constexpr double patience = 20;
        // Asking also sets the program's longest times back to zero, so those read at the end
        // belong to this action. The call after it does the same for the screen, dropping whatever
        // moved earlier.
        ask("stillness");
        desktop.hasChanged();
        Wait wait;
        const double begin = now();
        // Runs beside the watching, so that movement is noticed while xdotool is still at work.
        // `act` must not throw, as that would end the whole bench, and must not call ask(), whose
        // process belongs to the watching thread.
        std::jthread acting(act);
        const bool isThere = awaited.isEmpty();
        for (double last = begin; now() - begin < patience; sleep(0.004)) {
            // The first half second doesn't count as stillness, so a slow start isn't taken for
            // the end: with 0.6 the loop runs for at least 1.1 seconds even if nothing moves.
            if (now() - std::max(last, begin + 0.5) > still) {
                if (isThere || ask(awaited) != "nowhere") break;
                // The text is still missing, so another stretch of stillness has to pass before
                // asking again. `finished` stays as it is, since it grows only when something
                // moves.
                last = now();
            }
            if (!desktop.hasChanged()) continue;
            last = now();
            wait.finished = last - begin;
            // 0 means that nothing has moved yet. If nothing ever does, both times stay 0.
            if (wait.first == 0) wait.first = wait.finished;
        }
        acting.join();
        const QStringList stillness = ask("stillness").split(' ');
        wait.stood = stillness.value(0).toDouble();
        wait.worked = stillness.value(1).toDouble();
        return wait;
    }

    // The mouse is there before.
    Wait watchClick(const QPoint& place, double still = 0.6, const QString& awaited = {}) {
        point(place);
        // Lets the effect of the mouse arriving fade, so it isn't counted as an answer to the
        // click.
        rest(0.3, 3);
        return watch([this] { click(); }, still, awaited);
    }

    // Megabytes, now and at most.
    double memory(const char* kind = "VmRSS:") const {
        QFile status(u"/proc/%1/status"_s.arg(process.processId()));
        if (!status.open(QFile::ReadOnly)) return 0;
        for (const QByteArray& line : status.readAll().split('\n')) {
            // "VmRSS:   204800 kB" becomes three words, of which the second gives 204800 / 1024 =
            // 200 megabytes.
            if (line.startsWith(kind)) return line.simplified().split(' ').value(1).toDouble() / 1024;
        }
        return 0;
    }

private:
    // The words are split at each space, so no single argument may contain one. The tool is a
    // process of its own in the calling thread, which is why watch() can run this beside ask().
    void use(const QString& words) const {
        QProcess tool;
        tool.setProcessEnvironment(hands);
        tool.start("xdotool", words.split(' '));
        tool.waitForFinished();
    }
    // Sends one line and waits for one line, so a question may not contain a line break, and each
    // answer has to be read before the next question. Places are looked up on the program's main
    // loop, so such an answer also waits until that is free.
    QString ask(const QString& question) {
        process.write(question.toUtf8() + '\n');
        while (!process.canReadLine()) {
            if (!process.waitForReadyRead(60'000)) fail("The program doesn't answer.");
        }
        return QString::fromUtf8(process.readLine()).trimmed();
    }

    Desktop& desktop;
    QProcess process;
    QProcessEnvironment hands = QProcessEnvironment::systemEnvironment();
};

struct Aims {
    double finished; // seconds
    double memory;   // megabytes
};

// The first pictures of a film's strip take a moment.
constexpr double stillWithFilms = 1.5;

// The limits for standing still and for the first movement are the same in each step, the other
// two come from `aims`. Memory is the peak since the program started, so it includes what happened
// before the measured action.
void tell(const char* what, const Program::Wait& wait, const Program& program, const Aims& aims) {
    const std::string name(what);
    std::printf("%s: the longest turn worked for %.0f ms\n", what, wait.worked);
    report(name + ", the main loop stands", wait.stood, 50, "ms");
    report(name + ", until something moves", wait.first * 1000, 200, "ms");
    report(name + ", finished", wait.finished, aims.finished, "s");
    report(name + ", memory at most", program.memory("VmHWM:"), aims.memory, "MB");
}

// In the list: its name stands below it.
QPoint findProject(Program& program, const char* name) {
    program.click("Projects");
    program.see(name);
    // The list may still shift when the name first appears, so its place is asked for again after
    // it has come to rest.
    program.rest();
    return program.see(name) - QPoint(0, 100);
}

// "Share" is awaited as the sign that the editor is there, since a screen that merely stands still
// may still be loading.
void openProject(Program& program, const char* name, const Aims& aims, double still = 0.6) {
    const QPoint place = findProject(program, name);
    tell(name, program.watchClick(place, still, "Share"), program, aims);
}

void visitPages(Program& program) {
    const QPoint place = findProject(program, "Twenty pages");
    // Taken in the list before the project opens, to compare with the list again after closing.
    const double before = program.memory();
    program.click(place);
    program.see("Back");
    program.rest(2);
    Program::Wait longest;
    for (int page = 2; page <= 20; ++page) {
        const auto wait = program.watch([&] { program.press("Next"); });
        // Each number keeps its own maximum, so the four may come from different pages. Page 1 is
        // already open, so 19 turns are measured.
        longest = {std::max(longest.first, wait.first), std::max(longest.finished, wait.finished),
                   std::max(longest.stood, wait.stood), std::max(longest.worked, wait.worked)};
    }
    tell("Turning through 20 pages with 2 photos each", longest, program, {1, 700});
    program.click("Back");
    program.see("Projects");
    program.rest(2);
    report("and after closing, more than before", program.memory() - before, 100, "MB");
}

// Everything up to the picker happens unmeasured, and only the click on "Photo" is watched. Its
// place is asked for again once the menu rests.
void pickPhotos(Program& program) {
    program.click("New project");
    program.see("Add");
    program.rest();
    program.click("Add");
    program.see("Photo");
    program.rest();
    const QPoint place = program.see("Photo");
    tell("The photo picker for the first time", program.watchClick(place), program, {1.5, 300});
}

void share(Program& program) {
    program.click(findProject(program, "One photo"));
    program.see("Share");
    program.rest(1);
    const QPoint place = program.see("Share");
    // Needs 1.2 seconds of stillness, so a short pause while the page is being prepared doesn't
    // end the measurement.
    tell("Sharing a page with an outlined photo", program.watchClick(place, 1.2), program, {2, 700});
}

// Finds the film by its file name, which makeProjects puts into the Videos folder.
void addLargeClip(Program& program) {
    program.click("New project");
    program.see("Add");
    program.rest();
    program.click("Add");
    program.see("Background");
    program.rest();
    program.click("Background");
    program.see("large.mov");
    program.rest();
    const QPoint place = program.see("large.mov");
    tell("Adding a 4K clip", program.watchClick(place, stillWithFilms), program, {3.5, 650});
}

} // namespace

int main(int count, char** arguments) {
    const QCoreApplication application(count, arguments);
    // The steps run in this order, whatever the order of the arguments. They share one home
    // folder, so what one of them saves there is still present for the next.
    const std::pair<const char*, std::function<void(Program&)>> steps[] = {
        {"pages", visitPages},
        {"clips", [](Program& program) { openProject(program, "Ten clips", {5, 400}, stillWithFilms); }},
        {"picker", pickPhotos},
        {"200", [](Program& program) { openProject(program, "200 elements", {2, 500}); }},
        {"50", [](Program& program) { openProject(program, "50 elements", {1.5, 450}); }},
        {"photos", [](Program& program) { openProject(program, "Eleven photos", {1.5, 450}); }},
        {"share", share},
        {"large", addLargeClip},
        {"long", [](Program& program) { openProject(program, "Ten minutes", {1.5, 450}, stillWithFilms); }},
    };
    // Leaves out the program's own name. An empty list means all steps.
    const QStringList chosen = QCoreApplication::arguments().mid(1);
    // Names are checked before anything is made, so a typing error shows at once and not after the
    // films have been recorded.
    for (const QString& name : chosen) {
        if (std::ranges::none_of(steps, [&](const auto& step) { return QLatin1String(step.first) == name; })) {
            std::fprintf(stderr, "There is no step '%s'.\n", qPrintable(name));
            return 2;
        }
    }
    try {
        // Declared before the desktop and the programs, so it is removed only after both have
        // ended.
        const QTemporaryDir folder;
        makeProjects(folder.path());
        Desktop desktop;
        for (const auto& [name, step] : steps) {
            if (!chosen.isEmpty() && !chosen.contains(QLatin1String(name))) continue;
            // Each step gets a fresh process, so its memory peak and anything done "for the first
            // time" owe nothing to the step before.
            Program program(desktop, folder.path());
            step(program);
            // Taken while the program still runs, since its window is gone once this round ends.
            if (const char* kept = std::getenv("KEEP")) desktop.save(u"%1/%2.png"_s.arg(kept, name));
        }
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 2;
    }
    return benchResult();
}
