/*
 * Builds a collage canvas with four cells and puts the same clip into each of them. The cells are
 * paths in fractions of the canvas, and together either set covers it completely.
 */
#include "bench/export/Collage.h"

#include "Vantile/catalogue/model/CollageItem.h"
#include "Vantile/collage/CollageContainerView.h"
#include "Vantile/collage/CollageMediaItemView.h"
#include "Vantile/collage/CollageMediaView.h"
#include "Vantile/items/CollageInfo.h"
#include "platform/media/AVPlayer.h"

using namespace Qt::StringLiterals;

Ref<CollageCanvasView> filmCollage(const QUrl& clip, bool isSlanted) {
    const char* straight[] = {"M0,0 L0.5,0 L0.5,0.5 L0,0.5", "M0.5,0 L1,0 L1,0.5 L0.5,0.5",
                              "M0,0.5 L0.5,0.5 L0.5,1 L0,1", "M0.5,0.5 L1,0.5 L1,1 L0.5,1"};
    const char* slanted[] = {"M0,0 L1,0 L1,0.1 L0,0.34", "M0,0.34 L1,0.1 L1,0.38 L0,0.62",
                             "M0,0.62 L1,0.38 L1,0.66 L0,0.9", "M0,0.9 L1,0.66 L1,1 L0,1"};
    CollageItem layout{.dividers = {{u"M0,0.5 L1,0.5"_s}}};
    for (const char* cell : isSlanted ? slanted : straight)
        layout.placeholders.push_back({QString::fromLatin1(cell)});
    const auto canvas = make<CollageCanvasView>(layout, UIColor::white(), 3);
    // 374 by 467.5 has the proportions 4 to 5. The layout has to run before the films are handed
    // to the containers.
    canvas->setFrame({0, 0, 374, 467.5});
    canvas->layoutIfNeeded();
    for (const auto& cell : canvas->containers) {
        const auto film = make<CollageInfoItem>();
        film->type = CollageInfoItem::CollageInfoItemType::video;
        film->tempPath = clip;
        cell->replaceMedia(film);
        // Paused, so that four players do not take processor time while an export is measured.
        cell->mediaView->mediaView->videoView->player()->pause();
    }
    return canvas;
}
