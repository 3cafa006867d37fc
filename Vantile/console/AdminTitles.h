#pragma once

#include "Vantile/backend/V2Gallery.h"
#include "Vantile/backend/V2Tag.h"

#include <QStringList>

// The name, else the English one, else that of the first language, else what is given.
template <class Record>
QString adminName(const Record& record, const QString& otherwise);
extern template QString adminName(const V2Tag& record, const QString& otherwise);
extern template QString adminName(const V2Gallery& record, const QString& otherwise);

QString withEmoji(const std::optional<QString>& emoji, const QString& name);
// With the emoji in front. A tag without a name goes by its number.
QString adminDisplayTitle(const V2Tag& tag);
QString adminDisplayTitle(const V2Gallery& gallery);
// Projects have no names of their own: that of the file, else the id.
QString adminDisplayTitle(const V2Project& project);
// All by which somebody may know the project.
QStringList wordsOf(const V2Project& project);
// "#214"
QString numberText(const V2Tag& tag);

// As it is compared and sent: "de", "pt-br", and "en" for nothing.
QString normalizedLanguageCode(const QString& code);
