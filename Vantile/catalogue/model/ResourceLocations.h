#pragma once

#include <QString>

class QUrl;

// Where the catalogue keeps its files, and how names differ by language.

// What was downloaded or imported: a folder for each item.
QUrl downloadedItemsURL();
// What the program ships.
QUrl catalogueResourcesURL();

// Pictures with words in them exist twice: "abcPromo.webp" is Russian, "abcEnPromo.webp" is for everybody else.
QString promoSuffix();

// The picture behind each letter of an image font, from the folder of all items.
QString letterBackPath(const QString& fontID);
