/*
 * Works out how large a page may be exported and sets its canvas to that size. improveQuality asks
 * canImproveQuality first, so a page that is already large enough stays unchanged.
 */
#include "Vantile/export/ExportQuality.h"

#include "Vantile/document/CanvasType.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/export/exportType.h"
#include "platform/foundation/ProcessInfo.h"

#include <algorithm>

CGSize largestRenderSize(const EditorModel& page) {
    constexpr double ofPicture = 4096, ofFilm = 3840, ofFilmInLittleMemory = 2560;
    constexpr std::int64_t littleMemory = 3LL << 30;
    const bool isFilm = exportType(page) == ExportType::video;
    const bool hasMemory = ProcessInfo::processInfo().physicalMemory() > littleMemory;
    const double side = !isFilm ? ofPicture : hasMemory ? ofFilm : ofFilmInLittleMemory;
    const double ratio = page.aspectRatio();
    // The longer side gets the full length: with 4096 and a ratio of 0.5 this gives 2048 by 4096.
    return {std::min(side * ratio, side), std::min(side / ratio, side)};
}

bool canImproveQuality(const EditorModel& page) {
    const CGSize now = page.renderSize(), largest = largestRenderSize(page);
    // One pixel of tolerance, so that rounding doesn't count as room for improvement.
    return now.width + 1 < largest.width || now.height + 1 < largest.height;
}

void improveQuality(EditorModel& page) {
    if (canImproveQuality(page)) page.restoreCanvas(CanvasType::canvasCustom, largestRenderSize(page));
}
