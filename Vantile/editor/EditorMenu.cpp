#include "OrvaneKit/MenuEntries.h"
#include "PellamComponents/ToastView.h"
#include "Vantile/app/SystemPresenters.h"
#include "Vantile/app/countShare.h"
#include "Vantile/canvas/EditorView.h"
#include "Vantile/canvas/PreviewGroupView.h"
#include "Vantile/canvas/SpotlightView.h"
#include "Vantile/catalogue/model/ItemReports.h"
#include "Vantile/catalogue/model/StickerModel.h"
#include "Vantile/catalogue/model/StickerPackModel.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/editor/EditorClipboard.h"
#include "Vantile/editor/EditorViewController.h"
#include "Vantile/items/Backdrop.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/VideoItem.h"
#include "Vantile/rendering/PreviewRenderView.h"
#include "Vantile/rendering/PreviewVideoView.h"
#include "Vantile/store/Project.h"
#include "Vantile/toolbars/SmallToolbarView.h"
#include "Vantile/toolbars/canAddPage.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/UserDefaults.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UIFeedbackGenerator.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UIMenu.h"

#include <cmath>

using namespace Qt::StringLiterals;

namespace {

struct Magnet {
    const char *title, *symbol;
    int bit;
};

// The lines on which a moved element catches.
Ref<UIMenu> magnetMenu(const char* title, const char* symbol, const QString& key,
                       const std::array<Magnet, 3>& magnets) {
    constexpr int usual = 2;
    const int chosen = int(UserDefaults::standard().object(key).integer().value_or(usual));
    UIMenuElements entries;
    for (const auto& [name, icon, bit] : magnets) {
        const auto entry =
            menuEntry(name, icon, [key, next = chosen ^ bit] { UserDefaults::standard().set(next, key); });
        entry->isOn = chosen & bit;
        entries.push_back(entry);
    }
    return make<UIMenu>(localized(QString::fromLatin1(title)), UIImage::system(QString::fromLatin1(symbol)), entries);
}

// Of stickers the pack. Pictures of the person's own have none.
Ref<ItemModel> catalogueEntry(const ItemIdentifiable& item) {
    const Ref<ItemModel> model = item.itemModel();
    const auto sticker = as<StickerModel>(model);
    if (!sticker) return model;
    return sticker->pack.lock();
}

Ref<UIMenu> magnetMenus() {
    return menuGroup({magnetMenu("viewer.horizontalItems", "align.horizontal.center", u"HorizontalMagnetAlignment"_s,
                                 {Magnet{"viewer.HLeftMagnet", "align.horizontal.left", 1},
                                  {"viewer.HCenterMagnet", "align.horizontal.center", 2},
                                  {"viewer.HRightMagnet", "align.horizontal.right", 4}}),
                      magnetMenu("viewer.verticalItems", "align.vertical.center", u"VerticalMagnetAlignment"_s,
                                 {Magnet{"viewer.VTopMagnet", "align.vertical.top", 1},
                                  {"viewer.VCenterMagnet", "align.vertical.center", 2},
                                  {"viewer.VBottomMagnet", "align.vertical.bottom", 4}})});
}

} // namespace

UIMenuElements EditorViewController::moreMenu() {
    // Another program may have copied something since.
    updateMoreButton();
    const auto copied = EditorClipboard::picture();
    const auto paste =
        menuEntry("editor.more.paste", "clipboard", weakly(this, [](auto& self) { self.pasteClipboard(); }));
    if (copied) paste->image = copied;
    const bool isRound = SpotlightView::hasRoundCorners();
    UIMenuElements entries{paste,
                           menuEntry("editor.more.canvas", "aspectratio",
                                     weakly(this,
                                            [](auto& self) {
                                                UISelectionFeedbackGenerator().selectionChanged();
                                                self.showCanvasToolbar();
                                            })),
                           menuEntry(isRound ? "menu.square_corners" : "menu.round_corners",
                                     isRound ? "squareshape" : "square",
                                     weakly(this,
                                            [isRound](auto& self) {
                                                UISelectionFeedbackGenerator().selectionChanged();
                                                self.editorView->spotlightView->setRoundCorners(!isRound);
                                                self.editorView->updateCanvasLayout();
                                            })),
                           menuEntry(controlsHidden ? "editor.more.show_menu" : "editor.more.hide_menu",
                                     controlsHidden ? "eye.circle" : "eye.slash.circle",
                                     weakly(this, [](auto& self) { self.controlsHidden = !self.controlsHidden; })),
                           magnetMenus()};
    if (isStory()) entries.push_back(overlayMenu());
    if (!hasFilm()) entries.push_back(pagesMenu());
    return entries;
}

bool EditorViewController::hasFilm() const {
    return std::ranges::any_of(project->models(), [](const Ref<EditorModel>& page) {
        return page->videoAsset.get() || !page->videoClips.empty() ||
               std::ranges::any_of(page->previewModels.get(),
                                   [](const auto& element) { return as<VideoItem>(element->item.get()) != nullptr; });
    });
}

Ref<UIMenuElement> EditorViewController::pagesMenu() {
    const auto entry = [this](const char* title, const char* symbol, void (Project::*change)()) {
        return menuEntry(title, symbol, weakly(this, [change](EditorViewController& self) {
                             if (!canAddPage(*self.project)) return;
                             UISelectionFeedbackGenerator().selectionChanged();
                             self.finishTool();
                             self.editorView->clearFocus();
                             self.editorView->updatePageThumbnail();
                             (self.project.get()->*change)();
                         }));
    };
    return make<UIMenu>(
        localized("editor.pages"), UIImage::system(u"pages"_s),
        UIMenuElements{entry("editor.add_page", "plus.square", &Project::addPage),
                       entry("editor.duplicate_page", "plus.rectangle.on.rectangle", &Project::duplicateCurrentPage)});
}

// Also one that was made sharper, and has a size of its own since.
bool EditorViewController::isStory() const {
    constexpr double hair = 0.001;
    return std::abs(page()->aspectRatio() - 9.0 / 16) < hair;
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
        entries.push_back(menuEntry(title, editorView->overlayType() == type ? "checkmark" : nullptr,
                                    weakly(this, [type](auto& self) { self.editorView->setOverlayType(type); })));
    }
    return make<UIMenu>(localized("viewer.select_overlay"), UIImage::system(u"squareshape.split.2x2.dotted"_s),
                        entries);
}

// The clipboard

Ref<PreviewView> EditorViewController::itemToCopy(const EditorFocusPreviewInfo& focus) const {
    Ref<PreviewView> item = focus.preview;
    // With a clip marked, all tools are about the clip.
    if (!item && !markedClip() && editorView->previews->size() == 1) item = editorView->previews->front();
    const auto element = as<PreviewContentView>(item);
    if (!element) return item;
    const bool staysOnPage =
        element->model->additionalInfo->subtitles || as<Backdrop>(element->item()) || as<VideoItem>(element->item());
    return staysOnPage ? nullptr : item;
}

void EditorViewController::updateCopyCell(const EditorFocusPreviewInfo& focus) {
    smallToolbar->setShowCopyCell(itemToCopy(focus) != nullptr);
}

void EditorViewController::copySelection() {
    const auto item = itemToCopy(editorView->focusedPreview);
    if (const auto folder = as<PreviewGroupView>(item)) {
        EditorClipboard::copy(*folder->group, page()->aspectRatio());
        tellOfCopy("viewer.group_copied", nullptr);
    } else if (const auto element = as<PreviewContentView>(item)) {
        // At once: a cut takes it out of its folder, and with that from its place on the page.
        EditorClipboard::copy(element->model, page()->aspectRatio());
        Task<>::start([self = Ref(this), model = element->model] { return self->offerCopy(model); });
    } else if (markedClip() || as<PreviewVideoView>(editorView->focusedPreview->preview)) {
        showToast(localized("editor.clips_are_doubled"), {});
    }
}

void EditorViewController::cutSelection() {
    const Ref<PreviewView> item = editorView->focusedPreview->preview;
    // It says that there is another way.
    if ((!item && markedClip()) || as<PreviewVideoView>(item)) return copySelection();
    if (!item || itemToCopy(editorView->focusedPreview) != item) return;
    copySelection();
    editorView->handleKey({.code = UIKey::Code::deleteForward});
}

Task<> EditorViewController::offerCopy(Ref<EditorPreviewModel> element) {
    const Ref<EditorViewController> self(this);
    if (const auto used = catalogueEntry(*element->item.get())) sendItemUsageCount(used->id, used->itemType());
    const bool isCalendar = element->additionalInfo->calendar.get() != nullptr;
    tellOfCopy(as<Font>(element->item.get()) ? "Text"
               : isCalendar                  ? "viewer.calendar"
                                             : "viewer.image",
               EditorClipboard::picture());
    try {
        co_await EditorClipboard::offerPicture(element);
        countShare();
    } catch (const Error& error) {
        // Who has left the editor is busy with something else, and the copy can be pasted all the same.
        if (view()->window()) showFailure(error);
    }
}

void EditorViewController::tellOfCopy(const char* what, const Ref<UIImage>& picture) {
    UISelectionFeedbackGenerator().selectionChanged();
    const auto toast = showToast(localized(QString::fromLatin1(what)), localized("generation.copyToBuffer"));
    toast->setImage(picture);
    updateMoreButton();
}

// It lights up while there is something to paste.
void EditorViewController::updateMoreButton() {
    moreButton->setTintColor(EditorClipboard::picture() ? UIColor::named(u"pellamAccent"_s) : UIColor::white());
}
