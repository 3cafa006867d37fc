/*
 * Holds the text view that suits the font, and puts another in its place when the content is
 * rebuilt. The update methods merely set published values. Sinks hear of a new value while the old
 * one can still be read, and `changeLook` makes a step in the text's own history of it or tells
 * the page. Sizes go by `ownRoom`, the side of this view in pages, and `inner` gets its scale
 * divided by that.
 */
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
    // Kept until the end, as its history may have to be handed on to the next one.
    const Ref<PreviewCalligraphyTextView> former = inner;
    if (former) former->removeFromSuperview();
    inner = hasPictureLetters() ? make<PreviewImageTextView>(model) : make<PreviewCalligraphyTextView>(model, false);
    if (manuallyChanged) inner->minimumScale = 10;
    inner->transformLayer = layer();
    inner->selectionChanged = weakly(this, [](PreviewTextContainerView& self) {
        if (self.selectionChanged) self.selectionChanged();
    });
    inner->textView->keepMark();
    inner->setFrame(bounds());
    inner->setAutoresizingMask(UIViewAutoresizing::flexibleSize);
    addSubview(inner);
    inner->setShowOutline(true);
    // A view that replaces another starts with the scale that was last asked for, divided as in
    // `setLetterScale`.
    if (former) inner->setLetterScale(wantedScale / ownRoom);
    if (former && isNew) inner->textView->takeHistory(*former->textView);

    const Ref<Font> font = this->font();
    // The item may have another font by now. Without this, the sinks of the former one would go on
    // making steps.
    looksOfFont.clear();
    looksOfFont.add(watch(font, font->alignment));
    looksOfFont.add(watch(font, font->letterSpacing, &font->letterSpacing));
    looksOfFont.add(watch(font, font->lineSpacing, &font->lineSpacing));
}

// A new text keeps both ways, back and forth, among its own steps. For one that was there they are
// dropped, and the page is told before the value changes. `slider` is the address of the value for
// sizes and spacings, and null for the other looks.
void PreviewTextContainerView::changeLook(std::function<void()> toBefore, std::function<void()> toAfter,
                                          const void* slider) {
    if (isNew) return inner->textView->addStep(std::move(toBefore), std::move(toAfter), slider);
    if (lookWillChange) lookWillChange();
}

// Makes a step of each real change of a look: from left to centre, one function sets left again
// and the other centre. Setting the value that is already there makes none. The functions hold
// `owner`, since `look` is a mere reference into it and they may be called much later.
template <class Owner, class Look>
Token PreviewTextContainerView::watch(const Ref<Owner>& owner, Published<Look>& look, const void* slider) {
    return look.sink([this, owner, &look, slider](const Look& next) {
        const auto giving = [&](const Look& value) { return [owner, &look, value] { look = value; }; };
        if (next != look.get()) changeLook(giving(look), giving(next), slider);
    });
}

// The view of the text follows the settings itself.
void PreviewTextContainerView::bindModel() {
    const Ref<ItemAdditionalInfo> settings = model->additionalInfo;
    // The size and whether it is automatic belong together, so a step sets both. Going from 40 to
    // 50 while automatic leads back to 40 and true, and forth to 50 and true.
    const auto sizing = [settings](double size, bool isAutomatic) {
        return [=] {
            settings->fontSize = size;
            settings->automaticFontSize = isAutomatic;
        };
    };
    const auto size = [this, settings, sizing](double size, bool isAutomatic) {
        if (size == settings->fontSize && isAutomatic == settings->automaticFontSize) return;
        changeLook(sizing(settings->fontSize, settings->automaticFontSize), sizing(size, isAutomatic),
                   &settings->fontSize);
    };
    looks.add(watch(model, model->item));
    looks.add(watch(settings, settings->textCase));
    // Each of the two sinks adds the present value of the other setting to its own new one.
    looks.add(settings->fontSize.sink([=](double next) { size(next, settings->automaticFontSize); }));
    looks.add(settings->automaticFontSize.sink([=](bool next) { size(settings->fontSize, next); }));
}

double PreviewTextContainerView::pageWidth() const {
    return hasPictureLetters() ? PreviewImageTextView::pageWidth : 1250;
}

// Scaled down or up just as `inner` does it for a line of `pageWidth`.
CGSize PreviewTextContainerView::textSize() const {
    const CGSize text = contentSize();
    return text * inner->scaleOf(text, pageWidth());
}

// The bounds divided by `ownRoom` are the width of one page, so the room itself makes no
// difference. With a scale of 0.5, bounds of 1000 and a room of 2, a page is 500 wide, and 0.5 *
// 1250 / 500 gives 1.25.
double PreviewTextContainerView::letterScale() const {
    return inner->scaleOf(contentSize(), pageWidth()) * pageWidth() / bounds().width() * ownRoom;
}

// 1 when the letters are as large as was asked for; 0.5 when 2 was asked for and 1 is what they
// have.
double PreviewTextContainerView::narrowing() const {
    return letterScale() / wantedScale;
}

void PreviewTextContainerView::setLetterScale(double scale, double room) {
    // Goes back to the side of one page by the old room, then on to the new one: 500 at a room of
    // 1 becomes 1000 at 2. `std::exchange` stores the new room on the way.
    const double side = bounds().width() / std::exchange(ownRoom, room) * room;
    setBounds({0, 0, side, side});
    wantedScale = scale;
    // The view is wider by `room`, so the letters in it are scaled by that much less: 3 in a room
    // of 2 is 1.5.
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

// The whole text view counts as hit, gaps between letters included, unless another text shows at
// that place of the window. Then the point must be on something of this text that is not fully
// transparent at this moment. The snapshot for that is taken last, when the simpler questions have
// not settled it.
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
    // Without a given alignment, goes round: left, centre, right, justified and left again.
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
    // Goes from normal to uppercase, then lowercase, then back to normal, unless a case is given.
    // The sink set up in `bindModel` makes the step.
    current = textCase.value_or(current == normal ? uppercase : current == uppercase ? lowercase : normal);
}

// Sets the value in the font, and the sink from `rebuildContent` sees to the step.
// `updateLineSpacing` does the same.
void PreviewTextContainerView::updateLetterSpacing(double spacing) {
    font()->letterSpacing = spacing;
}

void PreviewTextContainerView::updateLineSpacing(double spacing) {
    font()->lineSpacing = spacing;
}
