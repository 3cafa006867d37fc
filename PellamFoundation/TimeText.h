#pragma once

#include <QString>

// Minutes, seconds and hundredths, as beside the subtitles: "75:09.50 s". Minutes do not become hours.
QString timeText(double seconds);
