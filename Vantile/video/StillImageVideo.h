#pragma once

#include "platform/foundation/Object.h"
#include "platform/foundation/Task.h"

#include <QSize>
#include <QUrl>

class CGImage;
class UIImage;

// A photo among the clips of a page is a film that stands still.

// Even, as films need it, and on no side longer than that. Never larger than the photo, but for rounding.
QSize evenPixelSize(const UIImage& image, int maxSide);

// Stretched to that size, on black.
Ref<CGImage> renderOpaqueImage(const Ref<UIImage>& image, QSize size);

// The film of a picture whose sides are even, in place of what is at the address. Waits for the end and throws what
// went wrong; there is no file then.
void writeStillImageVideo(const Ref<CGImage>& image, double duration, int framesPerSecond, const QUrl& url);
// The same on the pool, for a tenth of a second at least.
Task<> writeStillImageVideoAsync(Ref<CGImage> image, double duration, int framesPerSecond, QUrl url);
