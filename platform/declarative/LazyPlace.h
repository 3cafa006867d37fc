#pragma once

#include "platform/declarative/BuiltPlace.h"
#include "platform/declarative/Lazy.h"
#include "platform/declarative/LazyLines.h"
#include "platform/declarative/ScrollTarget.h"
#include "platform/ui/UIView.h"

#include <map>

// What stands before and after an entry: for lists that draw a group around those of a section.
struct LazyNeighbours {
    bool hasBefore = false, hasAfter = false;
    bool isFirst = false, beginsSection = false;
    bool operator==(const LazyNeighbours&) const = default;
};

struct LazyStyle {
    Axis axis = Axis::vertical;
    Alignment alignment = Center;
    double spacing = 0;
    // None for a single line of entries.
    std::vector<GridItem> columns = {};
    bool pinsHeaders = false;
    // What a list puts around its entries.
    View (*dress)(const View& entry, LazyEntry::Role role, const LazyNeighbours& neighbours) = nullptr;
};

class LazyNode final : public Node {
public:
    LazyNode(LazyStyle style, Views views)
        : style(std::move(style))
        , views(std::move(views)) {}
    std::unique_ptr<Place> makePlace() const override;

    const LazyStyle style;
    const Views views;
};

// One entry that is built.
class LazyEntryPlace final : public BuiltPlace {
public:
    void show(const LazyEntry& entry, const LazyNeighbours& neighbours, const LazyStyle& style,
              const EnvironmentRef& around);
    StackedItems bundle() const { return children.bundle(); }
    bool showsChildren() const override { return isInSight; }

    bool isInSight = false;
    // Screens that were opened from here and go on following it.
    int holders = 0;
    // The title that stays at the top keeps its state however far its place is.
    bool isPinned = false;

protected:
    View contents() override;
};

class LazyPlace final : public Place, public ScrollTarget {
public:
    LazyPlace();
    ~LazyPlace() override;

    void collectViews(std::vector<Ref<UIView>>& views) override;
    Room roomForContents() const override { return room().within(frame(), *container); }
    std::optional<CGRect> reveal(const Identity& id, UIScrollView& in) override;

protected:
    void apply(const Node* former) override;
    void refresh() override;
    CGSize measure(const Proposal& proposal) override;
    void arrange(const CGRect& area, const Proposal& proposal) override;

private:
    struct Span {
        double from, to;
        double length() const { return to - from; }
        Span grownBy(double more) const { return {from - more, to + more}; }
    };
    struct Column {
        double start, width;
    };

    const LazyStyle& style() const { return as<LazyNode>().style; }
    bool isColumn() const { return style().axis == Axis::vertical; }
    double along(CGSize size) const { return isColumn() ? size.height : size.width; }
    double across(CGSize size) const { return isColumn() ? size.width : size.height; }
    CGPoint point(double length, double breadth) const {
        return isColumn() ? CGPoint{breadth, length} : CGPoint{length, breadth};
    }

    bool takeRoom(const std::optional<double>& room);
    void findColumns();
    // The part of the list that the scroll view shows.
    Span sight() const;
    // Builds what is near a part and measures it, until nothing new comes up.
    void build(const Span& part);
    bool buildLine(std::size_t line);
    void dropFarFrom(const Span& part);
    // Keeps in place what was in sight, whatever has changed before it.
    void follow();
    void findAnchor();
    void placeEntries();
    void pinHeader(const Span& seen);
    Proposal offer(const LazyEntry& entry, std::size_t column) const;
    LazyNeighbours neighbours(std::size_t entry) const;

    const Ref<UIView> container;
    std::vector<LazyEntry> entries;
    // Of the entries that are built, by their numbers.
    std::map<std::size_t, std::unique_ptr<LazyEntryPlace>> places;
    LazyLines lines;
    std::vector<Column> columns;
    std::optional<double> breadth;

    // The first entry in sight, and where it was.
    std::optional<std::pair<std::size_t, double>> anchor;
    Token scrolling;
    bool isFollowing = false, isWaiting = false;
    // Somebody is about to scroll to what was built elsewhere.
    bool isAwaited = false;
};
