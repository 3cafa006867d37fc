#include "Vantile/toolbars/BackdropToolbarController.h"

#include "PellamComponents/ToastView.h"
#include "Vantile/catalogue/model/BackgroundPackModel.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/Backdrop.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/items/VideoItem.h"
#include "Vantile/toolbars/BackdropsView.h"
#include "Vantile/toolbars/ColorPickerView.h"
#include "platform/foundation/Analytics.h"
#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

// Whether nothing behind it can be seen.
bool fillsPage(const EditorPreviewModel& photo) {
    constexpr double hair = 1e-3;
    const ItemAdditionalInfo& settings = *photo.additionalInfo.get();
    const auto picture = as<TransformableItem>(photo.item.get());
    const CGRect frame = photo.normFrame->insetBy(-hair, -hair);
    return photo.transform->isIdentity() && frame.contains({0, 0}) && frame.contains({1, 1}) && settings.alpha == 1 &&
           !settings.isHidden && !settings.mask.get() && !(picture && picture->sourceOfCutout());
}

} // namespace

BackdropToolbarController::BackdropToolbarController(const Ref<EditorModel>& page, ToolbarItems item)
    : EditToolbarController(nullptr, item, false)
    , page(page) {}

BackdropToolbarController::~BackdropToolbarController() = default;

void BackdropToolbarController::didInit() {
    EditToolbarController::didInit();
    setPage(page);
}

void BackdropToolbarController::setPage(const Ref<EditorModel>& next) {
    page = next;
    elements = page->backdropModel.publisher()
                   .dropFirst()
                   .receive(DispatchQueue::main())
                   .sink(weakly(this, [](BackdropToolbarController& self, const auto&) { self.elementChanged(); }));
    elementChanged();
}

Ref<EditorPreviewModel> BackdropToolbarController::model() const {
    return page->backdropModel;
}

Ref<Backdrop> BackdropToolbarController::backdrop() const {
    const Ref<EditorPreviewModel> element = model();
    return element ? as<Backdrop>(element->item.get()) : nullptr;
}

// Without a backdrop there is nothing to colour or to blur.
void BackdropToolbarController::setupControls() {
    setAvailableControls(model() ? backdropControls() : std::vector{ToolbarItems::backdrops});
}

void BackdropToolbarController::elementChanged() {
    const Ref<EditorPreviewModel> element = model();
    items = element
                ? element->item.publisher()
                      .dropFirst()
                      .receive(DispatchQueue::main())
                      .sink(weakly(this, [](BackdropToolbarController& self, const auto&) { self.backdropChanged(); }))
                : Token();
    // They hold the settings of the former one.
    for (const ToolbarItems effect : {ToolbarItems::blur, ToolbarItems::noise, ToolbarItems::filter})
        forgetPanel(effect);
    backdropChanged();
    if (!isViewLoaded()) return;
    setupControls();
    if (currentControl() != ToolbarItems::backdrops)
        setCurrentControl(element ? currentControl().get() : ToolbarItems::backdrops);
}

void BackdropToolbarController::backdropChanged() {
    const Ref<Backdrop> shown = backdrop();
    if (backdropsView) {
        const Ref<Backdrop> former = backdropsView->selectedBackground();
        backdropsView->setSelectedBackground(shown);
        backdropsView->selectCurrentItem();
        // After undo the pack has its former colour again.
        if (former && shown && former->itemModel() == shown->itemModel() &&
            former->tintColor.get() != shown->tintColor.get())
            backdropsView->collectionView->reloadData();
    }
    if (colorView) colorView->setCurrentColor(shown ? shown->tintColor.get() : std::nullopt);
}

Ref<ToolbarView> BackdropToolbarController::makePanel(ToolbarItems item) {
    switch (item) {
    case ToolbarItems::backdrops:
        return makeBackdrops();
    case ToolbarItems::color:
        return makeColor();
    default:
        return EditToolbarController::makePanel(item);
    }
}

Ref<ToolbarView> BackdropToolbarController::makeBackdrops() {
    backdropsView = make<BackdropsView>();
    backdropsView->backgroundChanged =
        weakly(this, [](BackdropToolbarController& self, const Ref<Backdrop>& chosen) { self.setBackdrop(chosen); });
    backdropsView->searchActivated = weakly(this, [](BackdropToolbarController& self, bool isActive) {
        reportEvent(u"Search"_s, {{"Used", u"Backdrop"_s}});
        if (isActive) self.growToFullHeight();
    });
    backdropChanged();
    return backdropsView;
}

void BackdropToolbarController::setBackdrop(const Ref<Backdrop>& next) {
    const Ref<EditorPreviewModel> element = model(), photo = page->backgroundModel;
    // Clips of a film may have been made smaller, each by itself.
    const bool isSeenBeside = std::ranges::any_of(page->videoClips, [](const Ref<VideoItem>& clip) {
        return clip->placementNormFrame || clip->placementTransform;
    });
    if (next && photo && !isSeenBeside && fillsPage(*photo))
        showToast(localized("viewer.backdrop_covered"), localized("viewer.backdrop_covered_why"));
    if (element && next) {
        // The page fits it by its picture.
        return change([&] {
            element->item = next;
            element->regenerateImage(next, false);
            page->fitBackdrop(page->aspectRatio());
        });
    }
    if (!next) return element ? page->setBackdropModel(nullptr) : void();
    const auto first = make<EditorPreviewModel>(next, make<ItemAdditionalInfo>(), CATransform3D(), CGRect(0, 0, 1, 1));
    first->regenerateImage(nullptr, false);
    page->setBackdropModel(first);
}

Ref<ToolbarView> BackdropToolbarController::makeColor() {
    colorView = make<ColorPickerView>();
    colorView->fontSupportsBlendmode = true;
    colorView->preview = [weak = Weak<BackdropToolbarController>(this)](const Gradient& color) {
        const Ref<BackdropToolbarController> self = weak.lock();
        const Ref<Backdrop> shown = self ? self->backdrop() : nullptr;
        return shown ? shown->thumbnailImage(color) : nullptr;
    };
    colorView->chosen =
        weakly(this, [](BackdropToolbarController& self, const std::optional<Gradient>& tint) { self.setTint(tint); });
    backdropChanged();
    return colorView;
}

void BackdropToolbarController::setTint(const std::optional<Gradient>& tint) {
    const Ref<Backdrop> tinted = backdrop();
    if (!tinted) return;
    change([&] { tinted->tintColor = tint; });
    const Ref<BackgroundModel> background = tinted->background;
    const Ref<BackgroundPackModel> pack = background ? background->pack.lock() : nullptr;
    if (!pack) return;
    // The whole pack shows it from now on.
    pack->saveTintColor(tint);
    if (backdropsView) backdropsView->collectionView->reloadData();
}
