#include "platform/ui/CellPool.h"

void CellPool::add(const QString& identifier, std::function<Ref<ListCell>()> makeCell) {
    kinds[identifier].makeCell = std::move(makeCell);
}

Ref<ListCell> CellPool::take(const QString& identifier) {
    const auto kind = kinds.find(identifier);
    if (kind == kinds.end()) return nullptr;
    auto& idle = kind->second.idle;
    if (idle.empty()) {
        auto cell = kind->second.makeCell();
        cell->identifier = identifier;
        return cell;
    }
    auto cell = std::move(idle.back());
    idle.pop_back();
    cell->prepareForReuse();
    return cell;
}

void CellPool::giveBack(const Ref<ListCell>& cell) {
    if (cell->identifier.isEmpty()) return cell->removeFromSuperview();
    cell->setHidden(true);
    kinds[cell->identifier].idle.push_back(cell);
}
