#pragma once

#include <QString>

#include <functional>
#include <memory>
#include <type_traits>
#include <vector>

class UIPickerView;

// What a picker tells and asks.
struct PickerViewDelegate {
    // One, if there is no closure.
    std::function<int()> numberOfComponents;
    std::function<int(int component)> numberOfRowsInComponent;
    std::function<QString(int row, int component)> titleForRow;
    // In parts of the width that all components share.
    std::function<double(int component)> widthForComponent;
    std::function<void(int row, int component)> didSelectRow;
};

// Closures instead of a delegate, as for scroll views. The picker then loads anew.
UIPickerView& updateWithHandler(UIPickerView& picker, const std::function<void(PickerViewDelegate&)>& handler);
void clearClosureDelegates(UIPickerView& picker);

// Fills a picker, a component for each list. All earlier closures go.
template <class Element>
UIPickerView&
addComponents(UIPickerView& picker, std::vector<std::vector<Element>> components,
              std::type_identity_t<std::function<QString(const Element&, int component, int row)>> rowTitle,
              std::type_identity_t<std::function<void(const Element&, int component, int row)>> didSelect = {}) {
    clearClosureDelegates(picker);
    return updateWithHandler(picker, [&](PickerViewDelegate& on) {
        const auto lists = std::make_shared<const std::vector<std::vector<Element>>>(std::move(components));
        const auto element = [lists](int component, int row) -> const Element& {
            return (*lists)[std::size_t(component)][std::size_t(row)];
        };
        on.numberOfComponents = [lists] { return int(lists->size()); };
        on.numberOfRowsInComponent = [lists](int component) { return int((*lists)[std::size_t(component)].size()); };
        on.titleForRow = [element, rowTitle](int row, int component) {
            return rowTitle(element(component, row), component, row);
        };
        on.didSelectRow = [element, didSelect](int row, int component) {
            if (didSelect) didSelect(element(component, row), component, row);
        };
    });
}
template <class Element>
UIPickerView&
addElements(UIPickerView& picker, std::vector<Element> elements,
            std::type_identity_t<std::function<QString(const Element&, int component, int row)>> rowTitle,
            std::type_identity_t<std::function<void(const Element&, int component, int row)>> didSelect = {}) {
    return addComponents<Element>(picker, {std::move(elements)}, std::move(rowTitle), std::move(didSelect));
}
UIPickerView& addStrings(UIPickerView& picker, const std::vector<std::vector<QString>>& components,
                         std::function<void(const QString&, int component, int row)> didSelect = {});
