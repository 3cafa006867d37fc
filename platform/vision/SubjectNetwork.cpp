#include "platform/vision/SubjectNetwork.h"

#include "platform/foundation/Bundle.h"
#include "platform/foundation/Error.h"
#include "platform/vision/FloatNetwork.h"

#include <QFile>
#include <QUrl>

using namespace Qt::StringLiterals;

namespace {

constexpr int usualSide = 256;

} // namespace

SubjectNetwork::SubjectNetwork(const QString& name, int side)
    : side(side) {
    const auto url = Bundle::main().url(name, u"onnx"_s, u"vision"_s);
    QFile file(url ? url->toLocalFile() : QString());
    const QByteArray bytes = file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    try {
        const std::string floats = floatNetwork(bytes, usualSide);
        network = cv::dnn::readNetFromONNX(floats.data(), floats.size());
    } catch (const std::exception&) {
        network = {};
    }
    if (network.empty()) {
        throw Error(u"Vision"_s, 1, u"The network \"%1\" cannot be read."_s.arg(name));
    }
}

cv::Mat SubjectNetwork::look(const cv::Mat& picture) {
    // The picture and its mirror image: what both show is there.
    cv::Mat mirrored;
    cv::flip(picture, mirrored, 1);
    cv::Mat chances(picture.size(), CV_32F, cv::Scalar(0));
    for (const bool isMirrored : {false, true}) {
        const int seenSide = isMirrored ? usualSide : side;
        network.setInput(
            cv::dnn::blobFromImage(isMirrored ? mirrored : picture, 1 / 255., {seenSide, seenSide}, {}, true));
        cv::Mat answer = network.forward();
        cv::Mat seen(seenSide, seenSide, CV_32F, answer.ptr<float>()), full;
        if (isMirrored) cv::flip(seen, seen, 1);
        cv::resize(seen, full, picture.size(), 0, 0, cv::INTER_LINEAR);
        chances += full / 2;
    }
    return chances;
}

double agreement(const cv::Mat& mask, const cv::Mat& chances) {
    if (mask.empty()) return 0;
    const cv::Scalar there = cv::sum(chances), common = cv::mean(chances, mask) * cv::countNonZero(mask);
    return common[0] / std::max(1., cv::countNonZero(mask) + there[0] - common[0]);
}
