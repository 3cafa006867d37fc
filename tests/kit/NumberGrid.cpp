/*
 * Builds a grid whose cells show the values of a list of numbers. The list asks for cells by
 * place, and each move reported by the layout is applied to the numbers, so that cells made later
 * agree with what was dragged.
 */
#include "tests/kit/NumberGrid.h"

#include "platform/ui/UILabel.h"

#include <numeric>

using namespace Qt::StringLiterals;

namespace {

class NumberCell final : public UICollectionViewCell {
public:
    NumberCell() {
        layer()->setCornerRadius(12);
        setBackgroundColor(UIColor::named(u"toolbarItemBackgroundColor"_s));
        label->setTextAlignment(NSTextAlignment::center);
        label->pinToEdges();
        contentView()->addSubview(label);
    }
    const Ref<UILabel> label = make<UILabel>();
};

Ref<UICollectionViewLayout> makeLayout() {
    const auto layout = make<JyReorderableLayout>();
    layout->setItemSize({100, 80});
    return layout;
}

} // namespace

NumberGrid::NumberGrid(int count)
    : numbers(std::size_t(count))
    , list(make<UICollectionView>(CGRect(), makeLayout())) {
    // Each number starts out equal to its place.
    std::iota(numbers.begin(), numbers.end(), 0);
    list->registerCell<NumberCell>(u"Number"_s);
    list->delegate = this;
    list->dataSource = this;
    list->pinToEdges();
    addSubview(list);
}

Ref<UICollectionViewCell> NumberGrid::cellForItem(UICollectionView&, IndexPath item) {
    const auto cell = list->dequeueReusableCell<NumberCell>(u"Number"_s);
    cell->label->setText(QString::number(numbers[std::size_t(item.item)]));
    return cell;
}

void NumberGrid::willMove(IndexPath from, IndexPath to) {
    // The target counts places after the removal. Moving 1 to 5 in 0 1 2 3 4 5 first leaves 0 2 3
    // 4 5, then puts 1 at the end.
    const int moved = numbers[std::size_t(from.item)];
    numbers.erase(numbers.begin() + from.item);
    numbers.insert(numbers.begin() + to.item, moved);
}
