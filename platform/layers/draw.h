#pragma once

#include "platform/layers/LayerTree.h"

#include <functional>
#include <map>

class CGContext;
struct Bitmap;
class QImage;

// Contents for the layers that bear these slot names.
using Slots = std::map<QString, Ref<CGImage>>;

// Draws what the tree looks like at a time: the one function behind the window, thumbnails, touches, pictures and
// films. The same arguments always give the same pixels, on any thread.
//
// `region` is a part of the root's bounds; its top left corner comes to that of the target, which must be premultiplied
// ARGB and is replaced there. `scale` is the number of pixels of a point. `time` is that of the parent of the root.
// Where the root lies, and how it would mix with others there, does not matter; its mask, clip and shadow do.
void draw(const LayerTree& tree, double time, QImage& target, double scale, const CGRect& region,
          const Slots& slots = {});

// The same tree over a picture that already has its place in the target, as a film has in an encoder: only what lies in
// front of it is painted. `read` fills a part with the picture, `write` gets it when it is done. False, and nothing
// done, where the picture is not behind everything, pixel for pixel.
bool drawInFront(const LayerTree& tree, double time, double scale, const CGRect& region, const QString& slot,
                 const Ref<CGImage>& picture, const std::function<void(Bitmap& part)>& read,
                 const std::function<void(const Bitmap& part)>& write);

// The part of a region in which anything may show then, in whole pixels.
CGRect shownPart(const LayerTree& tree, double time, double scale, const CGRect& region);

// Puts the flattened tree into a context, with its blend mode, alpha and clip. The points of the root's bounds are
// those of the context.
void render(const LayerTree& tree, CGContext& context, double time = 0);

// How much the tree covers a point of the root's bounds, 0…1. Glass counts as covering.
double alpha(const LayerTree& tree, double time, CGPoint point);
