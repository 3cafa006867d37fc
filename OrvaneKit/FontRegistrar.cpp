/*
 * Searches a bundle's folder for .ttf and .otf files, registers each with UIFont and collects the
 * font names in one static list. registerFonts gathers all paths first, registers them one by one,
 * and then hands the whole list to the completion before it returns. An Error is caught for each
 * folder and each file, so the others still get their turn.
 */
#include "OrvaneKit/FontRegistrar.h"

#include "platform/foundation/Bundle.h"
#include "platform/foundation/Error.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Logging.h"
#include "platform/graphics/UIFont.h"

#include <QFileInfo>

using namespace Qt::StringLiterals;

namespace {

void log(const QString& message) {
    if (FontRegistrar::isLoggingEnabled) print(QLatin1String("[FontRegistrar]: ") + message);
}

bool isFont(const QString& name) {
    return name.endsWith(QLatin1String(".ttf"), Qt::CaseInsensitive) ||
           name.endsWith(QLatin1String(".otf"), Qt::CaseInsensitive);
}

// With all that lie deeper.
std::vector<QUrl> fontsIn(const QUrl& folder) {
    std::vector<QUrl> fonts;
    const auto items = FileManager::itemsInDirectory(folder);
    QStringList names;
    for (const auto& item : items)
        names.append(item.url.fileName());
    log(u"\nScanning %1 with contents:\n%2"_s.arg(folder.toLocalFile(), names.join(QLatin1String(", "))));
    for (const auto& item : items) {
        // A link may lead back to where it lies.
        if (item.isDirectory && !QFileInfo(item.url.toLocalFile()).isSymLink()) {
            // Caught here, an unreadable inner folder costs only its own fonts. Only an Error from
            // the topmost folder gets as far as registerFonts.
            try {
                const auto below = fontsIn(item.url);
                fonts.insert(fonts.end(), below.begin(), below.end());
            } catch (const Error& error) {
                log(error.localizedDescription());
            }
        } else if (isFont(item.url.fileName())) {
            fonts.push_back(item.url);
        }
    }
    return fonts;
}

} // namespace

void FontRegistrar::registerFonts(const Bundle& bundle, const std::function<void(const QStringList&)>& completion) {
    std::vector<QUrl> fonts;
    try {
        fonts = fontsIn(QUrl::fromLocalFile(bundle.path()));
        if (fonts.empty()) log(u"No fonts were found in the bundle path: %1."_s.arg(bundle.path()));
    } catch (const Error& error) {
        log(u"There was an error loading fonts from the bundle.\nPath: %1.\nError: %2"_s.arg(
            bundle.path(), error.localizedDescription()));
    }
    for (const QUrl& file : fonts)
        registerFont(file);
    // The completion is called even if the search failed or found nothing.
    if (completion) completion(names);
}

void FontRegistrar::registerFont(const QUrl& file) {
    // Names the file in messages about failure, when there may be no font name: "Inter.Bold.ttf"
    // gives "Inter.Bold".
    const QString title = QFileInfo(file.toLocalFile()).completeBaseName();
    try {
        const auto name = UIFont::registerFont(FileManager::read(file));
        if (!name) return log(u"Failed to load font: '%1': it holds none."_s.arg(title));
        // The name is known only after registering, so this test comes second. Two files with the
        // same font name leave one entry.
        if (names.contains(*name)) return log(u"Failed to load font '%1': it is known."_s.arg(title));
        names.append(*name);
        log(u"Successfully loaded font: '%1'."_s.arg(*name));
    } catch (const Error&) {
        log(u"Failed to load font '%1'."_s.arg(title));
    }
}
