#pragma once

#include <QtGlobal>

enum class AVMediaType { video, audio };

// Numbers the tracks of an asset from 1 on; 0 is no track.
using CMPersistentTrackID = qint32;
