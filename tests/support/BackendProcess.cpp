/*
 * Starts the backend beside the test program, gathers the name=value lines that it prints until
 * one of them is "ready", and kills it at the end.
 */
#include "tests/support/BackendProcess.h"

#include <QCoreApplication>

using namespace Qt::StringLiterals;

BackendProcess::BackendProcess(const QStringList& options) {
    process.start(QCoreApplication::applicationDirPath() + u"/../vantile-backend"_s,
                  QStringList{u"--end-with-parent"_s, u"--now=2026-05-09T06:13:20Z"_s, u"--today=2026-04-15"_s} +
                      options);
    // Also ends without "ready" when the process quits or stays silent for 30 seconds.
    while (!settings.contains(u"ready"_s) && process.waitForReadyRead())
        settings += QString::fromUtf8(process.readAll()).split(u'\n', Qt::SkipEmptyParts);
}

BackendProcess::~BackendProcess() {
    process.kill();
    process.waitForFinished();
}

QString BackendProcess::setting(const QString& name) const {
    const QStringList found = settings.filter(name + u'=');
    return found.isEmpty() ? QString() : found[0].section(u'=', 1);
}
