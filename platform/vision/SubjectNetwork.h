#pragma once

#include "platform/vision/OpenCV.h"

#include <QString>

// A small network that tells what a picture is about. Not for several threads at once.
class SubjectNetwork {
public:
    // From the program's resources. Throws an Error when the file is missing or damaged.
    explicit SubjectNetwork(const QString& name);

    // A chance for each point.
    cv::Mat look(const cv::Mat& picture);

private:
    cv::dnn::Net network;
};

// How surely a look saw just this: what is half certain counts half.
double agreement(const cv::Mat& mask, const cv::Mat& chances);
