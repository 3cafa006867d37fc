/*
 * Reports the system version that ProcessInfo holds and the processor architecture, through one
 * shared object.
 */
#include "platform/ui/UIDevice.h"

#include "platform/foundation/ProcessInfo.h"

#include <QSysInfo>

using namespace Qt::StringLiterals;

UIDevice& UIDevice::current() {
    static UIDevice device;
    return device;
}

QString UIDevice::systemVersion() const {
    const OperatingSystemVersion& version = ProcessInfo::processInfo().operatingSystemVersion;
    const QString text = u"%1.%2"_s.arg(version.major).arg(version.minor);
    // A patch of 0 is left out: 18.5.0 gives 18.5, while 18.5.1 stays 18.5.1.
    return version.patch ? text + u".%1"_s.arg(version.patch) : text;
}

QString UIDevice::machineName() const {
    return QSysInfo::currentCpuArchitecture();
}
