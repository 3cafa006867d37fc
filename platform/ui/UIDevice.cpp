#include "platform/ui/UIDevice.h"

#include "platform/foundation/ProcessInfo.h"
#include "platform/ui/UIScreen.h"

#include <QSysInfo>

UIDevice& UIDevice::current() {
    static UIDevice device;
    return device;
}

UIUserInterfaceIdiom UIDevice::userInterfaceIdiom() const {
    return UIScreen::main().isTablet() ? UIUserInterfaceIdiom::pad : UIUserInterfaceIdiom::phone;
}

QString UIDevice::systemVersion() const {
    const OperatingSystemVersion& version = ProcessInfo::processInfo().operatingSystemVersion;
    const QString text = QStringLiteral("%1.%2").arg(version.major).arg(version.minor);
    return version.patch ? text + QStringLiteral(".%1").arg(version.patch) : text;
}

QString UIDevice::machineName() const {
    return QSysInfo::currentCpuArchitecture();
}
