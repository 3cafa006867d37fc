#include "OrvaneKit/Reachability.h"

#include "platform/foundation/NetworkPathMonitor.h"

#include <QFile>

using namespace Qt::StringLiterals;

namespace {

// That leads to everywhere. The system lists its ways line by line: an interface, where it leads to, and more.
bool hasDefaultWayByModem() {
    QFile ways(u"/proc/net/route"_s);
    if (!ways.open(QFile::ReadOnly)) return false;
    for (const QByteArray& way : ways.readAll().split('\n')) {
        const auto parts = way.split('\t');
        if (parts.size() < 2 || parts[1] != "00000000") continue;
        QFile device(u"/sys/class/net/%1/uevent"_s.arg(QString::fromLatin1(parts[0])));
        return device.open(QFile::ReadOnly) && device.readAll().contains("DEVTYPE=wwan");
    }
    return false;
}

} // namespace

bool isInternetAvailable() {
    return NetworkPathMonitor::shared().isSatisfied();
}

InternetConnection connectionType() {
    if (!isInternetAvailable()) return InternetConnection::noconnection;
    return hasDefaultWayByModem() ? InternetConnection::mobile : InternetConnection::wifi;
}
