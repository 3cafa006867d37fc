#pragma once

#include "OrvaneKit/presentSystemColorPicker.h"
#include "PellamComponents/ToastView.h"

class QUrl;

// The computer's own screens and messages, above whatever a person sees.

void presentShareSheet(const QUrl& file);

// Leaves by itself, unless the time is 0.
Ref<ToastView> showToast(const QString& title, const QString& message, double seconds = ToastView::timeToRead);

// Why something that needs the network does not even begin.
void showCheckInternetAlert();
