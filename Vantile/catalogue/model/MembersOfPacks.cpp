/*
 * Checks the names of a pack's members; the first bad one throws with the key passed in, and an
 * empty list passes.
 */
#include "Vantile/catalogue/model/MembersOfPacks.h"

#include "platform/foundation/Coder.h"
#include "platform/foundation/PlainFileName.h"

using namespace Qt::StringLiterals;

void checkFileNames(const Coder& c, std::string_view key, const std::vector<QString>& names) {
    for (const QString& name : names) {
        if (!plainFileName(name)) throw c.corrupted(u"A member is not a file in the folder of its pack."_s, key);
    }
}
