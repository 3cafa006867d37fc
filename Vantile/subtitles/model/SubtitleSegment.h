#pragma once

#include "platform/foundation/Published.h"
#include "platform/foundation/RawValue.h"

#include <QString>

#include <vector>

class Coder;
class UIImage;

enum class SubtitleSegmentBreakMode : unsigned char { auto_, noBreak, breakLine, breakPage };
constexpr auto rawTexts(SubtitleSegmentBreakMode) {
    return std::array{"auto", "noBreak", "breakLine", "breakPage"};
}

// Only what begins a new line or page has one.
Ref<UIImage> icon(SubtitleSegmentBreakMode mode);

// A word or phrase with the time at which it is spoken, in seconds of the video.
class SubtitleSegment : public ObservableObject {
public:
    SubtitleSegment() = default; // to be read into
    SubtitleSegment(QString substring, double timestamp, double duration, SubtitleSegmentBreakMode breakMode);

    Ref<SubtitleSegment> copy() const;
    void fields(Coder& c);

    // The same words at the same time.
    bool operator==(const SubtitleSegment& other) const;

    QString id;
    Published<QString> substring;
    double timestamp = 0;
    double endTimestamp = 0;
    // Of the clip that says it. Where two are heard together, the time does not tell.
    QString clipID;
    Published<SubtitleSegmentBreakMode> customBreakMode = SubtitleSegmentBreakMode::auto_; // what the person chose
    Published<SubtitleSegmentBreakMode> breakMode = SubtitleSegmentBreakMode::noBreak;     // what comes of it
    Published<bool> supersize = false;                                                     // stands alone, enlarged
    Published<bool> emphasize = false;                                                     // has the colour of emphasis
};

// Recognisers give words that overlap. Those that do share their common time evenly.
void spreadOverlappingSegments(const std::vector<Ref<SubtitleSegment>>& segments);
