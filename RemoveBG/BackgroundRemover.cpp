#include "RemoveBG/BackgroundRemover.h"

#include "RemoveBG/CoreMLProcessing.h"
#include "RemoveBG/RemoveBG.h"
#include "platform/graphics/CGContext.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/ImageData.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"
#include "platform/graphics/UIImage.h"
#include "platform/media/CVPixelBuffer.h"
#include "platform/vision/ImageAnalyzer.h"
#include "platform/vision/VNGenerateForegroundInstanceMaskRequest.h"
#include "platform/vision/VNGeneratePersonSegmentationRequest.h"

#include <QTemporaryFile>

using namespace Qt::StringLiterals;

namespace {

QString descriptionOf(BackgroundRemover::RemoverError::Kind kind) {
    switch (kind) {
    case BackgroundRemover::RemoverError::badImage:
        return u"The picture cannot be used."_s;
    case BackgroundRemover::RemoverError::objectNotFound:
        return u"Nothing stands out in this picture."_s;
    case BackgroundRemover::RemoverError::badResponse:
        return u"The mask could not be made."_s;
    }
    return {};
}

// As cameras number it.
int exifOrientation(UIImageOrientation orientation) {
    switch (orientation) {
    case UIImageOrientation::up:
        return 1;
    case UIImageOrientation::down:
        return 3;
    case UIImageOrientation::left:
        return 8;
    case UIImageOrientation::right:
        return 6;
    case UIImageOrientation::upMirrored:
        return 2;
    case UIImageOrientation::downMirrored:
        return 4;
    case UIImageOrientation::leftMirrored:
        return 5;
    case UIImageOrientation::rightMirrored:
        return 7;
    }
    return 1;
}

Ref<VNImageRequestHandler> handlerFor(const Ref<UIImage>& image) {
    if (!image || !image->cgImage()) throw BackgroundRemover::RemoverError(BackgroundRemover::RemoverError::badImage);
    return make<VNImageRequestHandler>(image->cgImage(), exifOrientation(image->orientation()));
}

// White where the lifted subject is, black around it.
Ref<UIImage> maskFromLiftedSubject(const Ref<UIImage>& subject) {
    if (!subject || !subject->cgImage())
        throw BackgroundRemover::RemoverError(BackgroundRemover::RemoverError::badImage);
    QImage mask = subject->cgImage()->pixels().convertToFormat(QImage::Format_Alpha8);
    if (mask.isNull()) throw BackgroundRemover::RemoverError(BackgroundRemover::RemoverError::badResponse);
    mask.reinterpretAsFormat(QImage::Format_Grayscale8);
    return make<UIImage>(make<CGImage>(mask));
}

} // namespace

BackgroundRemover::RemoverError::RemoverError(Kind kind)
    : Error(u"RemoverError"_s, kind, descriptionOf(kind)) {}

void BackgroundRemover::removeBackgroundWithModel(const Ref<UIImage>& image, const Completion& completion) {
    constexpr int side = 320;
    const auto model = RemoveBG::load();
    const auto input = make<MLMultiArray>(std::vector{1, 3, side, side});
    const auto scaled = UIGraphicsImageRenderer({side, side}, 1).image([&](CGContext& context) {
        image->draw(context, {{0, 0}, {side, side}});
    });
    // A file of its own for each run, which goes with it: nobody gets the mask of another photo.
    QTemporaryFile scratch;
    const QByteArray jpeg = scaled ? jpegData(scaled, 1) : QByteArray();
    if (jpeg.isEmpty()) throw RemoverError(RemoverError::badImage);
    if (!scratch.open() || scratch.write(jpeg) != jpeg.size() || !scratch.flush())
        throw Error(u"RemoveBG"_s, 3, scratch.errorString());
    CoreMLProcessing::preprocessing(*input, side, scratch.fileName());

    const auto output = model->prediction(input)->feature2169();
    completion(CoreMLProcessing::postprocessing(*output, .1f, side, image->size()), output);
}

void BackgroundRemover::removeBackground(const Ref<UIImage>& image, const Completion& completion) {
    const auto request = make<VNGenerateForegroundInstanceMaskRequest>();
    const auto handler = handlerFor(image);
    handler->perform({request});
    if (request->results().empty()) throw RemoverError(RemoverError::objectNotFound);
    const auto masked = request->results().front()->maskedImage(*handler);
    completion(CoreMLProcessing::postprocessingMask4(*masked, image->size()), make<MLMultiArray>());
}

void BackgroundRemover::segmentPerson(const Ref<UIImage>& image, const Completion& completion) {
    const auto request = make<VNGeneratePersonSegmentationRequest>();
    handlerFor(image)->perform({request});
    if (request->results().empty()) throw RemoverError(RemoverError::objectNotFound);
    const auto& found = request->results().front()->pixelBuffer;
    completion(CoreMLProcessing::postprocessingMask(*found, image->size()), make<MLMultiArray>());
}

Task<Ref<UIImage>> BackgroundRemover::liftSubjectMask(Ref<UIImage> image) {
    const auto interaction = make<ImageAnalysisInteraction>();
    interaction->analysis = co_await make<ImageAnalyzer>()->analyze(image);
    if (!interaction->analysis->subjects) throw RemoverError(RemoverError::objectNotFound);
    co_return maskFromLiftedSubject(co_await interaction->image());
}
