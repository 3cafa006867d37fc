#pragma once

#include "platform/foundation/Object.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/Geometry.h"

#include <functional>
#include <optional>

class CALayer;
class EditorGroupModel;
class EditorModel;
class EditorPreviewModel;
class ItemAdditionalInfo;
class ItemIdentifiable;
class UIImage;
class UIView;
struct CGRect;
struct CGSize;

// Elements apart from the canvas, for films and pictures: they look the same there, but as sharp as their files allow.
// Main loop.

struct ElementPicture {
    Ref<UIImage> image;
    // As the settings ask for it.
    Ref<CGImage> outline;
    // Of the picture that is drawn for the canvas, where this one was drawn larger.
    std::optional<CGSize> sizeOnCanvas = {};
};

// The element in a picture that is so many times as large as the usual page. The frame is that on the canvas in the
// pixels of the picture, grown by the scale of the element's transform. Drawn at a time of the page, the view shows the
// element as it is then.
// Without a picture of it, one is made here.
Ref<UIView> exportView(const Ref<EditorPreviewModel>& element, const CGRect& frame, double pageScale,
                       const ElementPicture& picture = {});

// Letters and lines, which are drawn anew at any size.
bool isDrawn(const ItemIdentifiable& item);
// Makes the picture for that on any thread, sharp enough to be shown `pixels` wide, if its file is. Nothing where it is
// there already: photos that have to be read, large letters, filters and outlines would hold up the main loop.
std::function<ElementPicture()> exportPicture(const EditorPreviewModel& element, double pixels);

// A group, whose elements are still to be added to the second view. The frame is as above, without the transform.
struct GroupExport {
    Ref<UIView> view;
    Ref<UIView> contents;
};
GroupExport exportView(const EditorGroupModel& group, const CGRect& frame, double pageScale);

// The film behind a page, which fills it. Its pictures are handed to the second layer.
struct FilmView {
    Ref<UIView> view;
    Ref<CALayer> pictures;
};
FilmView exportFilm(const EditorModel& page, CGSize size, double pageScale);

// Only the element itself, upright and as large as its picture. What can be drawn at any size is sharp enough to be
// shown `pixels` wide.
Ref<UIView> makeStandaloneImageView(const Ref<EditorPreviewModel>& element, double pixels = 0,
                                    const ElementPicture& picture = {});

// What is seen of such a view: with its outline and its shadow, however far they reach.
CGRect seenPart(const UIView& view, const ItemAdditionalInfo& settings);
