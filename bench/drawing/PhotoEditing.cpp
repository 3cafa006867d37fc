/*
 * Measures the photo editor: removing objects, memory over many steps, the answer to a slider,
 * cropping and finishing. The pictures are computed with a fixed random sequence, so they are the
 * same in every run. Most of the work goes through one EditSession that is changed step by step,
 * and finishing is timed in three of its states. The order of these steps decides what each number
 * stands for.
 */
#include "bench/drawing/PhotoEditing.h"

#include "PhotoEditorKit/CropEditController.h"
#include "PhotoEditorKit/EditSession.h"
#include "bench/support/Bench.h"
#include "platform/filters/CIContext.h"
#include "platform/filters/CIImage.h"
#include "platform/foundation/Coder.h"
#include "platform/foundation/MainLoop.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "platform/layers/LayerDisplay.h"
#include "platform/ui/UIWindow.h"
#include "platform/vision/ObjectRemoval.h"

#include <QFile>
#include <QPainter>

#include <chrono>
#include <random>
#include <thread>

using namespace Qt::StringLiterals;

namespace {

// Of that many megapixels, with the grain that makes real photos hard to pack.
Ref<UIImage> photo(int megapixels) {
    // Sides of 4 to 3: 12 megapixels give 4000 by 3000, and 48 give 8000 by 6000.
    const int height = int(std::sqrt(megapixels * 1e6 * 0.75)), width = height * 4 / 3;
    QImage image(width, height, QImage::Format_RGB32);
    std::minstd_rand random;
    for (int y = 0; y < height; ++y) {
        // Writes whole rows of 32-bit pixels, which suits the RGB32 format and spares a call for
        // each of millions of pixels.
        auto* row = reinterpret_cast<QRgb*>(image.scanLine(y));
        for (int x = 0; x < width; ++x) {
            // Between 30 and 217 with the grain, so no channel overflows.
            const int light = int(120 + 90 * std::sin(x / 301.0) * std::cos(y / 407.0)) + int(random() % 8);
            row[x] = qRgb(light, light * 3 / 4 + int(random() % 6), y * 200 / height);
        }
    }
    return make<UIImage>(make<CGImage>(image));
}

// Sets eleven kinds to the same value and commits them once, at the end.
void adjustAll(EditSession& session) {
    using enum AdjustmentKind;
    for (const AdjustmentKind kind : {exposure, brilliance, highlights, shadows, contrast, brightness, blackPoint,
                                      saturation, vibrance, warmth, definition})
        session.setValue(kind, 20);
    session.commitLiveEdit();
}

// The resident memory of this process as Linux tells it. Of "VmRSS: 204800 kB" the label and the
// unit are cut off, and 204800 / 1024 gives 200. Without the file or the line it is 0.
double megabytesInUse() {
    QFile status(u"/proc/self/status"_s);
    if (!status.open(QFile::ReadOnly)) return 0;
    for (const QByteArray& line : status.readAll().split('\n'))
        if (line.startsWith("VmRSS:")) return line.mid(6).chopped(3).trimmed().toDouble() / 1024;
    return 0;
}

void measureMemory() {
    const double before = megabytesInUse();
    const auto session = make<EditSession>();
    session->load(photo(48));
    double most = 0;
    for (int step = 0; step < 10; ++step) {
        // A deep copy, so painting the grey square leaves the picture in the session alone. The
        // painter is gone by the end of its statement, before the pixels are moved on.
        QImage next = session->base()->pixels()->pixels().copy();
        QPainter(&next).fillRect(200 * step, 300 * step, 400, 400, Qt::gray);
        session->replaceBase(make<BasePicture>(make<CGImage>(std::move(next))));
        // A person looks at it for a while.
        for (int moment = 0; moment < 50; ++moment) {
            std::this_thread::sleep_for(std::chrono::milliseconds(20));
            // Work posted to the main loop gets its turn here, fifty times within about a second.
            MainLoop::runPosted();
        }
        // The peak over the steps. One picture of 48 megapixels takes 192 MB at four bytes a
        // pixel, so keeping all eleven unpacked would go far beyond the limit.
        most = std::max(most, megabytesInUse() - before);
    }
    report("memory for 48 megapixels and ten steps", most, 1000, "MB");
}

void measureCrop(EditSession& session, const std::function<double()>& finish) {
    const Ref<BasePicture>& source = session.cropSource();
    const auto crop = make<CropEditController>(source->size());
    crop->setPhoto(source->uiImage());
    const auto window = make<UIWindow>();
    window->setRootViewController(crop);
    window->layoutIfNeeded();
    LayerDisplay display;
    double degrees = 0, time = 0;
    const double frame = milliseconds(
        [&] {
            // A new angle in every run, so no frame can repeat the one before.
            crop->setStraighten(degrees += 0.3);
            window->layoutIfNeeded();
            display.update(snapshot(*window->layer()), time += 0.016, 2);
        },
        30);
    report("turning 12 megapixels under the frame of a crop", frame, 16, "ms");
    const double cut = milliseconds([&] { crop->renderCroppedImage(source->image()); });
    // Cut once more, this time for the session. The call of finish() has to come after it, since
    // it measures the session as it is at that moment.
    session.applyCrop(crop->renderCroppedImage(source->image()), crop->currentState());
    report("\"Done\" on 12 megapixels that are cropped", cut + finish(), 1000, "ms");
}

void measureRemoval() {
    const Ref<CGImage> whole = photo(12)->cgImage();
    const auto remove = [&](QSize thing) {
        // The mask has a quarter of the picture's width and height, 1000 by 750 here, so the thing
        // is divided by four as well: 200 by 200 becomes a white square of 50 by 50 on black.
        QImage mask(whole->width() / 4, whole->height() / 4, QImage::Format_Grayscale8);
        mask.fill(0);
        QPainter(&mask).fillRect(QRect({mask.width() / 3, mask.height() / 3}, thing / 4), Qt::white);
        const auto painted = make<CGImage>(mask);
        return milliseconds([&] { withoutObject(whole, painted); }, 5);
    };
    report("a spot of 200 × 200 leaves 12 megapixels", remove({200, 200}), 500, "ms");
    report("a thing of 1400 × 1100 leaves 12 megapixels", remove({1400, 1100}), 2000, "ms");
}

} // namespace

void measurePhotoEditing() {
    measureRemoval();
    measureMemory();
    const auto session = make<EditSession>();
    session->load(photo(12));
    session->setPreviewMaxDimension(1688);
    adjustAll(*session);
    const auto show = [&](const Ref<CIImage>& base) {
        return milliseconds([&] { CIContext().createCGImage(session->render(base), base->extent()); }, 15);
    };
    report("a slider's answer with eleven adjustments on", show(session->interactiveBase()), 16, "ms");
    std::printf("the same once it rests: %.1f ms\n", show(session->previewBase()));

    // Reads the session anew at each call: first only adjusted, then cropped, and last with a
    // replaced base.
    const auto finish = [&] {
        return milliseconds([&] {
            const FinishedEdit edit = session->finished();
            edit.painted();
            encodeJSON(edit.wholeState());
        });
    };
    report("\"Done\" on 12 megapixels", finish(), 1000, "ms");
    measureCrop(*session, finish);
    session->replaceBase(make<BasePicture>(photo(12)->cgImage()));
    report("\"Done\" on 12 megapixels that were cleaned", finish(), 1000, "ms");
}
