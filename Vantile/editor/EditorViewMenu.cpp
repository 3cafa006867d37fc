/*
 * Builds the editor's menu of further commands and moves elements through the clipboard. Entries
 * are made from the state at the moment of the call, so titles, marks and icons show the settings
 * as they then are; handlers that need the controller hold it weakly. The magnet choices go to the
 * user defaults, the overlay to the editor view. Copying and the cell that offers it share one
 * test of what may be copied, while pasting tries an element first and a picture second.
 */
#include "Vantile/app/SystemPresenters.h"
#include "Vantile/canvas/EditorView.h"
#include "Vantile/catalogue/model/StickerURL.h"
#include "Vantile/editor/EditorClipboard.h"
#include "Vantile/editor/EditorViewController.h"
#include "Vantile/items/Backdrop.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/rendering/PreviewRenderView.h"
#include "Vantile/toolbars/SmallToolbarView.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/UUID.h"
#include "platform/foundation/UserDefaults.h"
#include "platform/graphics/ImageData.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIFeedbackGenerator.h"
#include "platform/ui/UIMenu.h"
#include "platform/ui/UIPasteboard.h"

namespace {

Ref<UIAction> action(const char* title, const char* symbol, std::function<void()> handler) {
    // A null symbol gives an entry without an image; the overlay menu uses this for the overlays
    // that are not chosen.
    const auto image = symbol ? UIImage::system(QString::fromLatin1(symbol)) : nullptr;
    return make<UIAction>(localized(QString::fromLatin1(title)), image, std::move(handler));
}

// `bit` is the place of the choice in one stored number, so the three choices of an axis can be on
// together.
struct Magnet {
    const char *title, *symbol;
    int bit;
};

// The lines on which a moved element catches.
Ref<UIMenu> magnetMenu(const char* title, const char* symbol, const QString& key,
                       const std::array<Magnet, 3>& magnets) {
    // Holds only while nothing is stored under the key: the centre alone. A stored 0 stays 0, with
    // all three off.
    constexpr int usual = 2;
    const int chosen = int(UserDefaults::standard().object(key).integer().value_or(usual));
    UIMenuElements entries;
    for (const auto& [name, icon, bit] : magnets) {
        // Flips this bit and leaves the other two. With 2 stored, the entry of bit 1 would store 3
        // and the entry of bit 2 would store 0. The number is worked out while the menu is built,
        // so it fits the setting of that moment.
        const auto entry = action(name, icon, [key, next = chosen ^ bit] { UserDefaults::standard().set(next, key); });
        entry->isOn = chosen & bit;
        entries.push_back(entry);
    }
    return make<UIMenu>(localized(QString::fromLatin1(title)), UIImage::system(QString::fromLatin1(symbol)), entries);
}

Ref<UIMenu> magnetMenus() {
    // Without a title and inline, so that both submenus stand directly in the outer menu. Each
    // axis has its own key, which is why the same three bits can serve both.
    return make<UIMenu>(QString(), nullptr,
                        UIMenuElements{magnetMenu("viewer.horizontalItems", "align.horizontal.center",
                                                  QStringLiteral("HorizontalMagnetAlignment"),
                                                  {Magnet{"viewer.HLeftMagnet", "align.horizontal.left.fill", 1},
                                                   {"viewer.HCenterMagnet", "align.horizontal.center.fill", 2},
                                                   {"viewer.HRightMagnet", "align.horizontal.right.fill", 4}}),
                                       magnetMenu("viewer.verticalItems", "align.vertical.center",
                                                  QStringLiteral("VerticalMagnetAlignment"),
                                                  {Magnet{"viewer.VTopMagnet", "align.vertical.top.fill", 1},
                                                   {"viewer.VCenterMagnet", "align.vertical.center.fill", 2},
                                                   {"viewer.VBottomMagnet", "align.vertical.bottom.fill", 4}})},
                        UIMenu::Display::inline_);
}

} // namespace

UIMenuElements EditorViewController::moreMenu() {
    UIMenuElements entries{
        action("editor.more.paste", "clipboard.fill", weakly(this, [](auto& self) { self.pasteClipboard(); })),
        action("editor.more.canvas", "aspectratio", weakly(this, [](auto& self) { self.showCanvasToolbar(); })),
        action(controlsHidden ? "editor.more.show_menu" : "editor.more.hide_menu",
               controlsHidden ? "eye.circle" : "eye.slash.circle",
               weakly(this, [](auto& self) { self.controlsHidden = !self.controlsHidden; })),
        magnetMenus()};
    if (page()->canvasType == CanvasType::canvas9x16) entries.push_back(overlayMenu());
    return entries;
}

// How the page will look in the app for which it is made.
Ref<UIMenuElement> EditorViewController::overlayMenu() {
    using enum OverlayType;
    struct Overlay {
        const char* title;
        OverlayType type;
    };
    constexpr std::array<Overlay, 8> overlays{{{"viewer.no_overlay", normal},
                                               {"Instagram", instagram},
                                               {"TikTok", tiktok},
                                               {"Reels", reels},
                                               {"youtubeShorts", youtubeShorts},
                                               {"Telegram", telegram},
                                               {"VK", vk},
                                               {"viewer.hide_overlay", none}}};
    UIMenuElements entries;
    for (const auto& [title, type] : overlays) {
        // `type` is captured by value, because the array is gone by the time an entry is tapped.
        entries.push_back(action(title, editorView->overlayType() == type ? "checkmark" : nullptr,
                                 weakly(this, [type](auto& self) { self.editorView->setOverlayType(type); })));
    }
    return make<UIMenu>(localized(QStringLiteral("viewer.select_overlay")),
                        UIImage::system(QStringLiteral("squareshape.split.2x2.dotted")), entries);
}

// The clipboard

Ref<EditorPreviewModel> EditorViewController::elementToCopy(const EditorFocusPreviewInfo& focus) const {
    auto element = as<PreviewContentView>(focus.preview);
    // Without a focus the only element of the page stands in for it. With two or more there is no
    // telling which is meant, and a focused preview of another kind is not replaced either.
    if (!focus.preview && editorView->previews->size() == 1) element = editorView->previews->front();
    // The test for null must come first, since the others read through the element.
    if (!element || element->model->additionalInfo->subtitles || as<Backdrop>(element->item())) return nullptr;
    return element->model;
}

void EditorViewController::updateCopyCell(const EditorFocusPreviewInfo& focus) {
    // The same test as in `copySelection`, so the cell is there just when copying would find
    // something, as long as `focus` is what the editor view has in focus.
    smallToolbar->setShowCopyCell(elementToCopy(focus) != nullptr);
}

void EditorViewController::copySelection() {
    const auto element = elementToCopy(editorView->focusedPreview);
    if (!element) return;
    // Controller and element are held by `Ref`, as the task may go on after this function has
    // returned.
    Task<>::start([self = Ref(this), element]() -> Task<> {
        try {
            co_await EditorClipboard::copy(element, self->page()->aspectRatio());
            showToast(localized(QStringLiteral("viewer.image")), localized(QStringLiteral("generation.copyToBuffer")));
        } catch (const Error& error) {
            self->showFailure(error);
        }
    });
}

void EditorViewController::pasteClipboard() {
    // An element wins when the clipboard could give a picture too. With neither, nothing is added,
    // yet the feedback at the end is still given.
    if (const auto element = EditorClipboard::paste(*page())) {
        add(element);
    } else if (const auto image = UIPasteboard::general().image()) {
        try {
            // The sticker is made from a URL, so the picture has to pass through a file. The UUID
            // keeps the files of two pastes apart.
            const QUrl file =
                appendingPathComponent(FileManager::temporaryDirectory(), uuidString() + QStringLiteral(".png"));
            FileManager::write(pngData(image), file);
            addStickerItem(PhotoStickerURL(file));
            FileManager::removeItem(file);
        } catch (const Error& error) {
            showFailure(error);
        }
    }
    UISelectionFeedbackGenerator().selectionChanged();
}
