#include "PellamFoundation/Setting.h"

#include "platform/foundation/Error.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Logging.h"

#include <map>

using namespace Qt::StringLiterals;

namespace {

std::map<QByteArray, QString> readSettingsFile() {
    std::map<QByteArray, QString> settings;
    const QUrl file = appendingPathComponent(FileManager::preferencesDirectory(), u"settings.conf"_s);
    if (!FileManager::fileExists(file)) return settings;
    try {
        for (const QByteArray& line : FileManager::read(file).split('\n')) {
            const qsizetype sign = line.indexOf('=');
            if (sign < 1 || line.startsWith('#')) continue;
            settings[line.left(sign).trimmed()] = QString::fromUtf8(line.mid(sign + 1).trimmed());
        }
    } catch (const Error& error) {
        print("The settings of this computer cannot be read: " + error.localizedDescription());
    }
    return settings;
}

} // namespace

QString setting(const char* name) {
    if (qEnvironmentVariableIsSet(name)) return qEnvironmentVariable(name);
    static const auto settings = readSettingsFile();
    const auto found = settings.find(name);
    return found == settings.end() ? QString() : found->second;
}
