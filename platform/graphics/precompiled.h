#pragma once

#include "platform/foundation/precompiled.h"

#include <QImage>
#include <QPainter>
