#include "platform/declarative/Lazy.h"

#include "platform/declarative/LazyPlace.h"
#include "platform/declarative/MenuContents.h"
#include "platform/declarative/Stack.h"
#include "platform/declarative/Text.h"

namespace {

View lazy(LazyStyle style, Views views) {
    return View(std::make_shared<LazyNode>(std::move(style), std::move(views)));
}

class SectionNode final : public Node {
public:
    SectionNode(const View& header, Views views, const View& footer)
        : header(header)
        , views(std::move(views))
        , footer(footer) {}
    std::unique_ptr<Place> makePlace() const override;
    void addTo(MenuContents& menu) const override {
        MenuContents title(menu.environment);
        title.add(header);
        menu.divide(title.title);
        menu.add(views);
        menu.divide();
    }
    bool addEntriesTo(LazyEntries& entries, quint64 path) const override {
        entries.addSection(header, views, footer, path);
        return true;
    }

    const View header;
    const Views views;
    const View footer;
};

class SectionPlace final : public TransparentPlace {
protected:
    void apply(const Node*) override {
        const auto& now = as<SectionNode>();
        const std::array<View, 3> parts{now.header, Group(now.views), now.footer};
        show(parts, surroundings);
    }
};

class WideCellNode final : public Node {
public:
    WideCellNode(const View& content, int columns)
        : content(content)
        , columns(columns) {}
    std::unique_ptr<Place> makePlace() const override;
    int gridColumns() const override { return columns; }

    const View content;

private:
    const int columns;
};

class WideCellPlace final : public TransparentPlace {
protected:
    void apply(const Node*) override { show(as<WideCellNode>().content, surroundings); }
};

std::unique_ptr<Place> WideCellNode::makePlace() const {
    return std::make_unique<WideCellPlace>();
}

std::unique_ptr<Place> SectionNode::makePlace() const {
    return std::make_unique<SectionPlace>();
}

} // namespace

View LazyVStack(const Alignment& alignment, double spacing, Views views) {
    return lazy({.alignment = alignment, .spacing = spacing}, std::move(views));
}

View LazyVStackWithPinnedHeaders(double spacing, Views views) {
    return lazy({.spacing = spacing, .pinsHeaders = true}, std::move(views));
}

View LazyHStack(const Alignment& alignment, double spacing, Views views) {
    return lazy({.axis = Axis::horizontal, .alignment = alignment, .spacing = spacing}, std::move(views));
}

View LazyVGrid(std::vector<GridItem> columns, double spacing, Views views) {
    return lazy({.spacing = spacing, .columns = std::move(columns)}, std::move(views));
}

View Section(const View& header, Views views, const View& footer) {
    return View(std::make_shared<SectionNode>(header, std::move(views), footer));
}

View Section(const char* header, Views views) {
    return Section(Text(header), std::move(views));
}

View View::gridCellColumns(int columns) const {
    return View(std::make_shared<WideCellNode>(*this, columns));
}
