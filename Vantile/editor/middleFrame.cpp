/*
 * Fits the shape into the box with the page height as unit, then divides by the width to get
 * fractions.
 */
#include "Vantile/editor/middleFrame.h"

#include "PellamFoundation/Rects.h"
#include "Vantile/document/EditorModel.h"

CGRect middleFrame(const EditorModel& page, double aspectRatio, double part) {
    const CGRect all(0, 0, page.aspectRatio(), 1);
    const CGRect fitting = aspectFitRect({0, 0, all.width() * part, part}, aspectRatio);
    return scaled(centered(fitting, center(all)), 1 / all.width(), 1);
}
