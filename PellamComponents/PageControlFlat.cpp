#include "PellamComponents/PageControlFlat.h"

#include "OrvaneKit/ControlActions.h"
#include "platform/foundation/Logging.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UIScrollView.h"

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

namespace {

constexpr double dotSize = 10, currentWidth = 25, gap = 10;
constexpr double paleAlpha = 0.4;
// Parts of the way to the next page from which on that is the present one, and from which on it has the colour.
constexpr double nextPage = 5 / 6.0, nextColor = 29 / 30.0;

double rowWidth(int pages) {
    return (dotSize + gap) * (pages - 1) + currentWidth;
}

} // namespace

void PageControlFlat::createView(int numberOfPages, int currentPage, const UIColor& color,
                                 const std::optional<UIColor>& otherColor) {
    current = currentPage;
    position = currentPage;
    currentColor = color;
    disableColor = otherColor;
    if (bounds().width() <= rowWidth(numberOfPages)) return print(u"The dots of the pages find no room."_s);
    for (int page = 0; page < numberOfPages; ++page) {
        const auto dot = make<UIView>();
        dot->layer()->setCornerRadius(dotSize / 2);
        addSubview(dot);
        dots.push_back(dot);
    }
    place();
}

void PageControlFlat::scrollViewDidScroll(const UIScrollView& pages) {
    const double width = pages.bounds().width();
    if (width <= 0 || dots.empty()) return;
    followsPages = true;
    position = std::clamp(pages.contentOffset().x / width, 0.0, double(numberOfPages() - 1));
    current = int(position + 1 - nextPage);
    place();
}

void PageControlFlat::turnTo(int page) {
    page = std::clamp(page, 0, std::max(numberOfPages() - 1, 0));
    if (page == current) return;
    current = page;
    if (!followsPages) {
        position = page;
        animate(0.25, [&] { place(); });
    }
    sendActions(UIControlEvents::valueChanged);
}

void PageControlFlat::endTracking(const UITouch* touch) {
    if (!touch || dots.empty() || !pointInside(touch->locationIn(this))) return;
    const double x = touch->locationIn(this).x;
    const CGRect present = dots[std::size_t(current)]->frame();
    if (x < present.minX()) turnTo(current - 1);
    if (x > present.maxX()) turnTo(current + 1);
}

bool PageControlFlat::keyPressed(const UIKey& key) {
    const bool isBack = key.code == UIKey::Code::left, isOn = key.code == UIKey::Code::right;
    if (!isFirstResponder() || !isEnabled() || !(isBack || isOn)) return UIControl::keyPressed(key);
    turnTo(current + (isOn ? 1 : -1));
    return true;
}

void onChange(PageControlFlat& dots, std::function<void(int)> callback) {
    onValueChange(dots, &PageControlFlat::currentPage, std::move(callback));
}

void PageControlFlat::place() {
    double x = (bounds().width() - rowWidth(numberOfPages())) / 2;
    const auto colored = std::size_t(position + 1 - nextColor);
    for (std::size_t page = 0; page < dots.size(); ++page) {
        // How much this is the present page.
        const double share = std::max(1 - std::abs(double(page) - position), 0.0);
        const double width = dotSize + (currentWidth - dotSize) * share;
        UIView& dot = *dots[page];
        dot.setFrame({x, (bounds().height() - dotSize) / 2, width, dotSize});
        dot.setAlpha(paleAlpha + (1 - paleAlpha) * share);
        dot.setBackgroundColor(page == colored || !disableColor ? currentColor : *disableColor);
        x += width + gap;
    }
}
