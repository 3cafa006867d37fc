/*
 * Tells films and GIFs from other files by their names alone, without opening them, and builds the
 * error for a failed export.
 */
#include "Vantile/export/ExportResult.h"

#include "platform/foundation/UTType.h"

using namespace Qt::StringLiterals;

bool isFilm(const QUrl& file) {
    return UTType::ofFile(file.fileName()).conformsTo(u"public.movie"_s);
}

bool isGIF(const QUrl& file) {
    return UTType::ofFile(file.fileName()).conformsTo(u"com.compuserve.gif"_s);
}

ShareError::ShareError(Code code)
    : Error(u"ShareError"_s, code, code == fileError ? u"File Error"_s : u"Error"_s) {}
