#pragma once

#include "platform/ui/ListCell.h"

#include <functional>
#include <map>
#include <vector>

// Makes the cells of a list, and keeps those that show nothing at the moment. They stay in the list, hidden, since
// coming and going costs more.
class CellPool {
public:
    void add(const QString& identifier, std::function<Ref<ListCell>()> makeCell);
    Ref<ListCell> take(const QString& identifier);
    void giveBack(const Ref<ListCell>& cell);

private:
    struct Kind {
        std::function<Ref<ListCell>()> makeCell;
        std::vector<Ref<ListCell>> idle;
    };
    std::map<QString, Kind> kinds;
};
