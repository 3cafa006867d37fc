/*
 * Arranges a search field, two buttons and an optional custom view in one row. All of them start
 * hidden or absent, and a panel shows what it needs. `layoutSubviews()` then chooses between three
 * arrangements: a custom view on a wide screen, a custom view on a narrow one, or the search field
 * with the buttons to its right. The custom view is held weakly here, as being a subview keeps it
 * alive.
 */
#include "Vantile/toolbars/base/ToolbarHeaderView.h"

#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"
#include "platform/graphics/symbolBox.h"
#include "platform/ui/UIScreen.h"
#include "platform/ui/UISearchBar.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr double top = 24, height = 36, margin = 16, gap = 8;

} // namespace

ToolbarHeaderView::ToolbarHeaderView()
    : searchBar(make<UISearchBar>())
    , filterButton(make<HeaderButton>(UIButtonConfiguration::panelIcon()))
    , actionButton(make<HeaderButton>(UIButtonConfiguration::panelIcon())) {
    filterButton->setImage(UIImage::system(u"line.3.horizontal.decrease"_s, symbolBox(20)));
    filterButton->setAccessibilityLabel(u"line.3.horizontal.decrease"_s);
    for (const Ref<UIView>& part : std::vector<Ref<UIView>>{searchBar, filterButton, actionButton})
        addSubview(part);
    resetHeader();
}

void ToolbarHeaderView::setAction(const QString& title, const Ref<UIImage>& image, const QString& name,
                                  std::function<void()> handler) {
    actionButton->setTitle(title);
    actionButton->setImage(image);
    actionButton->setAccessibilityLabel(name);
    actionButton->on(UIControlEvents::touchUpInside, std::move(handler));
    actionButton->setHidden(false);
    setNeedsLayout();
}

void ToolbarHeaderView::setCustomView(const Ref<UIView>& view) {
    // The former view goes first, so that two never lie over each other. Null only takes it away.
    if (const auto former = customView.lock()) former->removeFromSuperview();
    customView = view;
    if (!view) return;
    addSubview(view);
    setNeedsLayout();
}

void ToolbarHeaderView::resetHeader() {
    // The panels share these buttons, so what one has done to their look must not reach the next.
    // Image, title and handler stay as they were until `setAction` is called again.
    for (const auto& button : {filterButton, actionButton}) {
        button->setHidden(true);
        button->setSelected(false);
        button->setAlpha(1);
    }
    searchBar->setHidden(true);
    searchBar->setPlaceholder(localized("fontList.search"));
    setCustomView(nullptr);
}

void ToolbarHeaderView::layoutSubviews() {
    const CGRect row(margin, top, bounds().width() - 2 * margin, height);
    const auto view = customView.lock();
    if (view && UIScreen::main().isWide()) {
        // All the room that the buttons leave.
        const double left = actionButton->isHidden() ? row.minX() : row.minX() + height + gap;
        // In a band 400 wide with only the action button shown, the view reaches from 16 + 36 + 8
        // = 60 to 384.
        const double right = filterButton->isHidden() ? row.maxX() : row.maxX() - height - gap;
        view->setFrame({left, row.midY() - view->frame().height() / 2, right - left, view->frame().height()});
        actionButton->setFrame({row.minX(), row.minY(), height, height});
        filterButton->setFrame({row.maxX() - height, row.minY(), height, height});
        return;
    }
    if (view) {
        // Room for both buttons is kept on both sides even while they are hidden, so the view
        // stays in the middle and never meets them. In a band 400 wide it gets at most 368 - 88 =
        // 280.
        const double wide = std::min(view->frame().width(), row.width() - 2 * (height + gap));
        view->setFrame({row.midX() - wide / 2, row.midY() - view->frame().height() / 2, wide, view->frame().height()});
        actionButton->setFrame({row.minX(), row.minY(), height, height});
        filterButton->setFrame({row.maxX() - height, row.minY(), height, height});
        return;
    }
    double right = row.maxX();
    // Goes from the right edge inwards, the action button first; a hidden one takes no room. In a
    // band 400 wide with an action button of 80, that one lies at 304 to 384 and the filter button
    // at 260 to 296, which leaves the search field 16 to 252.
    for (const auto& button : {actionButton, filterButton}) {
        if (button->isHidden()) continue;
        const double width = std::max(height, button->intrinsicContentSize().width);
        button->setFrame({right - width, top, width, height});
        right -= width + gap;
    }
    searchBar->setFrame({margin, top, right - margin, height});
}
