#pragma once

#include "platform/foundation/Error.h"

class ProjectManagerError : public Error {
public:
    enum Kind { projectImportFailed, cantCreateFolder };

    explicit ProjectManagerError(Kind kind)
        : Error(QStringLiteral("ProjectManagerError"), kind,
                kind == cantCreateFolder ? QStringLiteral("There is a folder of this name already.")
                                         : QStringLiteral("The project needs something that cannot be installed.")) {}
};
