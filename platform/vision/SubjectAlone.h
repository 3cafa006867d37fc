#pragma once

#include "platform/vision/SubjectNetwork.h"

// The surroundings of something small that stands alone, such as a kite in the sky: in the whole picture a network does
// not see it, from close by it does. Empty when there is nothing of the kind.
cv::Rect subjectAlone(SubjectNetwork& network, const cv::Mat& picture);

// Where somebody, a person or an animal, might be whom `people` overlooks from afar, likeliest first. `seen` are the
// chances that the subject is there, for the same picture in any size.
std::vector<cv::Rect> overlookedBodies(SubjectNetwork& people, const cv::Mat& picture, const cv::Mat& seen);
