#include "Vantile/browser/ItemsSearchBar.h"

#include "Vantile/browser/Luminous.h"
#include "platform/declarative/Animation.h"
#include "platform/declarative/clearButton.h"
#include "platform/declarative/declarative.h"

namespace {

const Animation opening = Animation::spring(0.5, 1);

} // namespace

View ItemsSearchBar::body() const {
    if (!isSearching.get()) {
        return Button(luminousSymbol(QStringLiteral("magnifyingglass")),
                      [open = isSearching, focus = isFocused] {
                          withAnimation(opening, [&] { open.set(true); });
                          focus.set(true);
                      })
            .accessibilityLabel(QStringLiteral("magnifyingglass"));
    }
    const View field = HStack(8, {Symbol(QStringLiteral("magnifyingglass"))
                                      .font(iconFont(18))
                                      .foreground(UIColor::named(QStringLiteral("systemGray"))),
                                  clearButton(TextField("fontList.search", searchText)
                                                  .focused(isFocused)
                                                  .onChange(searchText.get(), action)
                                                  .frame({}, 44),
                                              searchText)});
    return HStack(8, {onVeil(field.padding({0, 14, 0, 6}), Capsule()),
                      Button(luminousSymbol(QStringLiteral("xmark")), [text = searchText, open = isSearching] {
                          text.set({});
                          open.set(false);
                      }).accessibilityLabel(QStringLiteral("xmark"))});
}
