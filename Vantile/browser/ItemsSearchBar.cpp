#include "Vantile/browser/ItemsSearchBar.h"

#include "Vantile/browser/Luminous.h"
#include "platform/declarative/Animation.h"
#include "platform/declarative/clearButton.h"
#include "platform/declarative/declarative.h"

namespace {

const Animation opening = Animation::spring(0.5, 1);

} // namespace

void ItemsSearch::close() {
    text = QString();
    isOpen = false;
}

View ItemsSearchBar::body() const {
    if (!search->isOpen) {
        return Button(luminousSymbol(QStringLiteral("magnifyingglass")),
                      [search = search] {
                          withAnimation(opening, [&] { search->isOpen = true; });
                          search->isFocused = true;
                      })
            .accessibilityLabel(QStringLiteral("magnifyingglass"));
    }
    const View field = HStack(8, {Symbol(QStringLiteral("magnifyingglass"))
                                      .font(iconFont(18))
                                      .foreground(UIColor::named(QStringLiteral("systemGray"))),
                                  clearButton(TextField("fontList.search", search->text)
                                                  .focused(search->isFocused)
                                                  .onChange(search->text.get(), action)
                                                  .frame({}, 44),
                                              search->text)});
    return HStack(8, {onVeil(field.padding({0, 14, 0, 6}), Capsule()),
                      Button(luminousSymbol(QStringLiteral("xmark")), [search = search] { search->close(); }).accessibilityLabel(QStringLiteral("xmark"))});
}
