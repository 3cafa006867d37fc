#include "OrvaneKit/FontRegistrar.h"

#include "platform/foundation/Bundle.h"
#include "platform/foundation/Logging.h"
#include "platform/graphics/UIFont.h"

#include <QDirIterator>
#include <QFile>

namespace {

void log(const QString& message) {
    if (FontRegistrar::isLoggingEnabled) print(QLatin1String("[FontRegistrar]: ") + message);
}

} // namespace

void FontRegistrar::registerFonts(const Bundle& bundle, const std::function<void(const QStringList&)>& completion) {
    QDirIterator files(bundle.path(), {QStringLiteral("*.ttf"), QStringLiteral("*.otf")}, QDir::Files,
                       QDirIterator::Subdirectories);
    if (!files.hasNext()) log(QStringLiteral("No fonts were found in the bundle path: %1.").arg(bundle.path()));
    while (files.hasNext()) {
        QFile file(files.next());
        const auto name = file.open(QFile::ReadOnly) ? UIFont::registerFont(file.readAll()) : std::nullopt;
        if (!name) {
            log(QStringLiteral("Failed to load font '%1'.").arg(files.fileName()));
        } else if (!names.contains(*name)) {
            names.append(*name);
            log(QStringLiteral("Successfully loaded font: '%1'.").arg(*name));
        }
    }
    if (completion) completion(names);
}
