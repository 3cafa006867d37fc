/*
 * Runs an optional large network over the whole photo and turns its answer into a mask of the
 * photo's size. A missing file, a standard exception or too small a subject all end in an empty
 * picture, so callers have to check for that.
 */
#include "platform/vision/InstalledNetwork.h"

#include "platform/foundation/Error.h"
#include "platform/foundation/FileManager.h"
#include "platform/vision/FloatNetwork.h"

#include <QUrl>

using namespace Qt::StringLiterals;

cv::Mat seenByInstalledNetwork(const QImage& photo) {
    constexpr int side = 1024;
    const QUrl file = appendingPathComponent(appendingPathComponent(FileManager::documentDirectory(), u"vision"_s),
                                             u"subject.onnx"_s);
    if (!FileManager::fileExists(file)) return {};
    try {
        cv::dnn::Net network;
        {
            // The block ends the life of the bytes before the network runs, so both don't take
            // memory during the pass.
            const std::string bytes = floatNetwork(FileManager::read(file), side);
            network = cv::dnn::readNetFromONNX(bytes.data(), bytes.size());
        }
        // It was taught with pictures that are stretched to a square.
        network.setInput(
            cv::dnn::blobFromImage(opaqueColors(photo), 1 / 256., {side, side}, cv::Scalar::all(128), true));
        cv::Mat answer = network.forward(), mask;
        if (answer.total() != std::size_t(side * side) || answer.type() != CV_32F)
            throw Error(u"Vision"_s, 3, u"The network answers with no mask."_s);
        // This is only a view of `answer`, without a copy, which is why size and type are checked
        // first.
        const cv::Mat seen(side, side, CV_32F, answer.ptr<float>());
        // Fewer than 4194 points of the square count as no subject.
        if (cv::countNonZero(seen > .5) < side * side / 250) return {};
        // Stretching back to the photo's own proportions undoes the square.
        cv::resize(seen, mask, {photo.width(), photo.height()}, 0, 0, cv::INTER_LINEAR);
        mask.convertTo(mask, CV_8U, 255);
        return mask;
    } catch (const std::exception& error) {
        // The small networks are always there.
        qWarning("%s is not used: %s", qPrintable(file.toLocalFile()), error.what());
        return {};
    }
}
