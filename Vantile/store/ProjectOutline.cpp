#include "Vantile/store/ProjectOutline.h"

#include "Vantile/document/CanvasType.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/VideoItem.h"
#include "Vantile/store/Project.h"
#include "Vantile/store/ProjectRecord.h"

namespace {

// What is missing in a page is as in a new one, as it is when the page is made.
struct PageShape {
    CanvasType canvasType = CanvasType::canvas9x16;
    double originalRatio = 1;
    CGSize customCanvasSize{1080, 1920};

    void fields(Coder& c) {
        c.required("canvasType", canvasType);
        c.lenient("originalRatio", originalRatio);
        c.lenient("customCanvasSize", customCanvasSize);
    }
};

double sound(double ratio) {
    return std::isfinite(ratio) && ratio > 0 ? ratio : 1;
}

ProjectOutline outline(int pageCount, const PageShape& page, bool showsFilm) {
    const auto fixed = fixedRatio(page.canvasType);
    const double original = sound(page.originalRatio);
    const double own = page.canvasType == CanvasType::canvasCustom
                           ? sound(page.customCanvasSize.width / page.customCanvasSize.height)
                           : original;
    return {pageCount, fixed.value_or(own), fixed.value_or(original), showsFilm};
}

} // namespace

ProjectOutline readProjectOutline(const QUrl& projectFolder) {
    const auto pages = readProjectPages(projectFolder);
    if (pages.empty()) return {};
    const Value& first = pages.front();
    return outline(int(pages.size()), Coder::read<PageShape>(first),
                   first["backgroundPreview"]["itemType"].utf8() == "video");
}

ProjectOutline outlineOf(Project& project) {
    const auto first = project.model(0);
    const Ref<EditorPreviewModel> background = first->backgroundModel;
    return outline(project.numberOfPages, {first->canvasType, first->originalRatio, first->customCanvasSize},
                   background && as<VideoItem>(background->item.get()));
}
