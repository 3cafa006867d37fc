/*
 * Works out which tools the strip offers for the element or folder of an edit mode, and carries
 * out the few that need no panel. `smallToolbarActions` reads the view into an `Element`, lets the
 * list for the mode name the candidates in the order in which they will stand, and drops those
 * that do not suit the place or that this element cannot have. What is left becomes actions that
 * carry the flag of their tool, if it has one, and that follow the text in alignment and case.
 * `performInPlace` handles deleting, alignment and case, and otherwise answers false.
 */
#include "Vantile/editor/SmallToolbarActions.h"

#include "Vantile/canvas/PreviewGroupView.h"
#include "Vantile/catalogue/model/FontModel.h"
#include "Vantile/document/EditorGroupModel.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/Drawing.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/ImageItem.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/rendering/FastFontUpdateDelegate.h"
#include "Vantile/rendering/PreviewRenderView.h"
#include "Vantile/toolbars/EditToolbarController.h"
#include "Vantile/toolbars/EffectFamily.h"
#include "Vantile/toolbars/openPhotoEditor.h"

namespace {

using Type = SmallToolbarType;

// What is asked about an element. Groups have neither an item nor settings of their own kind.
struct Element {
    explicit Element(const Ref<PreviewView>& view)
        : view(view) {
        const auto content = as<PreviewContentView>(view);
        // A folder stops here: its item, settings, font and sticker stay null and its flags false,
        // so the lists must test these before they read through them.
        if (!content) return;
        item = content->item();
        settings = content->model->additionalInfo;
        font = as<Font>(item);
        sticker = as<Sticker>(item);
        // Asked of the item's model and not of its class, so `isText` and `font` are separate
        // questions. Whatever reads through `font` has to test `font`.
        isText = as<FontModel>(item->itemModel()) != nullptr;
        isAnimated = (font && font->font && font->font->animated) || (sticker && sticker->isAnimated());
        // Not the opposite of `isAnimated`: a text whose inner `font` is null is neither of the
        // two.
        isVectorText = font && font->font && !font->font->animated;
        // Moving stickers keep the colours of their frames.
        hasColor = !as<Drawing>(item) && !(sticker && isAnimated);
        hasSubtitles = settings->subtitles.get() != nullptr;
        hasCalendar = settings->calendar.get() != nullptr;
        // Needs `sticker` and `hasCalendar`, so it comes after both. A photo with a calendar
        // counts as a calendar and is not offered `removeBG`.
        isPhotoSticker = isKind(StickerKind::photo) && !hasCalendar;
    }

    bool isKind(StickerKind kind) const { return sticker && sticker->kind() == kind; }
    Type::Kind stickerAction() const {
        // The first match decides, so a calendar wins whatever kind the sticker has.
        return hasCalendar                   ? Type::calendar
               : isPhotoSticker              ? Type::photoSticker
               : isKind(StickerKind::symbol) ? Type::symbolSticker
                                             : Type::sticker;
    }

    const Ref<PreviewView> view;
    Ref<ItemIdentifiable> item;
    Ref<ItemAdditionalInfo> settings;
    Ref<Font> font;
    Ref<Sticker> sticker;
    bool isText = false;
    bool isAnimated = false;
    bool isVectorText = false;
    bool hasColor = false;
    bool hasSubtitles = false;
    bool hasCalendar = false;
    bool isPhotoSticker = false;
};

class List {
public:
    void add(std::initializer_list<Type> more) { types.insert(types.end(), more); }
    void addIf(bool condition, std::initializer_list<Type> more) {
        if (condition) add(more);
    }

    std::vector<Type> types;
};

// A panel that has no tabs leaves all tools to the strip. Elsewhere the rarest are found there only.
std::vector<Type> selectionActions(const Element& element, bool isFilmPage, bool hasAll) {
    // A folder fails the tests for `isElement`, `font` and `sticker` and comes out with corners,
    // mask, shadow and opacity. A still photo sticker without calendar or captions, on a film page
    // and away from the panel, gives photoSticker, crop, effect, color, corners, mask, removeBG,
    // shadow, opacity, glass, outline, blur, noise, filter, compositionFilter, rotate and delete_.
    List list;
    const auto& [font, sticker, settings] = std::tie(element.font, element.sticker, element.settings);
    const bool isElement = as<PreviewRenderView>(element.view) != nullptr;
    if (isElement && element.isText) {
        list.addIf(element.hasSubtitles, {Type::subtitlesStyle});
        list.add({Type::keyboard, Type::font});
        list.addIf(element.hasSubtitles, {Type::subtitlesEffect});
    }
    if (sticker) list.add({element.stickerAction()});
    list.addIf(hasAll && as<ImageItem>(element.item), {Type::asset});
    list.addIf(sticker && !element.hasCalendar, {Type::crop});
    // On a film page the tool stands near the front. The later test asks for the opposite, so it
    // is never listed twice.
    list.addIf(isFilmPage && isElement, {Type::effect});
    list.addIf(as<Drawing>(element.item) != nullptr, {Type::drawing});
    list.addIf(isElement && element.hasColor, {Type::color});
    list.add({Type::corners, Type::mask});
    if (font && element.hasSubtitles) {
        // The current values themselves become types: the kind tells which tool it is, the value
        // which icon it has.
        list.add({font->alignment.get(), settings->textCase.get()});
    } else if (font) {
        list.add({font->alignment.get(), Type::path});
        list.addIf(element.isVectorText, {Type::textBackground});
        list.add({Type::lineSpacing, Type::letterSpacing});
    }
    list.addIf(isElement && sticker && element.isAnimated, {Type::gifAnimation});
    list.addIf(isElement && element.isPhotoSticker, {Type::removeBG});
    list.add({Type::shadow, Type::opacity});
    list.addIf(isElement && (hasAll || !element.isVectorText), {Type::glass});
    // Without a film it tells what is missing. A photo behind the page never moves.
    list.addIf(isElement && !isFilmPage && !as<ImageItem>(element.item), {Type::effect});
    // Moving elements and captions get no filters. Of the tools below, outline alone is let
    // through for them, and only beside the panel.
    const bool hasFilters = !element.isAnimated && !element.hasSubtitles;
    list.addIf(isElement && (hasAll || hasFilters), {Type::outline});
    list.addIf(isElement && hasFilters, {Type::blur, Type::noise, Type::filter, Type::compositionFilter});
    list.addIf(isElement, {Type::rotate, Type::delete_});
    return list.types;
}

std::vector<Type> editActions(const Element& element) {
    List list;
    list.addIf(element.isText, {Type::keyboard});
    list.addIf(as<Drawing>(element.item) != nullptr, {Type::drawing});
    list.addIf(element.isPhotoSticker, {Type::removeBG});
    return list.types;
}

std::vector<Type> inputActions(const Element& element) {
    // Still text without captions gives font, color, alignment, textCase, path, textBackground,
    // lineSpacing, letterSpacing, outline, blur, noise and filter. Here the case is offered for
    // every `Font`, while the list for a selected element has it for captions only.
    List list;
    const auto& font = element.font;
    if (element.isText) {
        list.addIf(element.hasSubtitles, {Type::subtitlesStyle});
        list.add({Type::font});
        list.addIf(element.hasSubtitles, {Type::subtitlesEffect});
    }
    if (element.sticker) list.add({element.stickerAction(), Type::crop});
    list.addIf(element.hasColor, {Type::color});
    if (font) {
        list.add({font->alignment.get(), element.settings->textCase.get()});
        if (!element.hasSubtitles) {
            list.add({Type::path});
            list.addIf(element.isVectorText, {Type::textBackground});
            list.add({Type::lineSpacing, Type::letterSpacing});
        }
    }
    // Still text skips this block, so in this mode it has no corners, mask, shadow, opacity or
    // glass.
    if (!element.isVectorText) {
        list.add({Type::corners, Type::mask});
        list.addIf(element.sticker && element.isAnimated, {Type::gifAnimation});
        list.addIf(element.isPhotoSticker, {Type::removeBG});
        list.add({Type::shadow, Type::opacity, Type::glass});
    }
    // Movement and captions count against text only; whatever is no `Font` passes at once.
    list.addIf(!font || (!element.isAnimated && !element.hasSubtitles),
               {Type::outline, Type::blur, Type::noise, Type::filter});
    return list.types;
}

bool suits(StripPlace place, Type::Kind action) {
    switch (place) {
    case StripPlace::besidePanel:
        return action != Type::lineSpacing && action != Type::letterSpacing;
    case StripPlace::room:
        return action != Type::rotate && action != Type::glass && action != Type::effect;
    case StripPlace::page:
        break;
    }
    return true;
}

// Not every element can have all that suits its kind.
bool canHave(const Element& element, const Type& action) {
    // The cast finds its view, because both tools are listed for stickers only and `sticker` is
    // set from a `PreviewContentView` alone.
    if (action.kind == Type::crop || action.kind == Type::removeBG)
        return canOpenPhotoEditor(*as<PreviewContentView>(element.view)->model);
    if (action.kind == Type::textCase)
        return dynamic_cast<const FastFontUpdateDelegate*>(element.view.get()) != nullptr;
    // Effects need no panel, they are chosen within the strip.
    const auto panel = action.panel();
    // The test for a missing panel must stay first, as the last one reads through the pointer.
    return !panel || effectFamily(panel) || EditToolbarController::hasControl(*element.view, *panel);
}

std::optional<Publisher<bool>> enabledFlag(const Element& element, Type::Kind kind) {
    // These flags exist for folders too. Those taken from `item` and `settings` may be read only
    // for an element with content, since both are null for a folder.
    const auto common = element.view->additionalInfo();
    switch (kind) {
    case Type::effect:
        return common->animationIsEnabled.publisher();
    case Type::corners:
        return common->roundingIsEnabled.publisher();
    case Type::mask:
        return common->maskIsEnabled.publisher();
    case Type::shadow:
        return common->shadowEnabled.publisher();
    case Type::opacity:
        return common->alphaIsEnabled.publisher();
    case Type::crop:
        return element.item->cropIsEnabled.publisher();
    case Type::color:
        return element.item->tintIsEnabled.publisher();
    case Type::path:
        return element.settings->pathIsEnabled.publisher();
    case Type::textBackground:
        return element.settings->textBackgroundIsEnabled.publisher();
    case Type::glass:
        return element.settings->glassinessIsEnabled.publisher();
    case Type::outline:
        return element.settings->outlineEnabled.publisher();
    case Type::blur:
        return element.settings->blurIsEnabled.publisher();
    case Type::noise:
        return element.settings->noiseIsEnabled.publisher();
    case Type::filter:
        return element.settings->filterIsEnabled.publisher();
    case Type::compositionFilter:
        return element.settings->compositionFilterIsEnabled.publisher();
    default:
        return std::nullopt;
    }
}

// The icons of these two are what the text has, also after undo.
void followText(SmallToolbarAction& action, const Element& element) {
    // Weak, because the action keeps this subscription in `following`; a strong reference would
    // let the action hold itself.
    auto show = weakly(&action, [](SmallToolbarAction& self, auto next) { self.type = SmallToolbarType(next); });
    if (action.type->kind == Type::alignment) action.following = element.font->alignment.sink(show);
    if (action.type->kind == Type::textCase) action.following = element.settings->textCase.sink(show);
}

} // namespace

std::vector<Ref<SmallToolbarAction>>
smallToolbarActions(const EditMode& mode, const EditorModel& page, StripPlace place,
                    const std::function<void(SmallToolbarAction& action)>& perform) {
    if (!mode.preview) return {};
    const Element element(mode.preview);
    const bool hasAll = place == StripPlace::besidePanel;
    std::vector<Type> types = mode.kind == EditMode::selected ? selectionActions(element, bool(page.videoAsset), hasAll)
                              : mode.kind == EditMode::edit   ? editActions(element)
                              : mode.kind == EditMode::input  ? inputActions(element)
                                                              : std::vector<Type>();
    // Others delete a folder by its menu among the layers.
    if (mode.kind == EditMode::selected && place == StripPlace::besidePanel && as<PreviewGroupView>(mode.preview))
        types.push_back(Type::delete_);
    std::vector<Ref<SmallToolbarAction>> actions;
    for (const Type& type : types) {
        if (!suits(place, type.kind) || !canHave(element, type)) continue;
        // Made without a handler at first, because the handler has to point at the finished
        // action. It does so weakly, or the action would own itself.
        const auto action = make<SmallToolbarAction>(type, std::function<void()>(), enabledFlag(element, type.kind));
        action->handler = weakly(action.get(), perform);
        followText(*action, element);
        actions.push_back(action);
    }
    return actions;
}

bool performInPlace(SmallToolbarAction& action, const EditMode& mode, EditorModel& page) {
    const auto content = as<PreviewContentView>(mode.preview);
    const Type::Kind kind = action.type->kind;
    if (kind == Type::delete_) {
        // A view without content is taken for a folder and deleted by its id, so the mode must
        // hold a preview here.
        content ? page.removeModel(content->model) : page.deleteGroup(mode.preview->placebleModel->id, false);
        return true;
    }
    auto* typed = dynamic_cast<FastFontUpdateDelegate*>(mode.preview.get());
    // Also false for alignment and case when the view takes no font updates; nothing has changed
    // then.
    if (!typed || (kind != Type::alignment && kind != Type::textCase)) return false;
    if (kind == Type::alignment) {
        typed->updateAlignment(std::nullopt);
    } else {
        typed->updateTextCase(std::nullopt);
    }
    return true;
}
