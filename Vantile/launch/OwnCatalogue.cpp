#include "Vantile/launch/OwnCatalogue.h"

#include "PellamFoundation/Setting.h"
#include "platform/foundation/Logging.h"

#include <QDeadlineTimer>

using namespace Qt::StringLiterals;

OwnCatalogue::OwnCatalogue(const QString& folder) {
    if (!setting("VANTILE_API_GE").isEmpty() || !setting("VANTILE_API_US").isEmpty()) return;
    server.setProcessChannelMode(QProcess::ForwardedErrorChannel);
    server.start(folder + u"/vantile-backend"_s, {u"--end-with-parent"_s});
}

OwnCatalogue::~OwnCatalogue() {
    server.kill();
    server.waitForFinished();
}

void OwnCatalogue::use() {
    if (server.program().isEmpty()) return;
    // It takes some 20 ms, most of which have passed.
    constexpr int longestWait = 3000;
    const QDeadlineTimer end(longestWait);
    QStringList settings;
    while (!settings.contains(u"ready"_s)) {
        if (!server.waitForReadyRead(int(end.remainingTime()))) {
            print(u"There are no templates: "_s + server.errorString());
            return;
        }
        while (server.canReadLine())
            settings.append(QString::fromUtf8(server.readLine().trimmed()));
    }
    for (const QString& line : settings) {
        const QString name = line.section(u'=', 0, 0);
        // Its captions are only samples, and speech is not to go there.
        const bool isForTemplates =
            name.startsWith(u"VANTILE_API_") || name == u"VANTILE_ASSETS" || name == u"VANTILE_CONTENT_HOSTS";
        if (isForTemplates) qputenv(name.toLatin1().constData(), line.section(u'=', 1).toUtf8());
    }
}
