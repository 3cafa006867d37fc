#include "Vantile/canvas/PreviewTextContainerView.h"

#include "Vantile/canvas/PreviewImageTextView.h"
#include "Vantile/catalogue/model/ImageFontModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "platform/foundation/Clock.h"
#include "platform/layers/draw.h"

#include <algorithm>
#include <utility>

PreviewTextContainerView::PreviewTextContainerView(const Ref<EditorPreviewModel>& model, bool manuallyChanged)
    : PreviewContentView(model, true)
    , manuallyChanged(manuallyChanged) {}

PreviewTextContainerView::~PreviewTextContainerView() = default;

Ref<Font> PreviewTextContainerView::font() const {
    return as<Font>(item());
}

bool PreviewTextContainerView::hasPictureLetters() const {
    return font()->font && font()->font->isImageFont();
}

void PreviewTextContainerView::rebuildContent(const Ref<ItemIdentifiable>&) {
    const Ref<PreviewCalligraphyTextView> former = inner;
    if (former) former->removeFromSuperview();
    inner = hasPictureLetters() ? make<PreviewImageTextView>(model) : make<PreviewCalligraphyTextView>(model, false);
    if (manuallyChanged) inner->minimumScale = 10;
    inner->transformLayer = layer();
    inner->setFrame(bounds());
    inner->setAutoresizingMask(UIViewAutoresizing::flexibleSize);
    addSubview(inner);
    inner->setShowOutline(true);
    if (former && isNew) inner->textView->takeHistory(*former->textView);
}

// The view of the text follows the settings itself.
void PreviewTextContainerView::bindModel() {
    const auto taking = [model = model](const Ref<ItemIdentifiable>& item) {
        return [model, item] { model->item = item; };
    };
    const Ref<ItemAdditionalInfo> settings = model->additionalInfo;
    const auto sizing = [settings](double size, bool isAutomatic) {
        return [=] {
            settings->fontSize = size;
            settings->automaticFontSize = isAutomatic;
        };
    };
    const auto addSize = [this, settings, sizing](double size, bool isAutomatic) {
        if (!isNew || (size == settings->fontSize && isAutomatic == settings->automaticFontSize)) return;
        inner->textView->addStep(sizing(settings->fontSize, settings->automaticFontSize), sizing(size, isAutomatic),
                                 true);
    };
    looks.add(model->item.sink([this, taking](const Ref<ItemIdentifiable>& next) {
        if (isNew) inner->textView->addStep(taking(model->item), taking(next));
    }));
    looks.add(settings->fontSize.sink([=](double next) { addSize(next, settings->automaticFontSize); }));
    looks.add(settings->automaticFontSize.sink([=](bool next) { addSize(settings->fontSize, next); }));
}

double PreviewTextContainerView::pageWidth() const {
    return hasPictureLetters() ? PreviewImageTextView::pageWidth : 1250;
}

CGSize PreviewTextContainerView::textSize() const {
    const CGSize text = contentSize();
    return text * inner->scaleOf(text, pageWidth());
}

double PreviewTextContainerView::letterScale() const {
    return inner->scaleOf(contentSize(), pageWidth()) * pageWidth() / bounds().width() * ownRoom;
}

double PreviewTextContainerView::narrowing() const {
    return letterScale() / wantedScale;
}

void PreviewTextContainerView::setLetterScale(double scale, double room) {
    const double side = bounds().width() / std::exchange(ownRoom, room) * room;
    setBounds({0, 0, side, side});
    wantedScale = scale;
    inner->setLetterScale(scale / room);
}

CGSize PreviewTextContainerView::contentSize() const {
    return inner->contentSize();
}

Ref<CALayer> PreviewTextContainerView::animatedLayer() const {
    return inner->animatedLayer();
}

Ref<CALayer> PreviewTextContainerView::snapshotLayer() const {
    return inner->snapshotLayer();
}

void PreviewTextContainerView::setShowOutline(bool showOutline) {
    PreviewContentView::setShowOutline(showOutline);
    inner->setShowOutline(showOutline);
}

bool PreviewTextContainerView::pointInside(CGPoint point) const {
    if (!inner->pointInside(convertTo(inner.get(), point))) return false;
    if (!showsOther || !showsOther(convertTo(nullptr, point))) return true;
    const Ref<CALayer> letters = snapshotLayer();
    return ::alpha(snapshot(*letters), Clock::current().mediaTime(), layer()->convertPoint(point, *letters)) > 0;
}

void PreviewTextContainerView::beginEditing() {
    inner->beginEditing();
}

void PreviewTextContainerView::updateAlignment(const std::optional<NSTextAlignment>& alignment) {
    using enum NSTextAlignment;
    const auto next = [](NSTextAlignment current) {
        switch (current) {
        case left:
            return center;
        case center:
            return right;
        case right:
            return justified;
        default:
            return left;
        }
    };
    font()->alignment = alignment.value_or(next(font()->alignment));
}

void PreviewTextContainerView::updateTextCase(const std::optional<TextCase>& textCase) {
    using enum TextCase;
    Published<TextCase>& current = model->additionalInfo->textCase;
    current = textCase.value_or(current == normal ? uppercase : current == uppercase ? lowercase : normal);
}

void PreviewTextContainerView::updateLetterSpacing(double spacing) {
    font()->letterSpacing = spacing;
}

void PreviewTextContainerView::updateLineSpacing(double spacing) {
    font()->lineSpacing = spacing;
}
