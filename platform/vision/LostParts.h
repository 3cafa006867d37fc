#pragma once

#include "platform/vision/OpenCV.h"

class Focus;
class SubjectNetwork;

// Adds to a mask what somebody has in the colours of the ground, such as white shoes on a white floor. No cut along
// edges and colours keeps that, but `people`, the network that knows them, sees it from near. `isBody`: the mask shows
// nothing but people. `looks` are what each network sees of the whole picture, that one first.
void addLostParts(cv::Mat& mask, bool isBody, SubjectNetwork& people, const cv::Mat& picture, const Focus& focus,
                  const std::vector<cv::Mat>& looks);
