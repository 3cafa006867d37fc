#pragma once

#include "platform/vision/ExpectedColors.h"

// What somebody painted over a thing to take it away. The picture has blue, green and red, the masks are 255 or 0.
struct PaintedThing {
    PaintedThing(const cv::Mat& picture, const cv::Mat& painted);

    // With what the brush has missed of its rim.
    cv::Mat hole;
    // And with all around it that looks the same, but goes on: another thing, or the ground. That stays, and nothing
    // that fills the hole begins there.
    cv::Mat alike;
};

// With the soft edge by which a thing ends in clear ground. The opacity is that of each point, or empty where all of
// the picture is opaque.
cv::Mat withSoftEdge(const cv::Mat& hole, const cv::Mat& opacity);

// Of what was painted, the thing: a brush is wide, and covers some of the ground and of other things, too.
struct ThingUnderPaint {
    cv::Mat itself;
    // With what is around it below the paint: its edge is soft, and it throws a shadow.
    cv::Mat withEdge;
};
ThingUnderPaint thingUnderPaint(const cv::Mat& picture, const cv::Mat& painted, const ExpectedColors& expected);

// Of all people and things in the picture, those who stand beside the thing. They stay, however close it is.
cv::Mat neighboursOf(const ThingUnderPaint& thing, const cv::Mat& things);
