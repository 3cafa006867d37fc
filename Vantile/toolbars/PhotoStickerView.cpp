#include "Vantile/toolbars/PhotoStickerView.h"

#include "OrvaneKit/Controllers.h"
#include "PhotoEditorKit/photoEditorText.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/imports/PhotoPicker.h"
#include "Vantile/imports/StickerURL.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/toolbars/RoundCornerImageView.h"
#include "Vantile/toolbars/openPhotoEditor.h"
#include "platform/declarative/UIHostingController.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UIMenu.h"

#include <algorithm>

namespace {

constexpr double margin = 16, gap = 12;

struct Fit {
    UIViewContentMode mode;
    const char* title;
    const char* symbol;
};
constexpr Fit fits[] = {
    {UIViewContentMode::scaleAspectFill, "viewer.save_image_aspect", "rectangle.portrait.arrowtriangle.2.inward"},
    {UIViewContentMode::center, "viewer.recenter_image", "rectangle.inset.filled"},
};

Ref<UIImage> symbol(const Fit& fit) {
    return UIImage::system(QString::fromLatin1(fit.symbol));
}
QString title(const Fit& fit) {
    return localized(QString::fromLatin1(fit.title));
}

} // namespace

PhotoStickerView::PhotoStickerView()
    : ToolbarView(CGRect(0, 0, 100, 100))
    , imageView(make<RoundCornerImageView>())
    , editButton(make<UIButton>(UIButtonConfiguration::quiet().small()))
    , aspectButton(make<UIButton>(UIButtonConfiguration::quiet().small()))
    , adjustButton(make<UIButton>(UIButtonConfiguration::quiet().small())) {
    editButton->setTitle(localized(QStringLiteral("smallToolbarAsset")));
    editButton->setImage(UIImage::system(QStringLiteral("photo.badge.plus")));
    editButton->on(UIControlEvents::touchUpInside, weakly(this, [](PhotoStickerView& self) { self.replacePhoto(); }));
    adjustButton->setImage(UIImage::system(QStringLiteral("slider.horizontal.3")));
    adjustButton->setTitle(photoEditorText(QStringLiteral("Adjust")));
    adjustButton->on(UIControlEvents::touchUpInside, weakly(this, [](PhotoStickerView& self) { self.adjustPhoto(); }));
    for (const Ref<UIView>& view : std::initializer_list<Ref<UIView>>{imageView, editButton, aspectButton, adjustButton})
        addSubview(view);
    refreshAspectMenu();
}

void PhotoStickerView::setModel(const Ref<ModelPlaceble>& next) {
    ToolbarView::setModel(next);
    const auto element = as<EditorPreviewModel>(next);
    const auto photo = element ? as<TransformableItem>(element->item.get()) : nullptr;
    const auto sticker = as<Sticker>(photo);
    previousID = sticker ? sticker->assetID : std::nullopt;
    mode = photo ? photo->contentMode.get() : UIViewContentMode::center;
    imageView->setImage(photo ? photo->editedImage() : nullptr);
    aspectButton->setHidden(!sticker);
    adjustButton->setHidden(!element || !canOpenPhotoEditor(*element));
    refreshAspectMenu();
}

void PhotoStickerView::refreshAspectMenu() {
    const Fit& chosen = mode == fits[0].mode ? fits[0] : fits[1];
    aspectButton->setTitle(title(chosen));
    aspectButton->setImage(symbol(chosen));
    UIMenuElements choices;
    for (const Fit& fit : fits) {
        const auto choice = make<UIAction>(title(fit), symbol(fit), weakly(this, [next = fit.mode](auto& self) {
                                               self.mode = next;
                                               self.refreshAspectMenu();
                                               if (self.modeChanged) self.modeChanged(next);
                                           }));
        choice->isOn = &fit == &chosen;
        choices.push_back(choice);
    }
    aspectButton->setMenu(make<UIMenu>(localized(QStringLiteral("viewer.aspect_change_title")), nullptr, choices));
    setNeedsLayout();
}

void PhotoStickerView::replacePhoto() {
    if (replacement) return replacement();
    const Ref<UIViewController> top = topController();
    if (!top) return;
    PhotoPicker picker{.maxCount = 1, .filter = PHPickerFilter::images};
    if (previousID) picker.preselectedAssetIdentifiers = {*previousID};
    picker.assetsPicked = weakly(this, [](PhotoStickerView& self, const std::vector<PickedAsset>& assets) {
        if (assets.empty() || assets.front().isVideo || !self.imageChanged) return;
        const PickedAsset& photo = assets.front();
        if (self.previousID && photo.id == self.previousID) return;
        self.imageChanged(PhotoStickerURL(photo));
    });
    top->present(make<UIHostingController>(picker), true);
}

void PhotoStickerView::adjustPhoto() {
    const auto element = as<EditorPreviewModel>(model());
    if (element)
        openPhotoEditor(element, PhotoEditorViewController::LaunchMode::adjust,
                        weakly(this, [](PhotoStickerView& self) { self.setModel(self.model()); }));
}

void PhotoStickerView::layoutSubviews() {
    const CGRect room = bounds().inset(safeAreaInsets()).insetBy(margin, margin);
    std::vector<Ref<UIButton>> row{editButton, aspectButton, adjustButton};
    std::erase_if(row, [](const auto& button) { return button->isHidden(); });
    double width = -gap;
    for (const auto& button : row)
        width += button->intrinsicContentSize().width + gap;

    const double height = editButton->intrinsicContentSize().height, top = room.maxY() - height;
    double left = room.midX() - width / 2;
    for (const auto& button : row) {
        button->setFrame({left, top, button->intrinsicContentSize().width, height});
        left += button->frame().width() + gap;
    }
    imageView->setFrame({room.minX(), room.minY(), room.width(), std::max(0.0, top - margin - room.minY())});
}
