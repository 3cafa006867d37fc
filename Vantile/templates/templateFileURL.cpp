/*
 * Finds a project's file in its own folder if it has one, else on the server, and gives nothing
 * while no server is known.
 */
#include "Vantile/templates/templateFileURL.h"

#include "Vantile/backend/ServerChecker.h"
#include "Vantile/templates/OldTemplatesModels.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/URL.h"

std::optional<QUrl> templateFileURL(const ProjectModel& project, const QString& path) {
    if (project.folder) return appendingPathComponent(*project.folder, path);
    const std::optional<QUrl> server = ServerChecker::shared()->baseURL;
    if (!server) return std::nullopt;
    std::optional<QUrl> url = urlFromText(path);
    // A full address stays as it is; a relative path is put behind the server's address.
    if (!url || url->isRelative()) url = urlFromText(absoluteString(*server) + u'/' + path);
    // Addresses with other schemes, such as file, are refused.
    const bool isForWeb = url && (url->scheme() == u"http" || url->scheme() == u"https");
    return isForWeb ? url : std::nullopt;
}
