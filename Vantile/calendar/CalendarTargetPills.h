#pragma once

#include "platform/declarative/declarative.h"

#include <QStringList>

#include <algorithm>

// Words in a row, of which one is chosen: the part of a calendar that the controls below change.
struct CalendarTargetPills {
    QStringList titles;
    int selection;
    std::function<void(int)> choose;

    struct State : ObservableObject {
        const ScrollProxy scroll;
    };
    View body(const Ref<State>& s) const;
};

// When the chosen part is no longer shown, the first takes its place.
template <class Target>
Target chosenOf(const std::vector<Target>& available, const Published<Target>& target) {
    const bool isThere = std::ranges::find(available, target.get()) != available.end();
    return isThere ? target.get() : available.front();
}

template <class Target>
View targetPills(const std::vector<Target>& available, Published<Target>& target, QString (*title)(Target)) {
    QStringList titles;
    for (const Target each : available)
        titles.append(title(each));
    const auto chosen = std::ranges::find(available, chosenOf(available, target));
    return CalendarTargetPills{
        titles, int(chosen - available.begin()),
        [available, binding = Binding<Target>(target)](int index) { binding.set(available[std::size_t(index)]); }};
}

// A long list that runs on beneath the pills.
View pillsAbove(const View& pills, const View& list);
