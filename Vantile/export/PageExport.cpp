/*
 * Builds the views of a page apart from the canvas, at the size of the export. exportView stacks
 * the backdrop, the background or its film, and then the tree of elements, whose views Exporter
 * makes one after the other with their pictures drawn on the pool. Unless the page becomes a film
 * with clips, endMovements then goes through the finished layers, ends what moves and notes the
 * longest round that remains.
 */
#include "Vantile/export/PageExport.h"

#include "PellamFoundation/Rects.h"
#include "PellamFoundation/Transforms.h"
#include "Vantile/document/EditorGroupModel.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/BaseAdditionalInfo.h"
#include "Vantile/items/CompositionFilterInfo.h"
#include "Vantile/items/GroupAdditionalInfo.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/VideoItem.h"
#include "Vantile/rendering/ElementExport.h"
#include "Vantile/rendering/ElementLayers.h"
#include "platform/graphics/UIImage.h"

#include <algorithm>
#include <ranges>

namespace {

using Purpose = PageExport::Purpose;

// Holds what all elements of one export share. Its coroutines are static and take it by value, so
// each has its own copy that lives as long as it is suspended.
class Exporter {
public:
    Exporter(CGSize size, Purpose purpose)
        : size(size)
        , purpose(purpose)
        , pageScale(size.width / usualPageWidth) {}

    static Task<Ref<UIView>> view(Exporter self, Ref<EditorPreviewModel> element) {
        // Folders may have grown it, too.
        const double whole = std::abs(decomposed(element->globalTransform()).scale[0]);
        // The width in pixels at which the element is seen: half of a page 1080 wide, doubled by
        // its scales, asks for a picture of 1080.
        const auto work = exportPicture(*element, element->globalFrame().width() * self.size.width * whole);
        const ElementPicture picture = work ? co_await onPool(work) : ElementPicture();
        const CGRect frame = self.place(*element);
        const double growth = decomposed(element->transform).scale[0];
        // Only the element's own scale enlarges the frame, around its centre: 100 wide at a scale
        // of 2 becomes 200. The scales of folders are left out here, though they count for the
        // pixels above.
        co_return exportView(element, centered({{}, frame.size * growth}, center(frame)), self.pageScale, picture);
    }

    FilmView film(const EditorModel& page) const { return exportFilm(page, size, pageScale); }

    // From back to front. The first in the tree is in front.
    static Task<> addContents(Exporter self, Ref<EditorGroupModel> group, Ref<UIView> view) {
        // A copy, as the group can change while this coroutine is suspended, which would break the
        // loop.
        const std::vector<QString> tree = group->tree;
        for (const QString& id : tree | std::views::reverse) {
            if (const auto folder = group->childGroup(id)) {
                if (folder->isHidden || self.isMissing(*folder->additionalInfo.get())) continue;
                const GroupExport made = exportView(*folder, self.place(*folder), self.pageScale);
                view->addSubview(made.view);
                // What is in a folder goes into its contents view, not beside it, and is finished
                // before the next sibling is added. So the order from back to front holds at every
                // depth.
                co_await addContents(self, folder, made.contents);
                continue;
            }
            const auto element = std::ranges::find(group->previewModels.get(), id, &EditorPreviewModel::id);
            if (element == group->previewModels->end()) continue;
            const ItemAdditionalInfo& settings = *(*element)->additionalInfo.get();
            if (settings.isHidden || self.isMissing(settings)) continue;
            if (self.purpose != Purpose::film && settings.subtitles) continue;
            view->addSubview(co_await Exporter::view(self, *element));
            // An element without work for the pool doesn't wait for it, so this pause is what
            // gives others a turn after each one.
            co_await Task<>::sleep(0);
        }
    }

private:
    CGRect place(const ModelPlaceble& model) const { return scaled(model.normFrame, size.width, size.height); }
    // Something shown from the second second on is not there yet at the beginning, so stills and
    // motion leave it out. A film keeps it.
    bool isMissing(const BaseAdditionalInfo& settings) const {
        return purpose != Purpose::film && settings.shownFrom() > CMTime::zero;
    }

    CGSize size;
    Purpose purpose;
    // How many times as large as the usual one.
    double pageScale;
};

// Goes through a layer and everything below it. In motion the frame animation is fetched before
// all are removed, and added again afterwards; rounds of 0.8 and 2 seconds make longestRound 2.
void endMovements(CALayer& layer, PageExport& page, Purpose purpose) {
    const Ref<const CAAnimation> frames = purpose == Purpose::motion ? layer.animation(frameAnimation) : nullptr;
    layer.removeAllAnimations();
    if (frames) {
        layer.add(*frames, frameAnimation);
        page.longestRound = std::max(page.longestRound, frames->duration);
    }
    for (const Ref<CALayer>& sublayer : layer.sublayers())
        endMovements(*sublayer, page, purpose);
    // A mask is not among the sublayers, so it needs a visit of its own.
    if (layer.mask()) endMovements(*layer.mask(), page, purpose);
}

} // namespace

Task<PageExport> exportView(Ref<EditorModel> page, CGSize size, Purpose purpose) {
    const Exporter exporter(size, purpose);
    PageExport result{.view = make<UIView>(CGRect({}, size)), .film = nullptr};
    if (purpose == Purpose::motion) {
        // Added before anything else, so that it lies behind the whole page.
        result.film = make<CALayer>();
        result.film->setFrame(result.view->bounds());
        result.view->layer()->addSublayer(result.film);
    }
    if (const auto backdrop = page->backdropModel.get(); backdrop && !backdrop->additionalInfo->isHidden) {
        const Ref<UIView> view = co_await Exporter::view(exporter, backdrop);
        // It is there all the time.
        view->layer()->removeAllAnimations();
        result.view->addSubview(view);
    }
    if (const auto background = page->backgroundModel.get()) {
        // A video is not made as an element: its view comes from exportFilm, and the layer for its
        // pictures becomes that of the result.
        if (as<VideoItem>(background->item.get())) {
            const FilmView film = exporter.film(*page);
            result.view->addSubview(film.view);
            result.film = film.pictures;
        } else if (!background->additionalInfo->isHidden) {
            result.view->addSubview(co_await Exporter::view(exporter, background));
        }
    }
    co_await Exporter::addContents(exporter, page->rootGroup, result.view);
    // Layout can still change the layers, so it has to be done before endMovements goes through
    // them.
    result.view->layoutIfNeeded();
    if (purpose != Purpose::film) endMovements(*result.view->layer(), result, purpose);
    co_return result;
}
