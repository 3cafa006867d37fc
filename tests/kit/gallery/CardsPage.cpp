/*
 * Builds a scrolling page from one tall column of cards. Loading makes the column, lets the
 * subclass fill it through addCards, and then measures it, in that order. The free functions put
 * views of a set height, or rows of buttons, into a card.
 */
#include "tests/kit/gallery/CardsPage.h"

#include "OrvaneKit/StyleObject.h"

namespace {

constexpr double margin = 16, gap = 12;

Ref<UIStackView> column() {
    const auto stack = make<UIStackView>();
    stack->setAxis(UIStackView::Axis::vertical);
    stack->setSpacing(gap);
    stack->setLayoutMargins({margin, margin, margin, margin});
    return stack;
}

} // namespace

void CardsPage::viewDidLoad() {
    style(view()).backgroundColor(color("editorVCBackgroundColor"));
    const auto room = make<UIScrollView>(view()->bounds());
    room->setAutoresizingMask(UIViewAutoresizing::flexibleSize);
    view()->addSubview(room);
    cards = column();
    room->addSubview(cards);
    addCards();
    const double width = room->bounds().width();
    // The height depends on what the cards hold, so it is measured after addCards; the content
    // size takes it over so that the page scrolls down to the last card.
    cards->setFrame({0, 0, width, cards->intrinsicHeight(width)});
    room->setContentSize(cards->bounds().size);
}

Ref<UIStackView> CardsPage::addCard(const char* title) {
    const auto card = column();
    style(Ref<UIView>(card)).backgroundColor({22 / 255.0, 21 / 255.0, 19 / 255.0}).cornerRadius(20);
    const auto heading = make<UILabel>();
    style(heading).plainText(QLatin1String(title)).systemFont(17, UIFont::Weight::semibold).textColor(color("label"));
    card->addArrangedSubview(heading);
    // The card is in the column before the caller adds to it, so `cards` must be set by then.
    cards->addArrangedSubview(card);
    return card;
}

UIColor color(const char* name) {
    return UIColor::named(QLatin1String(name));
}

void add(UIStackView& to, const Ref<UIView>& view, double height) {
    view->pin(Anchor::height, height);
    to.addArrangedSubview(view);
}

void addOnField(UIStackView& to, const Ref<UIView>& view, double height) {
    style(view).backgroundColor(color("toolbarItemBackgroundColor")).cornerRadius(10);
    add(to, view, height);
}

void addButtons(UIStackView& to, const std::vector<Choice>& choices) {
    Ref<UIStackView> row;
    for (const auto& [title, action] : choices) {
        // A third choice opens a new row: 11 choices make six rows, and the last button fills its
        // row alone.
        if (!row || row->arrangedSubviews().size() == 2) {
            row = make<UIStackView>();
            row->setDistribution(UIStackView::Distribution::fillEqually);
            row->setSpacing(gap);
            add(to, row, 44);
        }
        const auto button = make<UIButton>(UIButtonConfiguration::quiet(), QLatin1String(title));
        style(button).systemFont(15, UIFont::Weight::medium).action(action);
        row->addArrangedSubview(button);
    }
}
