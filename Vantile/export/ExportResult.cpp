#include "Vantile/export/ExportResult.h"

ShareError::ShareError(Code code)
    : Error(QStringLiteral("ShareError"), code,
            code == fileError ? QStringLiteral("File Error") : QStringLiteral("Error")) {}
