#pragma once

#include "platform/foundation/Object.h"

class EditorGroupModel;
class UIView;
struct CGRect;

// Shadows and places of masks are stored for a group that is so many times as large as on the canvas.
constexpr double groupContentScale = 5;

// A group apart from the canvas, for films and pictures, looks as it does there. Its elements are still to be added.
struct GroupExport {
    Ref<UIView> view;
    Ref<UIView> contents;
};

// The frame is that on the canvas in the points of the picture, which is larger than the canvas by `canvasScale`.
GroupExport exportView(const EditorGroupModel& group, const CGRect& frame, double canvasScale);
