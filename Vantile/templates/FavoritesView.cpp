/*
 * Shows the favourites that the shared manager holds, as a grid of cards or, if there are none, as
 * a hint. The manager is the one source: the screen has it load when it appears and when it is
 * pulled down, and a card's menu changes it directly. A tap on a card opens the template together
 * with the list of favourites.
 */
#include "Vantile/templates/FavoritesView.h"

#include "Vantile/templates/CatalogueParts.h"
#include "Vantile/templates/TemplateDetailView.h"
#include "Vantile/templates/TemplatesFavoritesManager.h"
#include "platform/declarative/Animation.h"
#include "platform/declarative/Button.h"
#include "platform/declarative/ForEach.h"
#include "platform/declarative/Image.h"
#include "platform/declarative/Lazy.h"
#include "platform/declarative/Navigation.h"
#include "platform/declarative/ScrollView.h"
#include "platform/declarative/Stack.h"
#include "platform/declarative/Text.h"
#include "platform/ui/columnsFor.h"

using namespace Qt::StringLiterals;

namespace {

View nothingYet() {
    const UIColor gray = UIColor::named(u"secondaryLabel"_s);
    return VStack(
        20,
        {Symbol(u"heart.slash"_s)
             .font(UIFont::system(70, UIFontWeight::thin))
             .foreground(gray.withAlphaComponent(0.6))
             .padding({0, 0, 8, 0}),
         Text("tab.favorites").font(UIFont::system(22, UIFontWeight::semibold)),
         Text("favorites.empty.description").foreground(gray).textAlignment(NSTextAlignment::center).padding(50, 0)});
}

View card(const Ref<TemplatesFavoritesManager>& favorites, const TemplateProject& project) {
    // Every card here stands for a favourite, so toggling takes it out. The project is copied,
    // because the menu may call this long after the reference passed to card has ended.
    const auto remove = [favorites, project] {
        withAnimation(Animation::spring(0.3, 0.7), [&] { favorites->toggleFavorite(project); });
    };
    // The list is read when the link makes its screen, not when the card is drawn.
    const View link = NavigationLink(
        FeedCard{project}, [favorites, project] { return TemplateDetailView{project, favorites->favoriteProjects}; });
    return ContextMenu(link.buttonStyle(ButtonStyle::plain), [remove] {
        return Views{Button("favorites.remove", u"heart.slash"_s, remove, ButtonRole::destructive)};
    });
}

} // namespace

View FavoritesView::body() const {
    const Ref<TemplatesFavoritesManager>& favorites = TemplatesFavoritesManager::shared();
    // loadFavorites is a plain call while refreshable wants a task, so this coroutine has nothing
    // to wait for.
    const auto reload = [favorites]() -> Task<> {
        favorites->loadFavorites();
        co_return;
    };
    const auto entry = [favorites](const TemplateProject& project) { return card(favorites, project); };
    // Pulling down belongs to the grid alone. The hint has no such gesture, and there the
    // favourites are loaded again when the screen next appears.
    const View shown = favorites->favoriteProjects->empty()
                           ? nothingYet()
                           : GeometryReader([favorites, entry](CGSize size) {
                                 // Counted from the width that is offered at the moment, so a
                                 // turned or resized screen gets its columns anew.
                                 const auto columns = std::size_t(columnsFor(size.width, 3, usualTemplateWidth));
                                 return ScrollView(LazyVGrid(std::vector<GridItem>(columns), 10,
                                                             {ForEach(favorites->favoriteProjects.get(), entry)})
                                                       .padding(12));
                             }).refreshable(reload);
    return onBlack(shown).onAppear([favorites] { favorites->loadFavorites(); }).navigationTitle("tab.favorites");
}
