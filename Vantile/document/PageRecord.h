#pragma once

#include "Vantile/document/CanvasType.h"
#include "platform/foundation/Object.h"
#include "platform/foundation/Value.h"
#include "platform/graphics/Geometry.h"

#include <vector>

class Coder;
class EditorGroupModel;
class EditorPreviewModel;
class VideoItem;

// What the file of a project says about one page. Nobody else has its objects, so any thread may write it:
//
//     queue.async([record = page->record()] { write(encodeJSON(record)); });
struct PageRecord {
    CanvasType canvasType = CanvasType::canvas9x16;
    double originalRatio = 1;
    CGSize customCanvasSize{1080, 1920};
    CGRect editorFrame;
    Ref<EditorGroupModel> rootGroup;
    Ref<EditorPreviewModel> backdropModel;
    Ref<EditorPreviewModel> backgroundPreview;
    // What stands in their places but cannot be read. It is written back until there is something else.
    Value unreadableBackdrop;
    Value unreadableBackground;
    std::vector<Ref<EditorPreviewModel>> previewModels;
    std::vector<Ref<VideoItem>> videoClips;
    QString pageID;
    double currentTimeSeconds = 0;

    void fields(Coder& c);
};
