#include "Vantile/editor/EditorClipboard.h"

#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/export/exportElement.h"
#include "Vantile/items/Sticker.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/UUID.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIPasteboard.h"

namespace {

struct Copied {
    Ref<EditorPreviewModel> element;
    double pageRatio = 1;
    // Of the clipboard that all programs share.
    int change = 0;
};

Copied& copied() {
    static Copied now;
    return now;
}

} // namespace

Task<> EditorClipboard::copy(Ref<EditorPreviewModel> element, double pageRatio) {
    const ExportResult picture = co_await exportElement(element);
    const QByteArray bytes = FileManager::read(picture.files.front());
    UIPasteboard& pasteboard = UIPasteboard::general();
    if (picture.type == ExportType::gif) {
        pasteboard.setData(bytes, QStringLiteral("com.compuserve.gif"));
    } else {
        pasteboard.setImage(UIImage::fromData(bytes));
    }
    copied() = {element->copy(), pageRatio, pasteboard.changeCount()};
}

Ref<EditorPreviewModel> EditorClipboard::paste(const EditorModel& page) {
    constexpr double aside = 0.01;
    const auto& [element, pageRatio, change] = copied();
    const UIPasteboard& pasteboard = UIPasteboard::general();
    if (!element || (pasteboard.hasImages() && pasteboard.changeCount() != change)) return nullptr;
    const auto pasted = element->copy();
    pasted->id = uuidString();
    pasted->normFrame.modify([&](CGRect& frame) {
        frame.origin = frame.origin + CGPoint{aside, aside};
        frame.size.height *= page.aspectRatio() / pageRatio;
    });
    if (const auto sticker = as<Sticker>(pasted->item.get()); sticker && sticker->serializedImageData) {
        sticker->projectURL = page.projectURL;
        sticker->imageName = uuidString() + QStringLiteral(".webp");
        sticker->storeInlineImage();
    }
    return pasted;
}
