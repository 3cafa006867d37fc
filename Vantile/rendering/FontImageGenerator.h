#pragma once

#include "Vantile/rendering/PictureRequests.h"

class Font;

// Sample texts in the fonts that lists offer.
class FontImageGenerator {
public:
    static FontImageGenerator& shared();

    // The fonts of the catalogue wait for those of the toolbar.
    enum class List { catalogue, toolbar };
    // No picture comes when the font lacks a letter of the text. Lower-case letters may be shown as capitals.
    void makeImage(List list, const QString& key, const Ref<Font>& font, const QString& text,
                   PictureRequests::Completion completion);
    // When a list closes or loads anew.
    void cancelAllOperations();

private:
    const OperationQueue queue{1, QualityOfService::utility};
    const OperationQueue priorityQueue{1};
    PictureRequests requests;
};
