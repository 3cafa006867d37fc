#pragma once

#include "Vantile/export/exportPage.h"

class CGImage;

// A page at its beginning, in so many pixels.
Task<Ref<CGImage>> paintedPage(Ref<EditorModel> page, CGSize size);

// The same as a PNG file. A page that is small is enlarged.
Task<ExportResult> renderSceneImage(Ref<EditorModel> page, CGSize size);
