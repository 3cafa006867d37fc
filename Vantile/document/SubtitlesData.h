#pragma once

#include "Vantile/subtitles/model/SubtitlesRow.h"
#include "platform/graphics/Geometry.h"

#include <map>

class UIImage;

// What the views of an element's subtitles have worked out already. Frames and widths are known by the ids of what they
// belong to.
class SubtitlesData : public Object {
public:
    // The nearest time at which there is something to read.
    double readableTime(double time) const;

    std::map<QString, QString> subtitleID;
    std::map<SubtitlesTextCache, Ref<UIImage>> subtitleImages;
    std::vector<Ref<SubtitlesRow>> subtitleRows;
    std::vector<Ref<SubtitlesPage>> subtitlePages;
    std::map<QString, CGRect> subtitleFrames;
    std::map<QString, CGRect> subtitleRowFrames;
    std::map<QString, CGRect> subtitlePageFrames;
    std::map<QString, double> subtitleWidthCache;
    std::map<QString, double> subtitleWhitespaceCache;
};
