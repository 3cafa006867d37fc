#pragma once

#include "Vantile/subtitles/model/SubtitlesAnimationEffect.h"

#include <QString>

QString effectTitle(SubtitlesAnimationEffect effect);
// The name of a small film that shows it.
QString effectPreview(SubtitlesAnimationEffect effect);
