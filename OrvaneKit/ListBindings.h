#pragma once

#include "OrvaneKit/CollectionViewDelegate.h"
#include "OrvaneKit/TableViewDelegate.h"
#include "platform/foundation/TypeName.h"
#include "platform/ui/UICollectionView.h"
#include "platform/ui/UITableView.h"

#include <memory>

// Fill a table or a collection view with cells of one class:
//
//     addElements<TagCell>(*table, tags, [](const V2Tag& tag, Ref<TagCell>& cell, int row) { … });
//
// The closure fills the cell, or puts another one in its place. The list keeps the elements as they are now. All
// closures that it had before go; later ones come on top.

// The elements of a list and the class of its cells.
template <class Cell, class Element, class List, class Show>
class ListBinding {
public:
    ListBinding(List& list, std::vector<std::vector<Element>> elements, Show show)
        : list(&list)
        , sections(std::make_shared<const std::vector<std::vector<Element>>>(std::move(elements)))
        , identifier(unqualifiedName(typeid(Element)) + QLatin1Char('.') + unqualifiedName(typeid(Cell)))
        , show(std::move(show)) {
        list.template registerCell<Cell>(identifier);
    }

    int numberOfSections() const { return int(sections->size()); }
    int numberOfItems(int section) const { return int(elements(section).size()); }
    const std::vector<Element>& elements(int section) const { return (*sections)[std::size_t(section)]; }

    Ref<Cell> cell(IndexPath place) const {
        const auto living = list.lock();
        if (!living) return nullptr;
        Ref<Cell> cell = living->template dequeueReusableCell<Cell>(identifier);
        show(elements(place.section)[std::size_t(place.item)], cell, place.item);
        return cell;
    }

private:
    Weak<List> list;
    std::shared_ptr<const std::vector<std::vector<Element>>> sections;
    QString identifier;
    Show show;
};

template <class Cell, class Element, class Show>
UITableView& addSections(UITableView& table, std::vector<std::vector<Element>> sections, Show show) {
    clearClosureDelegates(table);
    const ListBinding<Cell, Element, UITableView, Show> binding(table, std::move(sections), std::move(show));
    return updateWithHandler(table, [&](TableViewDelegate& on) {
        on.numberOfSections = [binding] { return binding.numberOfSections(); };
        on.numberOfRows = [binding](int section) { return binding.numberOfItems(section); };
        on.cellForRow = [binding](IndexPath row) { return binding.cell(row); };
    });
}

// `header` gets the elements of a section and its number. It answers a title or a view.
template <class Cell, class Element, class Show, class Header>
UITableView& addSections(UITableView& table, std::vector<std::vector<Element>> sections, Show show, Header header) {
    const auto headerInSection = [sections, header = std::move(header)](int section) {
        return header(sections[std::size_t(section)], section);
    };
    addSections<Cell>(table, std::move(sections), std::move(show));
    return updateWithHandler(table, [&](TableViewDelegate& on) {
        if constexpr (std::convertible_to<decltype(headerInSection(0)), QString>) {
            on.titleForHeaderInSection = headerInSection;
        } else {
            on.viewForHeaderInSection = headerInSection;
        }
    });
}

template <class Cell, class Element, class Show>
UICollectionView& addSections(UICollectionView& collection, std::vector<std::vector<Element>> sections, Show show) {
    clearClosureDelegates(collection);
    const ListBinding<Cell, Element, UICollectionView, Show> binding(collection, std::move(sections), std::move(show));
    return updateWithHandler(collection, [&](CollectionViewDelegate& on) {
        on.numberOfSectionsIn = [binding] { return binding.numberOfSections(); };
        on.numberOfItemsInSection = [binding](int section) { return binding.numberOfItems(section); };
        on.cellForItemAt = [binding](IndexPath item) { return binding.cell(item); };
    });
}

// One section.
template <class Cell, class Element, class List, class Show>
List& addElements(List& list, std::vector<Element> elements, Show show) {
    return addSections<Cell, Element>(list, {std::move(elements)}, std::move(show));
}
