#include "Vantile/export/ExportResult.h"

#include "platform/foundation/UTType.h"

bool isFilm(const QUrl& file) {
    return UTType::ofFile(file.fileName()).conformsTo(QStringLiteral("public.movie"));
}

bool isGIF(const QUrl& file) {
    return UTType::ofFile(file.fileName()).conformsTo(QStringLiteral("com.compuserve.gif"));
}

ShareError::ShareError(Code code)
    : Error(QStringLiteral("ShareError"), code,
            code == fileError ? QStringLiteral("File Error") : QStringLiteral("Error")) {}
