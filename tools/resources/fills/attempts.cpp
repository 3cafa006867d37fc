#include "platform/vision/FillJudge.h"
#include "platform/vision/PatchSources.h"

#include <QCoreApplication>

#include <cstdio>

// make-attempts < lessons > attempts: fills the holes of small pictures in all ways. A lesson is a picture, what had
// been there, and the hole; it becomes a count and as many views as FillJudge has of them, first of what had been
// there.

int main(int count, char** arguments) {
    const QCoreApplication application(count, arguments);
    constexpr int side = 208;
    const cv::dnn::Net network = ExpectedColors::network();
    cv::setNumThreads(1);
    while (true) {
        cv::Mat picture(side, side, CV_8UC3), truth = picture.clone(), hole(side, side, CV_8U);
        for (const cv::Mat& part : {picture, truth, hole})
            if (std::fread(part.data, part.elemSize(), part.total(), stdin) != part.total()) return 0;
        const ExpectedColors expected(network, picture, hole);
        std::vector<cv::Mat> fills = allFills(picture, hole, expected);
        fills.insert(fills.begin(), truth);
        std::putchar(int(fills.size()));
        const FillJudge judge(hole, expected);
        for (const cv::Mat& fill : fills) {
            const cv::Mat view = judge.view(fill);
            std::fwrite(view.data, view.elemSize(), view.total(), stdout);
        }
        std::fflush(stdout);
    }
}
