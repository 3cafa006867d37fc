#include "Vantile/templates/SimilarProjectsView.h"

#include "Vantile/templates/PagedTemplatesView.h"
#include "Vantile/templates/SimilarProjects.h"

View SimilarProjectsView::body() const {
    const auto similar = make<SimilarProjects>(sourceProject.id);
    return View(PagedTemplatesView{.source = [similar](qint64 offset) { return similar->page(offset); }})
        .navigationTitle("button.similar");
}
