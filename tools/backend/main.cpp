/*
 * Starts the backend as a program of its own: reads the options, sets the clock, builds the
 * Backend, opens the port, prints the settings for the client and runs the event loop. The order
 * matters, because the records take their day from the clock when they are made, and the port is
 * known only after listening.
 */
#include "tools/backend/Backend.h"

#include <QCommandLineParser>
#include <QCoreApplication>
#include <QDir>
#include <QTextStream>

#include <sys/prctl.h>

#include <csignal>

using namespace Qt::StringLiterals;

namespace {

// The build folder lies somewhere inside the source tree; an installed server has them in the program's own share.
QString dataFolder() {
    // Climbs from the program's folder to the root and takes the first match. From /src/build/bin
    // it looks there, then in /src/build, /src and /. Without a match the default is empty.
    QDir above(QCoreApplication::applicationDirPath());
    do {
        for (const QString& folder : {u"tools/backend/data"_s, u"share/vantile/catalogue"_s}) {
            if (above.exists(folder)) return above.filePath(folder);
        }
    } while (above.cdUp());
    return {};
}

// What leads the program to this backend. Its files have to lie on another host than its calls, by name at least.
void printSettings(quint16 port, const QByteArray& apiKey) {
    const QString calls = u"http://127.0.0.1:%1"_s.arg(port);
    const QString files = u"http://localhost:%1"_s.arg(port);
    // "ready" comes last and Qt::endl flushes it, so whoever reads the output through a pipe can
    // wait for that line.
    QTextStream(stdout) << "VANTILE_API_GE=" << calls << "/\n"
                        << "VANTILE_API_US=" << calls << "/\n"
                        << "VANTILE_API_KEY=" << apiKey << '\n'
                        << "VANTILE_ASSETS=" << files << "/\n"
                        << "VANTILE_PRIMARY_HOST=" << calls << '\n'
                        << "VANTILE_FALLBACK_HOST=" << calls << '\n'
                        << "VANTILE_CONTENT_HOSTS=" << files << '\n'
                        << "ready" << Qt::endl;
}

} // namespace

int main(int argc, char** argv) {
    // The application has to exist before the options are set up, since dataFolder asks it for the
    // program's folder.
    QCoreApplication app(argc, argv);
    QCommandLineParser options;
    options.setApplicationDescription(u"The catalogue and the admin console's calls, for this computer only."_s);
    options.addOptions({
        {u"port"_s, u"On the loopback address; any free one when not given."_s, u"number"_s, u"0"_s},
        {u"data"_s, u"Where the data lie."_s, u"folder"_s, dataFolder()},
        {u"trouble"_s, u"stall, slow, fail, refuse, cut, html or empty; with =path for one call only."_s, u"kind"_s},
        {u"records"_s, u"The least that each list has, for second pages."_s, u"number"_s, u"0"_s},
        {u"now"_s, u"What time it is at the start, such as 2026-05-09T06:13:20Z."_s, u"time"_s},
        {u"today"_s, u"Another day, by which promotions run, such as 2026-04-15."_s, u"date"_s},
        {u"end-with-parent"_s, u"Ends when whoever started it does."_s},
    });
    options.addHelpOption();
    options.process(app);
    // The kernel then sends SIGTERM when the parent ends, so that no server is left running.
    if (options.isSet(u"end-with-parent"_s)) prctl(PR_SET_PDEATHSIG, SIGTERM);

    // This has to come before the Backend, as Records sets `today` from currentTime when it is
    // made.
    if (options.isSet(u"now"_s)) setCurrentTime(QDateTime::fromString(options.value(u"now"_s), Qt::ISODate));

    Backend backend(options.value(u"data"_s));
    backend.records.least = options.value(u"records"_s).toLongLong();
    // Changes only the day for promotions; the clock and the dates of the samples stay as they
    // are.
    if (options.isSet(u"today"_s)) backend.records.today = QDate::fromString(options.value(u"today"_s), Qt::ISODate);
    // The option may be given several times. "fail=tags/search" becomes "fail" and "tags/search";
    // without "=" the second part is empty.
    for (const QString& trouble : options.values(u"trouble"_s))
        backend.troubles.append({trouble.section(u'=', 0, 0), trouble.section(u'=', 1)});

    // The handler refers to `backend`, which therefore has to be declared before the server and
    // outlive it.
    HttpServer server([&](const HttpRequest& request) { return backend.answer(request); });
    if (!server.listen(quint16(options.value(u"port"_s).toUInt()))) {
        qCritical("The port is taken.");
        return 1;
    }
    // Asks the server, not the option, because with 0 the system has chosen the port.
    printSettings(server.port(), backend.apiKey);
    return QCoreApplication::exec();
}
