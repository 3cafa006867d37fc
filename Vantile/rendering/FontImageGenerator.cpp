/*
 * Draws sample texts in the background, on one queue for the catalogue and another for the
 * toolbar. `PictureRequests` gets the key, the work and the completion of each request.
 */
#include "Vantile/rendering/FontImageGenerator.h"

#include "Vantile/items/Font.h"
#include "Vantile/rendering/ImageCreator.h"
#include "Vantile/rendering/makeImageCreator.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"
#include "platform/graphics/UIImage.h"

namespace {

Ref<UIImage> sample(const Ref<Font>& font, const QString& text) {
    const auto creator = makeImageCreator(font);
    creator->isAutomatic = false;
    creator->letterSize = 50 * screenScale;
    const QString prepared = creator->prepareText(NSAttributedString(text)).string();
    // Letters that the font lacks are gone from the prepared text, so a difference in more than
    // case means that the sample would be incomplete.
    if (text.isEmpty() || prepared.toUpper() != text.toUpper()) return nullptr;
    return creator->makeImage(text, false);
}

} // namespace

FontImageGenerator& FontImageGenerator::shared() {
    // It is never deleted, so its queues aren't torn down when the program exits.
    static auto& generator = *new FontImageGenerator();
    return generator;
}

void FontImageGenerator::makeImage(List list, const QString& key, const Ref<Font>& font, const QString& text,
                                   PictureRequests::Completion completion) {
    requests.add(
        list == List::catalogue ? queue : priorityQueue, key, [font, text] { return sample(font, text); },
        std::move(completion));
}

void FontImageGenerator::cancelAllOperations() {
    queue.cancelAllOperations();
    priorityQueue.cancelAllOperations();
}
