#include "platform/declarative/LazyPlace.h"

#include "platform/declarative/GroupPlace.h"
#include "platform/declarative/ViewTree.h"
#include "platform/ui/UIScreen.h"
#include "platform/ui/UIScrollView.h"

#include <algorithm>
#include <cmath>

namespace {

// Before and after the part in sight, in parts of its length.
constexpr double built = 0.5, kept = 2;

class EntryNode final : public Node {
public:
    EntryNode(const LazyEntry& entry, const LazyNeighbours& neighbours, const LazyStyle& style)
        : entry(entry)
        , neighbours(neighbours)
        , dress(style.dress) {}

    std::unique_ptr<Place> makePlace() const override { return nullptr; }
    bool equals(const Node& former) const override {
        const auto& other = static_cast<const EntryNode&>(former);
        return other.entry.source.node() == entry.source.node() && other.entry.index == entry.index &&
               other.neighbours == neighbours;
    }

    View build() const {
        const View view = entry.build();
        return dress ? dress(view, entry.role, neighbours) : view;
    }

    const LazyEntry entry;

private:
    const LazyNeighbours neighbours;
    View (*const dress)(const View&, LazyEntry::Role, const LazyNeighbours&);
};

} // namespace

void LazyEntryPlace::show(const LazyEntry& entry, const LazyNeighbours& neighbours, const LazyStyle& style,
                          const EnvironmentRef& around) {
    update(std::make_shared<EntryNode>(entry, neighbours, style), around);
}

View LazyEntryPlace::contents() {
    return as<EntryNode>().build();
}

std::unique_ptr<Place> LazyNode::makePlace() const {
    return std::make_unique<LazyPlace>();
}

LazyPlace::LazyPlace()
    : container(make<GroupView>()) {}

LazyPlace::~LazyPlace() {
    tree->forget(*this);
    std::erase(tree->scrollTargets, this);
}

void LazyPlace::apply(const Node* former) {
    if (!former) tree->scrollTargets.push_back(this);
    const std::vector<LazyEntry> before = std::exchange(entries, LazyEntries(as<LazyNode>().views).all);
    if (anchor) {
        const auto same = std::ranges::find(entries, before[anchor->first].key, &LazyEntry::key);
        anchor->first = std::size_t(same - entries.begin());
        if (same == entries.end()) anchor.reset();
    }
    std::multimap<LazyKey, std::unique_ptr<LazyEntryPlace>> known;
    for (auto& [index, place] : std::exchange(places, {}))
        known.emplace(before[index].key, std::move(place));
    for (std::size_t i = 0; i < entries.size() && !known.empty(); ++i) {
        const auto same = known.find(entries[i].key);
        if (same == known.end()) continue;
        same->second->show(entries[i], neighbours(i), style(), surroundings);
        places[i] = std::move(same->second);
        known.erase(same);
    }
    for (const auto& [key, gone] : known)
        tree->passages.depart(*gone);
    known.clear();
    findColumns();
    tree->structureChanged();
    invalidateLayout();
}

void LazyPlace::refresh() {
    isWaiting = isAwaited = false;
    const double before = lines.length();
    findAnchor();
    build(sight().grownBy(sight().length() * built));
    follow();
    dropFarFrom(sight());
    if (lines.length() != before) return invalidateLayout();
    placeEntries();
}

// What a stack asks only to learn how flexible the list is tells nothing about its entries.
bool LazyPlace::takeRoom(const std::optional<double>& room) {
    if (room && !(std::isfinite(*room) && *room > 0)) return false;
    if (breadth == room) return true;
    breadth = room;
    lines.forget();
    findColumns();
    return true;
}

CGSize LazyPlace::measure(const Proposal& proposal) {
    const std::optional<double> room = isColumn() ? proposal.width : proposal.height;
    if (takeRoom(room)) build(sight().grownBy(sight().length() * built));
    double widest = room.value_or(0);
    if (!room) {
        for (const auto& [index, entry] : places)
            widest = std::max(widest, across(entry->bundle().size({})));
    }
    const CGPoint size = point(lines.length(), widest);
    return {size.x, size.y};
}

void LazyPlace::arrange(const CGRect& area, const Proposal& proposal) {
    container->setFrame(area);
    const double before = lines.length();
    // In a room that it had before, nobody has measured it again.
    takeRoom(isColumn() ? proposal.width : proposal.height);
    build(sight().grownBy(sight().length() * built));
    follow();
    dropFarFrom(sight());
    placeEntries();
    if (std::abs(lines.length() - before) > 0.01) invalidateLayout();
}

void LazyPlace::findColumns() {
    columns.clear();
    const double room = breadth.value_or(0), gap = style().spacing;
    const auto share = [&](double left, std::size_t count) { return (left - gap * double(count - 1)) / double(count); };
    for (const GridItem& item : style().columns) {
        const std::size_t given = style().columns.size();
        const double part = share(room, given);
        const auto count =
            item.isAdaptive ? std::size_t(std::max(1.0, std::floor((part + gap) / (item.minimum + gap)))) : 1;
        for (std::size_t i = 0; i < count; ++i)
            columns.push_back({0, std::clamp(share(part, count), item.minimum, std::max(item.minimum, item.maximum))});
    }
    if (columns.empty()) columns.push_back({0, room});
    double place = 0;
    for (Column& column : columns) {
        column.start = place;
        place += column.width + gap;
    }
    // Fewer columns than fit stand in the middle.
    const double free = room - (place - gap);
    for (Column& column : columns)
        column.start += std::max(0.0, free) / 2;
    lines.arrange(entries, int(columns.size()), gap);
}

LazyPlace::Span LazyPlace::sight() const {
    UIScrollView* const scroll = scrollView();
    const double screen = along(UIScreen::main().bounds().size);
    if (!scroll) return {0, std::numeric_limits<double>::max() / 4};
    if (!container->window() || !container->isDescendantOf(*scroll)) return {0, screen};
    const CGRect seen = scroll->convertTo(container.get(), scroll->bounds());
    return isColumn() ? Span{seen.minY(), seen.maxY()} : Span{seen.minX(), seen.maxX()};
}

void LazyPlace::build(const Span& part) {
    const auto& all = lines.all();
    bool isNews = true;
    while (isNews) {
        isNews = false;
        // By how much the lines before are longer than was guessed.
        double growth = 0;
        for (std::size_t i = lines.lineAt(part.from); i < all.size() && all[i].start + growth < part.to; ++i) {
            const double guess = all[i].length;
            isNews = buildLine(i) || isNews;
            growth += all[i].length - guess;
        }
        if (isNews) lines.measure();
    }
}

bool LazyPlace::buildLine(std::size_t index) {
    const LazyLines::Line& line = lines.all()[index];
    double length = 0;
    std::size_t column = 0;
    for (std::size_t i = line.first; i < line.first + line.count; ++i) {
        std::unique_ptr<LazyEntryPlace>& place = places[i];
        if (!place) {
            place = std::make_unique<LazyEntryPlace>();
            place->begin(*tree, this);
            tree->passages.arrive(*place);
            place->show(entries[i], neighbours(i), style(), surroundings);
            tree->structureChanged();
        }
        length = std::max(length, along(place->bundle().size(offer(entries[i], column))));
        column += std::size_t(entries[i].columns);
    }
    return lines.setLength(index, length);
}

void LazyPlace::dropFarFrom(const Span& part) {
    const auto& all = lines.all();
    if (isAwaited || all.empty()) return;
    const Span near = part.grownBy(part.length() * kept);
    const auto firstOf = [&](std::size_t line) { return line < all.size() ? all[line].first : entries.size(); };
    const std::size_t begin = firstOf(lines.lineAt(near.from)), end = firstOf(lines.lineAt(near.to) + 1);
    const std::size_t dropped = std::erase_if(places, [&](const auto& each) {
        const auto& [index, place] = each;
        return (index < begin || index >= end) && place->holders == 0 && !place->isPinned;
    });
    if (dropped > 0) tree->structureChanged();
}

void LazyPlace::follow() {
    UIScrollView* const scroll = scrollView();
    const auto& all = lines.all();
    if (!scroll || all.empty()) return;
    if (anchor) {
        const double growth = all[lines.lineOf(anchor->first)].start - anchor->second;
        // At its very beginning a list shows what is new there.
        if (std::abs(growth) > 0.01 && sight().from > 0) {
            const CGPoint way = point(growth, 0);
            scroll->followContents(way);
        }
    }
    findAnchor();
}

void LazyPlace::findAnchor() {
    const auto& all = lines.all();
    if (all.empty()) return;
    const LazyLines::Line& first = all[std::min(lines.lineAt(sight().from), all.size() - 1)];
    anchor = {first.first, first.start};
}

void LazyPlace::placeEntries() {
    const Span seen = sight();
    const auto& all = lines.all();
    for (const auto& [index, entry] : places)
        entry->isInSight = entry->isPinned = false;
    const Span near = seen.grownBy(seen.length() * kept);
    for (std::size_t line = lines.lineAt(near.from); line < all.size() && all[line].start < near.to; ++line) {
        std::size_t column = 0;
        for (std::size_t i = all[line].first; i < all[line].first + all[line].count; ++i) {
            const std::size_t own = std::min(column, columns.size() - 1);
            column += std::size_t(entries[i].columns);
            const auto known = places.find(i);
            if (known == places.end()) continue;
            const Proposal room = offer(entries[i], own);
            StackedItems contents = known->second->bundle();
            const CGSize size = contents.size(room);
            // Without a breadth of its own, the list is as broad as its broadest entry.
            const double broadest = std::max(across(size), across(container->bounds().size));
            const double free = (isColumn() ? room.width : room.height).value_or(broadest) - across(size);
            const double share = isColumn() ? style().alignment.x : style().alignment.y;
            const double down = columns.size() > 1 ? (all[line].length - along(size)) / 2 : 0;
            contents.place(point(all[line].start + down, columns[own].start + free * share), room);
            known->second->isInSight = all[line].end() > seen.from && all[line].start < seen.to;
        }
    }
    if (style().pinsHeaders) pinHeader(seen);
}

// The title of the section that is seen at the top, which the next one pushes away.
void LazyPlace::pinHeader(const Span& seen) {
    const auto& all = lines.all();
    const double top = seen.from + (scrollView() ? scrollView()->adjustedContentInset().top : 0);
    const std::size_t current = lines.lineAt(top);
    if (current >= all.size()) return;
    const int section = entries[all[current].first].section;
    const auto isOwn = [&](const LazyLines::Line& line) { return entries[line.first].section == section; };
    const auto first = std::find_if(all.begin(), all.end(), isOwn);
    const LazyEntry& header = entries[first->first];
    if (header.role != LazyEntry::Role::header || first->start >= top) return;
    const auto after = std::find_if_not(first, all.end(), isOwn);
    const double end = after == all.end() ? lines.length() : after->start - style().spacing;
    buildLine(std::size_t(first - all.begin()));
    LazyEntryPlace& place = *places[first->first];
    place.isInSight = place.isPinned = true;
    place.bundle().place(point(std::min(top, end - first->length), columns[0].start), offer(header, 0));
}

Proposal LazyPlace::offer(const LazyEntry& entry, std::size_t column) const {
    if (!breadth) return {};
    double room = *breadth;
    if (entry.role == LazyEntry::Role::row && !style().columns.empty()) {
        const std::size_t last = std::min(column + std::size_t(entry.columns), columns.size()) - 1;
        room = columns[last].start + columns[last].width - columns[std::min(column, last)].start;
    }
    return isColumn() ? Proposal(room, {}) : Proposal({}, room);
}

LazyNeighbours LazyPlace::neighbours(std::size_t entry) const {
    const auto belongs = [&](std::size_t other) {
        return other < entries.size() && entries[other].section == entries[entry].section &&
               entries[other].role == LazyEntry::Role::row;
    };
    return {belongs(entry - 1), belongs(entry + 1), entry == 0,
            entry == 0 || entries[entry - 1].section != entries[entry].section};
}

void LazyPlace::collectViews(std::vector<Ref<UIView>>& views) {
    std::vector<Ref<UIView>> rows, headers;
    for (const auto& [index, entry] : places)
        entry->collectViews(entries[index].role == LazyEntry::Role::header ? headers : rows);
    rows.insert(rows.end(), headers.begin(), headers.end());
    setSubviews(*container, rows);
    views.push_back(container);

    UIScrollView* const scroll = scrollView();
    if (!scroll || std::exchange(isFollowing, true)) return;
    scrolling = scroll->layer()->boundsPublisher().sink([this](const CGRect&) {
        if (!std::exchange(isWaiting, true)) tree->needsRefresh(*this);
    });
}

std::optional<CGRect> LazyPlace::reveal(const Identity& id, UIScrollView& in) {
    if (scrollView() != &in) return std::nullopt;
    const auto entry = std::find_if(entries.begin(), entries.end(), [&](const LazyEntry& each) {
        return each.key.id == id && each.index != LazyEntry::itself;
    });
    if (entry == entries.end()) return std::nullopt;
    const std::size_t line = lines.lineOf(std::size_t(entry - entries.begin()));
    const double screen = sight().length();
    isAwaited = true;
    // What lies around it gets its real lengths before anybody goes there.
    build(Span{lines.all()[line].start, lines.all()[line].end()}.grownBy(2 * screen));
    const LazyLines::Line& found = lines.all()[line];
    const CGPoint origin = point(found.start, 0), size = point(found.length, across(container->bounds().size));
    return container->convertTo(&in, CGRect(origin, {size.x, size.y}));
}
