#include "platform/declarative/List.h"

#include "platform/declarative/ListRow.h"
#include "platform/declarative/ScrollView.h"
#include "platform/declarative/Stack.h"

namespace {

constexpr double margin = 16, firstGap = 16, gap = 24;

// A title, a row or a note, with the room above it that tells sections apart.
View dressed(const View& entry, LazyEntry::Role role, const LazyNeighbours& neighbours) {
    const double above = neighbours.beginsSection ? (neighbours.isFirst ? firstGap : gap) : 0;
    const UIColor quiet = UIColor::named(QStringLiteral("secondaryLabel"));
    switch (role) {
    case LazyEntry::Role::header:
        return entry.font(UIFont::system(13, UIFontWeight::semibold))
            .foreground(quiet)
            .fillWidth(Leading)
            .padding({above, margin, 8, margin});
    case LazyEntry::Role::footer:
        return entry.font(Footnote).foreground(quiet).fillWidth(Leading).padding({8, margin, 0, margin});
    case LazyEntry::Role::row:
        break;
    }
    return ListRow(entry, neighbours).padding({above, 0, 0, 0});
}

} // namespace

View List(Views views) {
    const LazyStyle style{.dress = dressed};
    return ScrollView(View(std::make_shared<LazyNode>(style, std::move(views))).padding({0, margin, margin, margin}));
}
