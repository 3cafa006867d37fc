#pragma once

#include "platform/foundation/Locale.h"

#include <vector>

// In which one can be understood, if it has a name in the person's own language.
const std::vector<Locale>& allLocals();

// The language that is spoken in films: the one that was chosen last, or else the nearest to the person's own.
Locale localeForSubtitles();
void setLocaleForSubtitles(const Locale& locale);

// What the person calls it.
QString languageName(const Locale& locale);
