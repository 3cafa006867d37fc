/*
 * Keeps what is painted behind a page and makes its large and small pictures. The ids are what
 * lasts; findModel gets the catalogue's model from them. When there is a gradient, it is painted
 * and the model's picture is not asked for. A tint can lie over either, and setting tintColor also
 * sets the flag that says whether it is on.
 */
#include "Vantile/items/Backdrop.h"

#include "Vantile/catalogue/model/BackgroundPackModel.h"
#include "Vantile/catalogue/model/ItemsManager.h"
#include "Vantile/items/PackMember.h"
#include "animated-image/ZqImage.h"
#include "gradients/Tinting.h"
#include "platform/foundation/Coder.h"
#include "platform/foundation/PlainFileName.h"

namespace {

Ref<UIImage> painted(const Gradient& gradient, CGSize size, const std::optional<Gradient>& tint) {
    return tinted(gradientImage(gradient.type, gradient.color, {{}, size}), tint);
}

} // namespace

Backdrop::Backdrop(const Ref<BackgroundModel>& background, const std::optional<Gradient>& gradient,
                   const std::optional<Gradient>& tintColor)
    : background(background)
    , packID(packIDOf(*background))
    , backgroundID(background->backgroundId)
    , gradient(gradient)
    , tintColor(tintColor) {
    tryToResolveModel();
}

void Backdrop::didInit() {
    // Clearing the colour turns the flag off just as setting one turns it on.
    tintColor.didSet([this] { tintIsEnabled = bool(tintColor); });
}

void Backdrop::findModel() {
    if (packID) {
        // A catalogue item of another kind is no background and leaves this empty.
        background = as<BackgroundModel>(ItemsManager::shared()->item(*packID, backgroundID));
    } else {
        // The id becomes part of file names.
        if (!plainFileName(backgroundID)) throw ItemManagerError(backgroundID);
        background = make<BackgroundModel>(backgroundID, backgroundID);
    }
}

QString Backdrop::identifier() const {
    return memberIdentifier(packID, backgroundID);
}

Ref<ItemModel> Backdrop::itemModel() const {
    return background.get();
}

Ref<UIImage> Backdrop::tintedImage(const std::optional<Gradient>& tint, bool applyTint) const {
    // Turning the tint off wins even over a colour passed in; after that the one passed in comes
    // before the backdrop's own.
    const std::optional<Gradient> color = !applyTint ? std::nullopt : tint ? tint : tintColor.get();
    if (gradient) return painted(*gradient.get(), {1080, 1920}, color);
    return background ? background->image(color) : nullptr;
}

Ref<UIImage> Backdrop::thumbnailImage(const std::optional<Gradient>& tint) const {
    // A fifth of the large picture on each side, so the proportions are the same.
    if (gradient) return painted(*gradient.get(), {216, 384}, tint ? tint : tintColor.get());
    // The backdrop's own tintColor is not passed on here, as it is for a gradient.
    return background ? background->thumbnail(tint) : nullptr;
}

Ref<Backdrop> Backdrop::copy() const {
    auto copy = make<Backdrop>(*this);
    // The tint's colour is not cleared, only switched off. snapshot() leaves the flag alone.
    copy->tintIsEnabled = false;
    copy->tryToResolveModel();
    return copy;
}

Ref<ItemIdentifiable> Backdrop::snapshot() {
    return make<Backdrop>(*this);
}

void Backdrop::members(Coder& c) {
    // The model is not among them, as findModel can get it again from the two ids.
    c.lenientNullable("packID", packID);
    c.required("backgroundID", backgroundID);
    c.required("gradient", gradient);
    c.required("tintColor", tintColor);
}
