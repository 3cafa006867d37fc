/*
 * Picks the toolbar by the type of the item in the preview. The preview has to be a
 * `PreviewContentView` for its item to be looked at; whatever matches no test gets the general
 * toolbar.
 */
#include "Vantile/toolbars/makeEditToolbar.h"

#include "Vantile/document/EditorModel.h"
#include "Vantile/items/Backdrop.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/ImageItem.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/rendering/PreviewContentView.h"
#include "Vantile/toolbars/BackdropToolbarController.h"
#include "Vantile/toolbars/FontsToolbarController.h"
#include "Vantile/toolbars/StickersToolbarController.h"

Ref<EditToolbarController> makeEditToolbar(const Ref<PreviewView>& previewView, ToolbarItems item, bool isOverVideo,
                                           const Ref<EditorModel>& page) {
    const auto element = as<PreviewContentView>(previewView);
    if (element && as<Font>(element->item())) return make<FontsToolbarController>(previewView, item, isOverVideo, page);
    if (element && (as<Sticker>(element->item()) || as<ImageItem>(element->item())))
        return make<StickersToolbarController>(previewView, item, isOverVideo, page);
    // A backdrop without a page falls through to the general toolbar, since this controller works
    // on the page alone and is not given the preview.
    if (element && page && as<Backdrop>(element->item())) return make<BackdropToolbarController>(page, item);
    return make<EditToolbarController>(previewView, item, isOverVideo, page);
}
