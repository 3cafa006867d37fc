#pragma once

#include "platform/foundation/Object.h"

#include <QByteArray>

class CGImage;

// A PNG file that is packed on all cores: many times as fast as `pngData`, and a little longer.
QByteArray stripedPng(const Ref<CGImage>& image);
