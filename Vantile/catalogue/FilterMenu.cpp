#include "Vantile/catalogue/FilterMenu.h"

#include "Vantile/catalogue/model/Items.h"
#include "Vantile/catalogue/model/ItemsManager.h"
#include "Vantile/catalogue/model/TextFontModel.h"
#include "platform/graphics/NSAttributedString.h"
#include "platform/ui/UIMenu.h"

#include <algorithm>

namespace {

UIFont fontFor(const FilterItem& filter) {
    constexpr double size = 15;
    const UIFont usual = UIFont::system(size, UIFont::Weight::bold);
    if (filter.kind != FilterItem::custom || !filter.tag->fontID) return usual;
    const auto& fonts = ItemsManager::shared()->items->textFonts;
    const auto found =
        std::find_if(fonts.begin(), fonts.end(), [&](const auto& font) { return font->id == *filter.tag->fontID; });
    if (found == fonts.end()) return usual;
    return UIFont::named((*found)->fontName.value_or(QString()), size).value_or(UIFont::system(size));
}

UIMenuElements actions(const std::vector<FilterItem>& filters, const FilterItem& current,
                       const std::function<void(const FilterItem&)>& select) {
    UIMenuElements all;
    for (const FilterItem& filter : filters) {
        const auto action = make<UIAction>(filter.title(), nullptr, [select, filter] { select(filter); });
        action->isOn = filter.title() == current.title();
        action->attributedTitle = NSAttributedString(filter.title(), {.font = fontFor(filter)});
        all.push_back(action);
    }
    return all;
}

} // namespace

Ref<UIMenu> filterMenu(const FilterItems& filters, const FilterItem& current,
                       std::function<void(const FilterItem&)> select) {
    UIMenuElements groups;
    for (const auto& group : {filters.mainItems, filters.otherItems}) {
        if (group.empty()) continue;
        groups.push_back(make<UIMenu>(QString(), nullptr, actions(group, current, select), UIMenu::Display::inline_));
    }
    return make<UIMenu>(groups);
}
