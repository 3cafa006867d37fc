#pragma once

#include "platform/foundation/Error.h"

using namespace Qt::StringLiterals;

class ProjectManagerError : public Error {
public:
    enum Kind { projectImportFailed, cantCreateFolder };

    explicit ProjectManagerError(Kind kind)
        : Error(u"ProjectManagerError"_s, kind,
                kind == cantCreateFolder ? u"There is a folder of this name already."_s
                                         : u"The project needs something that cannot be installed."_s) {}
};
