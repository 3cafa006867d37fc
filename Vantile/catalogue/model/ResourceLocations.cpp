/*
 * Puts together folders and file names from the group container, the bundle and the language.
 */
#include "Vantile/catalogue/model/ResourceLocations.h"

#include "platform/foundation/Bundle.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Locale.h"

using namespace Qt::StringLiterals;

QUrl downloadedItemsURL() {
    return appendingPathComponent(FileManager::groupContainerDirectory(), u"Items"_s);
}

QUrl catalogueResourcesURL() {
    return QUrl::fromLocalFile(Bundle::main().path() + u"/catalogue"_s);
}

QString promoSuffix() {
    return isRussianLanguage() ? QString() : u"En"_s;
}

// For the id "abc" this gives "abc/abcLetterBack.png".
QString letterBackPath(const QString& fontID) {
    return fontID + u'/' + fontID + u"LetterBack.png"_s;
}
