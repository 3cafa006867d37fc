/*
 * Gives the error its fixed domain text, the code 0 and a localized message about the connection.
 */
#include "Vantile/backend/ReachbilityError.h"

#include "platform/foundation/Localized.h"

using namespace Qt::StringLiterals;

ReachbilityError::ReachbilityError()
    : Error(u"ReachbilityError"_s, 0, localized("common.check_internet")) {}
