/*
 * Joins the search field, the proposals and the results in one screen, while a SearchViewModel
 * does the asking. Typed text reaches search() through the change handler. A chosen proposal
 * instead puts its name in the field and starts a search of its own. The body then shows either
 * the proposals or the grid, judged by the text and the model's state.
 */
#include "Vantile/templates/SearchView.h"

#include "Vantile/templates/AppSheetChrome.h"
#include "Vantile/templates/CatalogueParts.h"
#include "Vantile/templates/FormatFilterOption.h"
#include "Vantile/templates/SuggestionsView.h"
#include "Vantile/templates/TemplatesColorPickerView.h"
#include "Vantile/templates/TemplatesGrid.h"
#include "platform/declarative/Button.h"
#include "platform/declarative/Image.h"
#include "platform/declarative/Navigation.h"
#include "platform/declarative/Presenting.h"
#include "platform/declarative/ScreenRoom.h"
#include "platform/declarative/ScrollView.h"
#include "platform/foundation/Localized.h"

using namespace Qt::StringLiterals;

namespace {

struct SearchState : ObservableObject {
    Task<> searchTextChanged() {
        // Reading the flag also lowers it, so one change made by choose() is passed over and later
        // typing searches again.
        if (std::exchange(suppressTextChangeSearch, false)) co_return;
        co_await viewModel->search(searchText);
    }

    // A proposal shows its name in the field, but is not sought by it.
    void choose(const QString& name, std::function<Task<>()> search) {
        // Must be raised before the text changes. Otherwise searchTextChanged() would search for
        // the name as words, in place of the proposal's own search.
        suppressTextChangeSearch = true;
        searchText = name;
        Task<>::start(std::move(search));
    }

    const Ref<SearchViewModel> viewModel = make<SearchViewModel>();
    Published<QString> searchText;
    Published<bool> showColorPicker = false;
    // Who comes here by a mouse has keys, too.
    Published<bool> isTyping = false;
    bool suppressTextChangeSearch = false;
};

View suggestions(const Ref<SearchState>& s) {
    const Ref<SearchViewModel> model = s->viewModel;
    return SuggestionsView{
        model->popularCollections, model->popularTags,
        [s, model](int format) {
            s->choose(formatLabels({format}), [model, format] { return model->searchFormats({format}); });
        },
        [s, model](const PopularCollectionItem& item) {
            s->choose(item.title, [model, item] {
                return item.galleryId ? model->searchGallery(*item.galleryId) : model->search(item.query);
            });
        },
        [s, model](const PopularTagItem& tag) {
            // A tag titled "Cats" with identifier 7 shows "Cats" in the field but runs
            // searchTag(7); without an identifier its query is searched as words.
            s->choose(tag.title, [model, tag] {
                return tag.tagIdentifier ? model->searchTag(*tag.tagIdentifier) : model->search(tag.query);
            });
        }};
}

struct Search {
    using State = SearchState;

    View body(const Ref<State>& s) const {
        const Ref<SearchViewModel> model = s->viewModel;
        // All three must hold, so results stay visible while they exist and the grid takes over as
        // soon as loading starts. Text of spaces counts as empty, as it does in
        // SearchViewModel::search().
        const bool isIdle = s->searchText->trimmed().isEmpty() && model->projects->empty() && !model->isLoading;
        const View shown = isIdle ? ScrollView(suggestions(s).padding({2, 0, 12, 0})).refreshable([model] {
            return model->refreshDiscover();
        })
                                  : View(TemplatesGrid{model, 2, 12, {10, 20, 12, 20}});
        const View palette = Button(BarSymbol(u"swatchpalette.fill"_s), [s] {
                                 s->showColorPicker = true;
                             }).accessibilityLabel(localized("nav.color"));
        // The field is attached to whichever content is shown, so it stays in place when proposals
        // give way to results.
        return onBlack(shown.searchable(s->searchText, "Найти шаблоны").focused(s->isTyping))
            .onAppear([s, isWide = isScreenWide()] { s->isTyping = isWide; })
            .onChange(s->searchText.get(), [s] { return s->searchTextChanged(); })
            .task([model] { return model->loadDiscover(); })
            .sheet(s->showColorPicker, [] { return appSheetChrome(TemplatesColorPickerView(), false); })
            .navigationTitle("nav.search")
            .toolbar(Trailing, {palette});
    }
};

} // namespace

View SearchView::body() const {
    return NavigationStack(Search());
}
