#pragma once

#include "platform/graphics/NSAttributedString.h"

#include <functional>
#include <memory>
#include <type_traits>
#include <vector>

class UIPickerView;
class UIView;

// What a picker tells and asks.
struct PickerViewDelegate {
    // One, if there is no closure.
    std::function<int()> numberOfComponents;
    std::function<int(int component)> numberOfRowsInComponent;
    // A row shows its view, or else its title with looks, or else its plain title. A view that has left sight may serve
    // again.
    std::function<QString(int row, int component)> titleForRow;
    std::function<std::optional<NSAttributedString>(int row, int component)> attributedTitleForRow;
    std::function<Ref<UIView>(int row, int component, const Ref<UIView>& reusable)> viewForRow;
    // In points.
    std::function<double(int component)> rowHeightForComponent;
    // In parts of the width that all components share.
    std::function<double(int component)> widthForComponent;
    std::function<void(int row, int component)> didSelectRow;
};

// Closures instead of a delegate, as for scroll views. The picker then loads anew.
UIPickerView& updateWithHandler(UIPickerView& picker, const std::function<void(PickerViewDelegate&)>& handler);
void clearClosureDelegates(UIPickerView& picker);

// What a row shows: a text, or a view that may be the one that has left sight.
template <class Element>
struct PickerRows {
    std::function<QString(const Element&, int component, int row)> title;
    std::function<Ref<UIView>(const Element&, const Ref<UIView>& reusable, int component, int row)> view;

    template <class Closure>
    PickerRows(Closure closure) { // NOLINT(google-explicit-constructor)
        if constexpr (std::is_invocable_v<Closure, const Element&, Ref<UIView>, int, int>) {
            view = std::move(closure);
        } else {
            title = std::move(closure);
        }
    }
};

// Fills a picker, a component for each list. All earlier closures go.
template <class Element>
UIPickerView&
addComponents(UIPickerView& picker, std::vector<std::vector<Element>> components,
              std::type_identity_t<PickerRows<Element>> rows,
              std::type_identity_t<std::function<void(const Element&, int component, int row)>> didSelect = {}) {
    clearClosureDelegates(picker);
    return updateWithHandler(picker, [&](PickerViewDelegate& on) {
        const auto lists = std::make_shared<const std::vector<std::vector<Element>>>(std::move(components));
        const auto element = [lists](int component, int row) -> const Element& {
            return (*lists)[std::size_t(component)][std::size_t(row)];
        };
        on.numberOfComponents = [lists] { return int(lists->size()); };
        on.numberOfRowsInComponent = [lists](int component) { return int((*lists)[std::size_t(component)].size()); };
        if (rows.title)
            on.titleForRow = [element, title = rows.title](int row, int component) {
                return title(element(component, row), component, row);
            };
        if (rows.view)
            on.viewForRow = [element, view = rows.view](int row, int component, const Ref<UIView>& reusable) {
                return view(element(component, row), reusable, component, row);
            };
        on.didSelectRow = [element, didSelect](int row, int component) {
            if (didSelect) didSelect(element(component, row), component, row);
        };
    });
}
template <class Element>
UIPickerView&
addElements(UIPickerView& picker, std::vector<Element> elements, std::type_identity_t<PickerRows<Element>> rows,
            std::type_identity_t<std::function<void(const Element&, int component, int row)>> didSelect = {}) {
    return addComponents<Element>(picker, {std::move(elements)}, std::move(rows), std::move(didSelect));
}
UIPickerView& addStrings(UIPickerView& picker, const std::vector<std::vector<QString>>& components,
                         std::function<void(const QString&, int component, int row)> didSelect = {});
UIPickerView& addStrings(UIPickerView& picker, const QStringList& texts,
                         std::function<void(const QString&, int component, int row)> didSelect = {});
