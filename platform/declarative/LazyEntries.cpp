#include "platform/declarative/LazyEntries.h"

namespace {

// So many views may stand side by side before two paths are the same, which only mixes up their states.
constexpr quint64 mostSiblings = 61;

} // namespace

void LazyEntries::add(const Views& views, quint64 path) {
    for (std::size_t i = 0; i < views.size(); ++i)
        add(views[i], path * mostSiblings + i + 1);
}

void LazyEntries::add(const View& view, quint64 path) {
    if (!view || view.node()->addEntriesTo(*this, path)) return;
    const ListEntries* list = view.node()->listEntries();
    if (!list) {
        all.push_back({{path}, view, LazyEntry::itself, role, section, view.node()->gridColumns()});
        return;
    }
    all.reserve(all.size() + list->ids.size());
    for (std::size_t i = 0; i < list->ids.size(); ++i)
        all.push_back({{path, list->ids[i]}, view, i, role, section});
}

void LazyEntries::addSection(const View& header, const Views& views, const View& footer, quint64 path) {
    const int outer = std::exchange(section, ++sections);
    const auto addAs = [&](LazyEntry::Role next, const View& view, quint64 place) {
        const LazyEntry::Role before = std::exchange(role, next);
        add(view, path * mostSiblings + place);
        role = before;
    };
    addAs(LazyEntry::Role::header, header, 1);
    add(views, path * mostSiblings + 2);
    addAs(LazyEntry::Role::footer, footer, 3);
    section = outer;
}
