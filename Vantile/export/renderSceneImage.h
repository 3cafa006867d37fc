#pragma once

#include "Vantile/export/exportPage.h"

class CGImage;
class UIImage;

// A page at its beginning, in so many pixels.
Task<Ref<CGImage>> paintedPage(Ref<EditorModel> page, CGSize size);
// For lists, with so many pixels on its longer side: a film is seen at the moment at which it was left.
Task<Ref<UIImage>> paintedThumbnail(Ref<EditorModel> page, double side);

// In how many pixels `renderSceneImage` draws a page of that size: a small one is enlarged.
CGSize pictureSize(const EditorModel& page, CGSize wanted);
// `paintedPage` as a PNG file.
Task<ExportResult> renderSceneImage(Ref<EditorModel> page, CGSize size);
