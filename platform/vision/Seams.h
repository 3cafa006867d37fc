#pragma once

#include "platform/vision/OpenCV.h"

// Neighbours that come from different places leave a seam. A point goes along with a neighbour where that makes the
// seams fainter. `sources` says for each point of the hole where it comes from.
void softenSeams(const cv::Mat& picture, const cv::Mat& hole, cv::Mat_<cv::Point>& sources);

// How far colours leap there, for each point of the hole.
double leapsAtSeams(const cv::Mat& picture, const cv::Mat& hole, cv::Mat_<cv::Point> sources);
