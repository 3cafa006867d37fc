#pragma once

#include "platform/vision/OpenCV.h"

#include <QByteArray>

#include <string>

// Rewrites an ONNX network that looks at a square picture so that OpenCV can read it: weights of half precision become
// floats, sizes that the network works out become factors. It then takes pictures of `side` × `side`, a multiple of 64,
// and has one answer, the first. Throws an Error when the bytes are no such network.
std::string floatNetwork(const QByteArray& bytes, int side);

// One from the program's resources. Throws an Error when the file is missing or damaged.
cv::dnn::Net shippedNetwork(const QString& name, int side);
