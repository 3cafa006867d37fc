#include "platform/ui/UIDevice.h"

#include "platform/foundation/ProcessInfo.h"

#include <QSysInfo>

UIDevice& UIDevice::current() {
    static UIDevice device;
    return device;
}

QString UIDevice::systemVersion() const {
    const OperatingSystemVersion& version = ProcessInfo::processInfo().operatingSystemVersion;
    const QString text = QStringLiteral("%1.%2").arg(version.major).arg(version.minor);
    return version.patch ? text + QStringLiteral(".%1").arg(version.patch) : text;
}

QString UIDevice::machineName() const {
    return QSysInfo::currentCpuArchitecture();
}
