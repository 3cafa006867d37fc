#pragma once

#include "Vantile/rendering/PreviewContentView.h"

// How an item is focused; the bits add up.
namespace FocusInfoOptions {
constexpr unsigned inGesture = 1, selected = 2, editing = 4;
// Whatever is touched, this item is meant.
constexpr unsigned pinned = 8;
// The gesture comes from a wheel, for which nothing has to make way.
constexpr unsigned byWheel = 16;
} // namespace FocusInfoOptions

// The item of a canvas with which the person is busy, if any.
struct EditorFocusPreviewInfo {
    unsigned status = 0;
    Ref<PreviewView> preview;
    // Stands over the canvas in place of the item while that is typed.
    Ref<PreviewContentView> template_;

    bool operator==(const EditorFocusPreviewInfo&) const = default;
};
