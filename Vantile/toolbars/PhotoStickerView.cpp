#include "Vantile/toolbars/PhotoStickerView.h"

#include "OrvaneKit/Controllers.h"
#include "PellamFoundation/Images.h"
#include "PellamFoundation/Rects.h"
#include "PhotoEditorKit/photoEditorText.h"
#include "RemoveBG/BackgroundRemover.h"
#include "Vantile/canvas/StickerView.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/imports/PageMedia.h"
#include "Vantile/imports/PhotoPicker.h"
#include "Vantile/imports/StickerURL.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/toolbars/RoundCornerImageView.h"
#include "Vantile/toolbars/openBackgroundRemoval.h"
#include "Vantile/toolbars/openPhotoEditor.h"
#include "platform/declarative/UIHostingController.h"
#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UIMenu.h"
#include "platform/ui/UIScreen.h"
#include "platform/vision/SubjectMask.h"

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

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

// Small, since it is only shown as large as the panel. But the whole photo is asked, as it is when somebody cuts it out:
// near the limit, a small copy has another answer. Nothing when nothing stands out.
Ref<UIImage> subjectOf(const Ref<UIImage>& photo) {
    constexpr double side = 800;
    try {
        Ref<UIImage> subject;
        BackgroundRemover::removeBackground(photo, [&](const Ref<UIImage>& mask, const Ref<MLMultiArray>&) {
            const Ref<UIImage> small =
                resizedImage(photo, {side, side}, ResizeMode::fitInside, CGInterpolationQuality::medium);
            subject = make<UIImage>(cutOut(small->cgImage(), mask->cgImage()));
        });
        return subject;
    } catch (const std::exception&) {
        return nullptr;
    }
}

} // namespace

PhotoStickerView::PhotoStickerView()
    : ToolbarView(CGRect(0, 0, 100, 100))
    , imageView(make<RoundCornerImageView>())
    , editButton(make<UIButton>(UIButtonConfiguration::quiet().small()))
    , aspectButton(make<UIButton>(UIButtonConfiguration::quiet().small()))
    , adjustButton(make<UIButton>(UIButtonConfiguration::quiet().small()))
    , removeBGButton(make<UIButton>(UIButtonConfiguration::quiet().small())) {
    editButton->setTitle(localized("viewer.change_asset"));
    editButton->setImage(UIImage::system(u"photo.badge.plus"_s));
    editButton->on(UIControlEvents::touchUpInside, weakly(this, [](PhotoStickerView& self) { self.replacePhoto(); }));
    adjustButton->setImage(UIImage::system(u"slider.horizontal.3"_s));
    adjustButton->setTitle(photoEditorText(u"Adjust"_s));
    adjustButton->on(UIControlEvents::touchUpInside, weakly(this, [](PhotoStickerView& self) { self.adjustPhoto(); }));
    removeBGButton->setImage(UIImage::system(u"wand.and.stars"_s));
    removeBGButton->setTitle(localized("smallToolbarRemoveBG"));
    removeBGButton->on(UIControlEvents::touchUpInside,
                       weakly(this, [](PhotoStickerView& self) { self.removeBackground(); }));
    for (const Ref<UIView>& view :
         std::initializer_list<Ref<UIView>>{imageView, editButton, aspectButton, adjustButton, removeBGButton})
        addSubview(view);
    refreshAspectMenu();
}

PhotoStickerView::~PhotoStickerView() {
    search.cancel();
    cutting.cancel();
}

void PhotoStickerView::setModel(const Ref<ModelPlaceble>& next) {
    ToolbarView::setModel(next);
    const auto element = as<EditorPreviewModel>(next);
    // A step of undo brings another item.
    items = element ? element->item.publisher()
                          .dropFirst()
                          .receive(DispatchQueue::main())
                          .sink(weakly(this, [](PhotoStickerView& self, const auto&) { self.showPhoto(); }))
                    : Token();
    showPhoto();
}

void PhotoStickerView::showPhoto() {
    const auto element = as<EditorPreviewModel>(model());
    const auto photo = element ? as<TransformableItem>(element->item.get()) : nullptr;
    const auto sticker = as<Sticker>(photo);
    changes.clear();
    // The file comes after its name.
    const auto show = [this] {
        DispatchQueue::main().async(weakly(this, [](PhotoStickerView& self) { self.showPhoto(); }));
    };
    if (sticker) changes.add(sticker->imageName.afterChange(show));
    if (photo) changes.add(photo->photoEditState.afterChange(show));
    mode = photo ? photo->contentMode.get() : UIViewContentMode::center;
    showPicture(photo);
    aspectButton->setHidden(!sticker);
    adjustButton->setHidden(!element || !canOpenPhotoEditor(*element));
    removeBGButton->setHidden(adjustButton->isHidden());
    refreshAspectMenu();
    detectSubject();
}

// A crop is cut out of the whole photo, which takes a moment.
void PhotoStickerView::showPicture(const Ref<TransformableItem>& photo) {
    cutting.cancel();
    const bool isQuick = !photo || !photo->cropIsEnabled || photo->hasWholeImage();
    if (isQuick) return imageView->setImage(photo ? photo->editedImage() : nullptr);
    cutting = Task<>::start([weak = Weak<PhotoStickerView>(this), photo]() -> Task<> {
        const auto copy = as<TransformableItem>(photo->snapshot());
        const Ref<UIImage> picture = co_await onPool([copy] { return copy->editedImage(); });
        const auto self = weak.lock();
        if (!self || Task<>::isCancelled()) co_return;
        self->imageView->setImage(picture);
        // Its place goes by its shape.
        self->setNeedsLayout();
        self->detectSubject();
    });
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
    aspectButton->setMenu(make<UIMenu>(localized("viewer.aspect_change_title"), nullptr, choices));
    setNeedsLayout();
}

void PhotoStickerView::replacePhoto() {
    UIView::animate(0.5, [&] { hideSubject(); });
    if (replacement) return replacement();
    const Ref<UIViewController> top = topController();
    if (!top) return;
    PhotoPicker picker{.maxCount = 1, .filter = PHPickerFilter::images};
    const auto element = as<EditorPreviewModel>(model());
    const auto sticker = element ? as<Sticker>(element->item.get()) : nullptr;
    if (sticker && sticker->assetID) picker.preselectedAssetIdentifiers = {*sticker->assetID};
    picker.assetsPicked = weakly(this, [](PhotoStickerView& self, const std::vector<PickedAsset>& assets) {
        if (assets.empty() || assets.front().isVideo || !self.imageChanged) return;
        const auto element = as<EditorPreviewModel>(self.model());
        if (!element || !isSame(assets.front(), element->item)) self.imageChanged(StickerURL::of(assets.front()));
    });
    top->present(make<UIHostingController>(picker), true);
}

void PhotoStickerView::adjustPhoto() {
    const auto element = as<EditorPreviewModel>(model());
    if (element)
        openPhotoEditor(element, PhotoEditorViewController::LaunchMode::adjust,
                        weakly(this, [](PhotoStickerView& self) { self.showPhoto(); }));
}

void PhotoStickerView::removeBackground() {
    UIView::animate(0.5, [&] { hideSubject(); });
    if (const auto element = as<EditorPreviewModel>(model()))
        openBackgroundRemoval(element, weakly(this, [](PhotoStickerView& self) { self.showPhoto(); }));
}

// The subject

void PhotoStickerView::detectSubject() {
    constexpr double pause = 0.5;
    search.cancel();
    hideSubject();
    const Ref<UIImage> photo = imageView->image();
    const auto element = as<EditorPreviewModel>(model());
    const auto item = element ? as<TransformableItem>(element->item.get()) : nullptr;
    // What was cut out is nothing but the subject.
    if (!photo || removeBGButton->isHidden() || (item && item->sourceOfCutout())) return;
    search = Task<>::start([weak = Weak<PhotoStickerView>(this), photo]() -> Task<> {
        co_await Task<>::sleep(pause);
        const Ref<UIImage> subject = co_await onPool([photo] { return subjectOf(photo); });
        const auto self = weak.lock();
        if (self && subject && !Task<>::isCancelled()) self->showSubject(subject);
    });
}

void PhotoStickerView::showSubject(const Ref<UIImage>& subject) {
    const CGRect place = fittedInto(imageView->frame(), subject->size().width / subject->size().height);
    stickerView = make<StickerView>(subject, place, false);
    stickerView->setUserInteractionEnabled(false);
    insertSubviewAbove(stickerView, *imageView);
    stickerView->setPeeled(true);
    UIView::animate(0.5, [&] { imageView->setAlpha(0.5); });
    setButtonColor(UIColor::named(u"systemYellow"_s));
}

void PhotoStickerView::hideSubject() {
    if (const auto shown = std::exchange(stickerView, nullptr)) shown->removeFromSuperview();
    imageView->setAlpha(1);
    setButtonColor(UIButtonConfiguration::quiet().foregroundColor);
}

void PhotoStickerView::setButtonColor(const UIColor& color) {
    UIButtonConfiguration look = *removeBGButton->configuration();
    look.foregroundColor = color;
    removeBGButton->setConfiguration(look);
}

void PhotoStickerView::layoutSubviews() {
    UIScreen::main().isWide() ? layOutBeside() : layOutBelow();
    if (!stickerView) return;
    const CGRect place = imageView->frame(), sticker = stickerView->bounds();
    const double scale = std::min(place.height() / sticker.height(), place.width() / sticker.width());
    stickerView->setCenter(::center(place));
    stickerView->setTransform(CGAffineTransform::scale(scale, scale));
}

// The photo as large as it gets, and all that can be done with it in two columns below.
void PhotoStickerView::layOutBeside() {
    constexpr double buttonHeight = 40;
    const CGRect room = bounds().inset(safeAreaInsets()).inset({gap, margin, margin, margin});
    std::vector<Ref<UIButton>> buttons{editButton, adjustButton, removeBGButton, aspectButton};
    std::erase_if(buttons, [](const auto& button) { return button->isHidden(); });
    const double lines = std::ceil(double(buttons.size()) / 2), width = (room.width() - gap) / 2;
    const double left = std::max(room.height() - lines * (buttonHeight + gap), 0.0);
    const double ratio = imageView->image() ? aspectRatio(imageView->image()) : 1;
    const CGSize photo = aspectFitRect({0, 0, room.width(), left}, ratio).size;
    imageView->setFrame({room.midX() - photo.width / 2, room.minY(), photo.width, photo.height});
    for (std::size_t i = 0; i < buttons.size(); ++i)
        buttons[i]->setFrame({room.minX() + double(i % 2) * (width + gap),
                              imageView->frame().maxY() + gap + double(i / 2) * (buttonHeight + gap), width,
                              buttonHeight});
}

void PhotoStickerView::layOutBelow() {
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
    // On the picture, at its foot.
    const CGSize size = removeBGButton->intrinsicContentSize();
    removeBGButton->setFrame(
        {room.midX() - size.width / 2, imageView->frame().maxY() - gap - size.height, size.width, size.height});
}
