#include "platform/declarative/MenuContents.h"

#include "platform/declarative/Building.h"
#include "platform/declarative/Place.h"

#include <algorithm>

void MenuContents::add(const View& view) {
    if (view) view.node()->addTo(*this);
}

void MenuContents::add(const std::function<Views()>& build) {
    Views views;
    {
        const Building building(environment, [] {});
        views = build();
    }
    add(views);
}

void MenuContents::add(const Views& views) {
    for (const View& view : views)
        add(view);
}

void MenuContents::add(const View& view, const std::function<void(Environment&)>& change) {
    const Environment outer = environment;
    change(environment);
    add(view);
    environment = outer;
}

void MenuContents::add(const Ref<UIMenuElement>& entry) {
    if (const Ref<UIAction> action = as<UIAction>(entry)) action->tint = environment.tint;
    groups.back().entries.push_back(entry);
}

void MenuContents::divide(const QString& nextTitle) {
    groups.push_back({nextTitle, {}});
}

Ref<UIMenu> MenuContents::menu() const {
    UIMenuElements all;
    const auto filled =
        std::count_if(groups.begin(), groups.end(), [](const Entries& group) { return !group.entries.empty(); });
    for (const Entries& group : groups) {
        if (group.entries.empty()) continue;
        if (filled == 1 && group.title.isEmpty()) return make<UIMenu>(group.entries);
        all.push_back(make<UIMenu>(group.title, nullptr, group.entries, UIMenu::Display::inline_));
    }
    return make<UIMenu>(all);
}
