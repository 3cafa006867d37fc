#include "Vantile/browser/ItemsSearchBar.h"

#include "Vantile/browser/Luminous.h"
#include "platform/declarative/Animation.h"
#include "platform/declarative/clearButton.h"
#include "platform/declarative/declarative.h"

using namespace Qt::StringLiterals;

namespace {

const Animation opening = Animation::spring(0.5, 1);

} // namespace

void ItemsSearch::close() {
    text = QString();
    isOpen = false;
}

View ItemsSearchBar::body() const {
    if (!search->isOpen) {
        return Button(luminousSymbol(u"magnifyingglass"_s),
                      [search = search] {
                          withAnimation(opening, [&] { search->isOpen = true; });
                          search->isFocused = true;
                      })
            .accessibilityLabel(u"magnifyingglass"_s);
    }
    const View field =
        HStack(8, {Symbol(u"magnifyingglass"_s).font(iconFont(18)).foreground(UIColor::named(u"systemGray"_s)),
                   clearButton(TextField("fontList.search", search->text)
                                   .focused(search->isFocused)
                                   .onChange(search->text.get(), action)
                                   .frame({}, 44),
                               search->text)});
    return HStack(
        8, {onVeil(field.padding({0, 14, 0, 6}), Capsule()),
            Button(luminousSymbol(u"xmark"_s), [search = search] { search->close(); }).accessibilityLabel(u"xmark"_s)});
}
