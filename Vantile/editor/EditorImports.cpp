#include "PellamComponents/ToastView.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/editor/EditorClipboard.h"
#include "Vantile/editor/EditorViewController.h"
#include "Vantile/imports/BusySign.h"
#include "Vantile/imports/copyPicked.h"
#include "Vantile/imports/unreadableFile.h"
#include "Vantile/store/Project.h"
#include "Vantile/subtitles/tool/SubtitlesToolbarController.h"
#include "Vantile/toolbars/VideoEditorToolbarController.h"
#include "Vantile/toolbars/chooseLength.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/UTType.h"
#include "platform/ui/UIApplication.h"
#include "platform/ui/UIFeedbackGenerator.h"
#include "platform/ui/UIPasteboard.h"
#include "platform/ui/UIWindow.h"

#include <algorithm>

// What comes from other programs: dropped, pasted or handed over.

namespace {

constexpr double moment = 0.05;

} // namespace

void EditorViewController::take(const std::vector<PickedAsset>& assets, const Ref<EditorModel>& wanted) {
    if (!hasAppeared) {
        initialAssets.insert(initialAssets.end(), assets.begin(), assets.end());
        return;
    }
    const auto later = [=, self = Ref(this)] { return self->takeLater(assets, wanted); };
    // Nobody would see a covered page change, but neither a film of it nor the end of the program goes without what was
    // dropped on it.
    const bool isHidden = isCovered() && !closing.isAwaited();
    if (isTypingOrDrawing() || isInHand() || isHidden) return closing.awaitFurther(later);
    finishTool();
    // Copying takes a while, and the person may have gone to another page.
    const auto pages = project->models();
    const auto place = std::ranges::find(pages, wanted);
    if (place != pages.end()) project->currentPage = int(place - pages.begin());
    std::vector<PickedAsset> films;
    std::ranges::copy_if(assets, std::back_inserter(films), &PickedAsset::isVideo);
    photoStickersPicked(assets);
    takeFilms(films);
}

bool EditorViewController::isTypingOrDrawing() const {
    return BaseEditorViewController::isTypingOrDrawing() || (subtitlesController && subtitlesController->isTyping());
}

bool EditorViewController::isInHand() {
    const UIWindow* window = view()->window();
    return window && window->isDragging();
}

// Say, by the picture that was made of the page.
bool EditorViewController::isCovered() const {
    for (auto above = presentedViewController(); above; above = above->presentedViewController())
        if (above->modalPresentationStyle() == UIModalPresentationStyle::fullScreen) return true;
    return false;
}

Task<> EditorViewController::takeLater(std::vector<PickedAsset> assets, Ref<EditorModel> wanted) {
    const Ref<EditorViewController> self(this);
    co_await Task<>::sleep(moment);
    take(assets, wanted);
}

// The step that is under way would take it along when it is taken back or given up.
Task<> EditorViewController::untilClipsMayChange() {
    const Ref<EditorViewController> self(this);
    while (isTypingOrDrawing() || isInHand())
        co_await Task<>::sleep(moment);
    // What is being chosen between two clips goes by the times of before.
    if (videoEditorController) videoEditorController->closePicker([] {});
}

// The first one gets behind the page, if there is none yet, and the others follow it together. It may have to be
// trimmed first. What cannot be taken is told at the end.
void EditorViewController::takeFilms(std::vector<PickedAsset> films, const std::optional<Error>& failure) {
    if (films.empty()) return failure ? showFailure(*failure) : void();
    if (page()->videoAsset) return addClips(films, {}, nullptr, failure);
    if (const QString why = whyNoFilms(); !why.isEmpty()) return showFailure({"editor", 1, why});
    const PickedAsset first = films.front();
    films.erase(films.begin());
    const std::function<void()> goOn =
        weakly(this, [films, failure](EditorViewController& self) { self.takeFilms(films, failure); });
    try {
        const auto use = weakly(this, [goOn](EditorViewController& self, const PickedAsset& film) {
            self.fillPage(film);
            goOn();
        });
        ::chooseLength(*this, first, use, goOn);
    } catch (const Error& error) {
        takeFilms(films, error);
    }
}

// What was copied last, wherever that was.
void EditorViewController::pasteClipboard() {
    UISelectionFeedbackGenerator().selectionChanged();
    // A new text has no history until it is written.
    if (isTyping()) finishTool();
    const UIPasteboard& pasteboard = UIPasteboard::general();
    if (const auto pasted = EditorClipboard::paste(*page())) {
        page()->select(*pasted);
    } else if (const auto files = pasteboard.files(); !files.empty()) {
        UIApplication::shared().openDocuments(files);
    } else if (!pasteboard.imageType().isEmpty()) {
        closing.await([this] { return pastePicture(); });
    } else if (const QString words = pasteboard.string().trimmed(); !words.isEmpty()) {
        pasteWords(words);
    } else {
        showToast(localized("editor.nothing_to_paste"), {});
        return;
    }
    // Arrows move it next, wherever the Tab key has led before.
    if (hasKeysElsewhere()) view()->window()->firstResponder()->resignFirstResponder();
}

Task<> EditorViewController::pastePicture() {
    const Ref<EditorViewController> self(this);
    const Ref<EditorModel> shown = page();
    // The other program may take its time to hand over a large picture, and nothing moves meanwhile.
    constexpr double untilSignIsSeen = 0.15;
    std::optional<PickedAsset> picture;
    {
        const BusySign sign(0);
        co_await Task<>::sleep(untilSignIsSeen);
        const UIPasteboard& pasteboard = UIPasteboard::general();
        const QString type = pasteboard.imageType();
        if (const auto bytes = pasteboard.data(type))
            picture = co_await onPool([&] { return copyPicked(*bytes, UTType::named(type)); });
    }
    if (!picture) co_return showFailure(unreadableFile(false));
    take({*picture}, shown);
}

void EditorViewController::pasteWords(const QString& words) {
    const Ref<FontModel> font = usualFont();
    if (!font) return;
    addTextItem(font, words);
    finishTool();
}
