#pragma once

#include "platform/foundation/Object.h"

class EditorModel;
class QTemporaryDir;
struct Page;

// The same page as people make it: the clip as its background, and photos that arrive, move and leave. The folder holds
// "clip.mov" and gets the pictures.
Ref<EditorModel> makeStory(const Page& page, const QTemporaryDir& folder);
