/*
 * Takes the thumbnail out of a project file, which is read as a zip archive, and turns each
 * ZipError into the one error that callers know. Apart from that, it lets a process put limits on
 * itself before it opens such a file.
 */
#include "extensions/project/PellamProject.h"

#include "platform/zip/Unzip.h"
#include "platform/zip/ZipError.h"

#include <sys/resource.h>

#include <csignal>

using namespace Qt::StringLiterals;

PellamProjectError::PellamProjectError(const QString& project)
    : std::runtime_error("Unable to open the file " + project.toStdString()) {}

QString PellamProject::extractProjectThumbnail(const QString& project, const QString& folder) {
    const QString name = u"thumbnail.png"_s, picture = folder + u'/' + name;
    try {
        extractZipEntry(project.toStdString(), name.toStdString(), picture.toStdString());
    } catch (const ZipError&) {
        throw PellamProjectError(project);
    }
    return picture;
}

void limitProcess() {
    constexpr rlim_t seconds = 5, memory = rlim_t(1) << 30, fileSize = rlim_t(64) << 20;
    const auto limit = [](__rlimit_resource kind, rlim_t most) {
        // The hard limit is lowered too, so an ordinary process cannot raise it again.
        const rlimit limit{most, most};
        setrlimit(kind, &limit);
    };
    limit(RLIMIT_CPU, seconds);
    limit(RLIMIT_AS, memory);
    limit(RLIMIT_FSIZE, fileSize);
    // Writing then fails, and the file goes.
    std::signal(SIGXFSZ, SIG_IGN);
}
