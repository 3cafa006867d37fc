/*
 * Finds text that its font cannot write. `look` tells of it once and subscribes to updates of the
 * items; the next update runs `writeAgain`, which ends the subscription, has the texts made anew
 * and lets a later `look` tell again.
 */
#include "Vantile/editor/MissingLetters.h"

#include "PellamComponents/ToastView.h"
#include "Vantile/app/AppSession.h"
#include "Vantile/catalogue/model/ItemsManager.h"
#include "Vantile/catalogue/model/TextFontModel.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/editor/EditorViewController.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/SubtitleStyleInfo.h"
#include "Vantile/store/Project.h"
#include "Vantile/subtitles/model/Subtitles.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/TextAttributes.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

bool isWritten(const Font& font, const QString& text) {
    // Letters that are pictures are refused while they are typed.
    return (font.font && font.font->isImageFont()) || font.textAttributes(1).font->canWrite(text);
}

// Captions come first: all their words are checked as one text against the font of their style. Of
// the other elements only those whose item is a `Font` can lack letters.
bool lacksLetters(const Ref<EditorPreviewModel>& element) {
    const ItemAdditionalInfo& settings = *element->additionalInfo.get();
    if (const auto& captions = settings.subtitles.get()) {
        QString words;
        for (const Ref<SubtitleSegment>& word : captions->segments)
            words += word->substring;
        return !isWritten(*captions->style->font.get(), words);
    }
    const auto font = as<Font>(element->item.get());
    return font && !isWritten(*font, settings.finalText);
}

} // namespace

void MissingLetters::look() {
    const auto page = editor.page();
    // The flag is tested first, so the page is not searched again once the person has been told.
    if (hasTold || !page || std::ranges::none_of(page->previewModels.get(), lacksLetters)) return;
    hasTold = true;
    newFonts = ItemsManager::shared()->itemsUpdated.sink([this] { writeAgain(); });
    const auto toast = showToast(localized("text.no_font"), localized("text.no_font_subtitle"));
    // Held weakly, since a strong reference in its own handler would keep the toast alive.
    toast->onTap = [weak = Weak<ToastView>(toast)] {
        if (const auto toast = weak.lock()) toast->hide();
        AppSession::shared()->importFont();
    };
}

void MissingLetters::writeAgain() {
    hasTold = false;
    newFonts = {};
    for (const Ref<EditorModel>& page : editor.project->madeModels()) {
        for (const Ref<EditorPreviewModel>& element : page->previewModels.get()) {
            Published<Ref<Subtitles>>& captions = element->additionalInfo->subtitles;
            if (captions.get()) {
                // The captions are set to what they already are, only to have them announced
                // again.
                element->changeUnrecorded([&] { captions = captions.get(); });
            } else if (as<Font>(element->item.get())) {
                element->regenerateImage(element->item, true);
            }
        }
    }
}
