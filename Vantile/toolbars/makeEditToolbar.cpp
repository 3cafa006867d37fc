#include "Vantile/toolbars/makeEditToolbar.h"

#include "Vantile/items/Font.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/rendering/PreviewContentView.h"
#include "Vantile/toolbars/FontsToolbarController.h"
#include "Vantile/toolbars/StickersToolbarController.h"

Ref<EditToolbarController> makeEditToolbar(const Ref<PreviewView>& previewView, ToolbarItems item, bool isOverVideo) {
    const auto element = as<PreviewContentView>(previewView);
    if (element && as<Font>(element->item())) return make<FontsToolbarController>(previewView, item, isOverVideo);
    if (element && as<Sticker>(element->item())) return make<StickersToolbarController>(previewView, item, isOverVideo);
    return make<EditToolbarController>(previewView, item, isOverVideo);
}
