/*
 * Shows one section of the home as a grid that can load more. SectionProjects stands between the
 * two: it passes requests on to the home's model and gets the results not from these calls but
 * from its subscription to the home's sections. The grid's state holds it, so a redraw does not
 * start it over.
 */
#include "Vantile/templates/CategoryGridView.h"

#include "Vantile/templates/CatalogueParts.h"
#include "Vantile/templates/TemplateSectionView.h"
#include "Vantile/templates/TemplatesGrid.h"
#include "platform/declarative/ScreenRoom.h"

#include <algorithm>

namespace {

// Content that is neither a tag nor a gallery has an empty title.
QString displayTitle(const TemplateSection& section) {
    if (const auto* tag = std::get_if<TagModel>(&section.content)) return tag->displayTitle();
    if (const auto* gallery = std::get_if<GalleryModel>(&section.content)) return gallery->displayTitle();
    return {};
}

// A section as the home knows it, or as it was when that has lost it.
class SectionProjects final : public TemplatesList {
public:
    SectionProjects(TemplateSection section, Ref<TemplatesViewModel> home)
        : section(std::move(section))
        , home(std::move(home)) {
        // The parameters bear the names of the members and have been moved from by now, so this->
        // is needed here.
        projects = previewProjects(this->section);
        token = this->home->sections.sink([this](const std::vector<TemplateSection>& all) {
            // The section is found by its id, since its place in the list may change. If it is
            // gone, the last copy and its projects stay on show.
            const auto found = std::ranges::find(all, this->section.id(), &TemplateSection::id);
            if (found == all.end()) return;
            this->section = *found;
            projects = previewProjects(*found);
        });
    }

    Task<> loadMore() override {
        if (isLoadingMore) co_return;
        // The grid may be closed during the wait. This reference keeps the object, whose flag is
        // still to be reset afterwards.
        const Ref<SectionProjects> self(this);
        isLoadingMore = true;
        if (const auto* tag = std::get_if<TagModel>(&section.content)) co_await home->loadMore(*tag);
        if (const auto* gallery = std::get_if<GalleryModel>(&section.content)) co_await home->loadMore(*gallery);
        isLoadingMore = false;
    }
    // Loads the whole home, not just this section; the subscription then picks out its part.
    Task<> reload() override { return home->load(); }

private:
    TemplateSection section;
    const Ref<TemplatesViewModel> home;
    // Declared last and so destroyed first, before the section that the handler writes to through
    // a bare this.
    Token token;
};

struct SectionGrid {
    TemplateSection section;
    Ref<TemplatesViewModel> home;

    struct State : ObservableObject {
        explicit State(const SectionGrid& grid)
            : projects(make<SectionProjects>(grid.section, grid.home)) {}
        const Ref<SectionProjects> projects;
    };

    View body(const Ref<State>& s) const { return TemplatesGrid{.list = s->projects, .insets = {8, 12, 12, 12}}; }
};

} // namespace

View CategoryGridView::body() const {
    const View grid = onBlack(SectionGrid{section, viewModel}).navigationTitle(displayTitle(section));
    return isScreenWide() ? grid : grid.tabBarHidden();
}
