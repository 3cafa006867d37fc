/*
 * Draws a preview of the projects that match a gallery's payload, 20 to a page in two columns. The
 * sheet's task and the refresh button both run the model's reload, and fetch supplies one page for
 * a given offset. What body draws follows from the model's items and errorMessage: tiles, a footer
 * alone, or tiles with the error below them.
 */
#include "Vantile/console/galleries/AdminGalleryPreviewSheet.h"

#include "Vantile/backend/AdminAPIProvider.h"
#include "Vantile/console/AdminParts.h"
#include "Vantile/console/AdminProjectThumbnailView.h"

using namespace Qt::StringLiterals;

namespace {

constexpr qint64 pageLength = 20;
constexpr double gap = 10, radius = 12;

View tile(const V2Project& project) {
    return AdminProjectPicture(project)
        .scaledToFit(thumbnailAspectRatio(project))
        .clipShape(RoundedRectangle(radius))
        .overlay(RoundedRectangle(radius).strokeBorder(UIColor::gray(1, 0.08)))
        .accessibilityLabel(project.id);
}

} // namespace

auto AdminGalleryPreview::fetch(qint64 offset) const -> Task<Page> {
    const AdminGalleriesAPI api{AdminAPIProvider::shared().makeClient()};
    Page page = co_await api.preview(makePreviewRequest(payload, pageLength, offset));
    ApiMeta meta = page.meta.value_or(ApiMeta());
    // Without a hasMore in the answer the length of the page decides: 20 projects make it true, 13
    // make it false. A last page of exactly 20 therefore still counts as having more.
    if (!meta.hasMore) meta.hasMore = qint64(page.data.size()) >= pageLength;
    page.meta = meta;
    co_return page;
}

View AdminGalleryPreviewSheet::body(const Ref<State>& s) const {
    const Ref<AdminGalleryPreview> model = s->model;
    const Paging paging = model->paging("admin.galleries.preview.empty");
    const View tiles = when(!model->items->empty(), [&] {
        return LazyVGrid({GridItem(), GridItem()}, gap, {PagedRows(model->items.get(), paging, tile)});
    });
    // An empty list draws no PagedRows, so the paging needs this footer of its own.
    const View nothing = when(model->items->empty(), [&] { return PagingFooter(paging, true).padding({20, 0, 0, 0}); });
    // The next page did not come.
    const View failure = when(model->errorMessage.get() && !model->items->empty(), [&] {
        // With no tiles this text stays away and the footer stands alone.
        return Text(*model->errorMessage.get()).foreground(AdminColor::red()).fillWidth(Leading);
    });
    const auto reload = [model] { return model->reload(); };
    // In line with what stands below the bar.
    const View cancel = Button("button.cancel", [close = env().dismiss] { close(); }).padding({0, 12, 0, 0});
    return presentationDragIndicator(ScrollView(VStack(12, {tiles, nothing, failure}).padding(12, 10)))
        .background(View(UIColor::named(u"toolbarBackgroundColor"_s)).ignoresSafeArea())
        .navigationTitle("admin.galleries.preview.title")
        .toolbar(Leading, {cancel})
        .toolbar(Trailing, {Button("button.refresh", u"arrow.clockwise"_s, reload)})
        .task(reload);
}
