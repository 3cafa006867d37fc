#pragma once

#include "OrvaneKit/presentSystemColorPicker.h"

class QUrl;

// The computer's own screens and messages, above whatever a person sees.

void presentShareSheet(const QUrl& file);

// Why something that needs the network does not even begin.
void showCheckInternetAlert();
