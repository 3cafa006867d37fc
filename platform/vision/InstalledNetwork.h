#pragma once

#include "platform/vision/OpenCV.h"

// What the large network sees that a person has put into Documents/vision as subject.onnx: how much of each point is
// subject, 0 to 255, as large as the photo. Nothing where there is no such file, where it is damaged, or where the
// network sees no subject. Takes some seconds and a gigabyte of memory.
cv::Mat seenByInstalledNetwork(const QImage& photo);
