#include "Vantile/templates/TemplatesHomeView.h"

#include "Vantile/admin/AdminSessionStore.h"
#include "Vantile/backend/SearchModel.h"
#include "Vantile/templates/AppSheetChrome.h"
#include "Vantile/templates/CatalogueParts.h"
#include "Vantile/templates/CategoryGridView.h"
#include "Vantile/templates/FormatFilterOption.h"
#include "Vantile/templates/TemplateSectionView.h"
#include "Vantile/templates/TemplatesGrid.h"
#include "Vantile/templates/TemplatesViewModel.h"
#include "platform/declarative/Button.h"
#include "platform/declarative/ForEach.h"
#include "platform/declarative/Image.h"
#include "platform/declarative/Lazy.h"
#include "platform/declarative/Presenting.h"
#include "platform/declarative/ScreenRoom.h"
#include "platform/declarative/ScrollView.h"
#include "platform/foundation/Localized.h"

using namespace Qt::StringLiterals;

namespace {

constexpr qint64 searchLimit = 20, resultsLimit = 30;
constexpr double typingPause = 0.5;

// All templates of the chosen formats.
struct ResultsByFiltersView {
    std::vector<int> selectedFormatIds;

    struct State : ObservableObject {
        Task<> begin(std::vector<int> formats) {
            if (!pages->projects->empty()) co_return;
            co_await pages->load([ratio = aspectRatioOptions(formats)](qint64 offset) {
                return TemplatesNetworkManager::shared()->searchProjects(
                    formatSearchModel(ratio, offset, resultsLimit));
            });
        }
        const Ref<TemplatePages> pages = make<TemplatePages>();
    };
    View body(const Ref<State>& s) const {
        return onBlack(TemplatesGrid{s->pages})
            .task([s, formats = selectedFormatIds] { return s->begin(formats); })
            .navigationTitle("nav.results");
    }
};

// As it was then: the home may lose it.
struct SelectedSection {
    QString id;
    TemplateSection section;
};

struct HomeState : ObservableObject {
    Task<> loadSectionsIfNeeded() {
        // Whoever runs the catalogue may come back from changing it.
        const bool mayHaveChanged = AdminSessionStore::shared()->adminKey.get().has_value();
        if (viewModel->sections->empty() || mayHaveChanged) co_await viewModel->load();
        hasBegun = true;
    }

    Task<> search(QString text) {
        const QString words = text.trimmed();
        if (words.isEmpty()) co_return found->clear();
        co_await found->load(
            [words](qint64 offset) {
                return TemplatesNetworkManager::shared()->semanticSearch(words, searchLimit, offset);
            },
            typingPause);
    }

    const Ref<TemplatesViewModel> viewModel = make<TemplatesViewModel>();
    const Ref<TemplatePages> found = make<TemplatePages>();
    Published<bool> hasBegun = false;
    // A form on a phone, a screen of its own where there is room for a wall.
    Published<std::optional<SelectedSection>> selectedSection, openedSection;
    Published<std::vector<int>> selectedFormatIds;
    Published<bool> showFilterResults = false, openFilterResults = false;
};

View sections(const Ref<HomeState>& s) {
    std::vector<TemplateSection> filled = s->viewModel->sections;
    std::erase_if(filled, [](const TemplateSection& section) { return previewProjects(section).empty(); });
    const auto row = [s, isWide = isScreenWide()](const TemplateSection& section) {
        return TemplateSectionView{section, [s, section, isWide] {
                                       (isWide ? s->openedSection : s->selectedSection) =
                                           SelectedSection{section.id(), section};
                                   }};
    };
    return ScrollView(LazyVStack(24, {ForEach(filled, &TemplateSection::id, row)})).refreshable([s] {
        return s->viewModel->load();
    });
}

View contents(const Ref<HomeState>& s, bool isSearching) {
    if (isSearching) return TemplatesGrid{s->found, 2, 12, {10, 20, 12, 20}};
    const Ref<TemplatesViewModel>& model = s->viewModel;
    if (!model->sections->empty()) return sections(s);
    if (model->isLoading || !s->hasBegun) return CatalogueSpinner();
    const Action load = [model] { return model->load(); };
    if (model->errorMessage.get()) return CatalogueNotice{.message = *model->errorMessage.get(), .action = load};
    return CatalogueNotice{"empty.noData", localized("empty.tryRefresh"), "button.refresh", load, false};
}

struct Home {
    Binding<QString> searchText;

    using State = HomeState;
    View body(const Ref<State>& s) const {
        const QString text = searchText.get();
        const View back = Button(BarSymbol(u"chevron.left"_s), [dismiss = env().dismiss] {
                              dismiss();
                          }).accessibilityLabel(u"Back"_s);
        const View formats = FormatFilterMenuButton{s->selectedFormatIds, [s, isWide = isScreenWide()] {
                                                        (isWide ? s->openFilterResults : s->showFilterResults) = true;
                                                    }};
        const auto section = [s](const SelectedSection& selected) {
            return CategoryGridView{selected.section, s->viewModel};
        };
        return onBlack(contents(s, !text.trimmed().isEmpty()))
            .onChange(text, [s, text] { return s->search(text); })
            .task([s] { return s->loadSectionsIfNeeded(); })
            .sheet(s->showFilterResults,
                   [s] { return appSheetChrome(ResultsByFiltersView{s->selectedFormatIds}, true); })
            .sheet(s->selectedSection,
                   [section](const SelectedSection& selected) { return appSheetChrome(section(selected), true); })
            .navigationDestination(s->openFilterResults, [s] { return ResultsByFiltersView{s->selectedFormatIds}; })
            .navigationDestination(s->openedSection, section)
            .navigationTitle("nav.templates")
            .toolbar(Leading, {back})
            .toolbar(Trailing, {formats});
    }
};

} // namespace

View TemplatesHomeView::body() const {
    return Home{searchText};
}
