#pragma once

#include "platform/declarative/View.h"

#include <algorithm>

using namespace Qt::StringLiterals;

struct Tab {
    const char* title;
    QString symbol;
    std::function<View()> content;
    // While another tab is chosen; none for the same one.
    QString symbolAtRest = {};
};

struct TabBarColors {
    UIColor chosen = UIColor::named(u"tabbarSelectedColor"_s);
    // What scrolls beneath the bar fades into it.
    UIColor floor = UIColor::named(u"editorVCBackgroundColor"_s);
};

// How wide the bar of the tabs is where it stands in the row of the titles; 0 where it lies at the foot.
extern const EnvironmentKey<double> tabsInBar;

// Screens side by side with a bar to choose between them: at the foot of a phone, between title and buttons of a wide
// screen. Each is built when it is first chosen and then kept.
View TabView(int selection, const std::function<void(int)>& select, std::vector<Tab> tabs,
             const TabBarColors& colors = {});

// TabView(s->tab, {{Area::feed, {"feed", "house", …}}, {Area::mine, {…}}})
template <class Tag>
View TabView(Published<Tag>& selection, const std::vector<std::pair<Tag, Tab>>& tabs, const TabBarColors& colors = {}) {
    std::vector<Tab> all;
    std::vector<Tag> tags;
    for (const auto& [tag, tab] : tabs) {
        all.push_back(tab);
        tags.push_back(tag);
    }
    const auto chosen = std::find(tags.begin(), tags.end(), selection.get());
    return TabView(
        chosen == tags.end() ? 0 : int(chosen - tags.begin()),
        [binding = Binding<Tag>(selection), tags](int index) { binding.set(tags[std::size_t(index)]); }, std::move(all),
        colors);
}
