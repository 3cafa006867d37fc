/*
 * Gives the toolbar tests a ready-made picture to edit and a way to wait until a view tree has no
 * visible image view without its image, so that what a test taps or saves is complete.
 */
#pragma once

#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/Sticker.h"
#include "platform/graphics/CGContext.h"
#include "platform/graphics/ImageData.h"
#include "platform/ui/UIImageView.h"
#include "tests/support/TestClock.h"

#include <algorithm>

// Cells show their pictures when these are made.
inline bool lacksPictures(const UIView& view) {
    // A hidden, fully transparent or empty view settles the answer for its whole subtree, so an
    // unfilled image view inside it holds nobody up.
    if (view.isHidden() || view.alpha() == 0 || view.bounds().isEmpty()) return false;
    const auto* picture = dynamic_cast<const UIImageView*>(&view);
    if (picture && !picture->image()) return true;
    return std::ranges::any_of(view.subviews(), [](const auto& each) { return lacksPictures(*each); });
}

inline void waitForPictures(const Ref<UIView>& view) {
    // When the time runs out this records a failure, but the test goes on.
    EXPECT_TRUE(runUntil([&] { return !lacksPictures(*view); }));
}

// A sun over the sea.
inline Ref<EditorPreviewModel> picture() {
    CGContext context(600, 400);
    context.fill({0, 0, 600, 240}, UIColor(0.95, 0.6, 0.3));
    context.fill(CGPath::oval({360, 60, 120, 120}), UIColor(1, 0.95, 0.8));
    context.fill({0, 240, 600, 160}, UIColor(0.15, 0.3, 0.35));
    const auto item = Sticker::withPicture(StickerKind::photo);
    item->serializedImageData = pngData(context.makeImage());
    return make<EditorPreviewModel>(item, make<ItemAdditionalInfo>(), CATransform3D(), CGRect(0.1, 0.1, 0.8, 0.3));
}
