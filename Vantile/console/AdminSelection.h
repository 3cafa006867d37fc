#pragma once

#include "Vantile/console/AdminPages.h"
#include "Vantile/console/AdminParts.h"
#include "platform/foundation/Format.h"
#include "platform/foundation/JSON.h"
#include "platform/foundation/Localized.h"

#include <set>

// Pages of which several records can be chosen, for work on all of them at once.
template <class Item>
class AdminSelectablePages : public AdminPages<Item> {
public:
    Published<bool> isSelecting = false;
    Published<std::set<QString>> selectedIds;

    void toggleSelectionMode() {
        isSelecting = !isSelecting;
        if (!isSelecting) selectedIds = std::set<QString>();
    }
    void toggleSelection(const QString& id) {
        selectedIds.modify([&](std::set<QString>& ids) {
            if (!ids.erase(id)) ids.insert(id);
        });
    }

protected:
    void willReset() override { selectedIds = std::set<QString>(); }
    void didReload() override {
        selectedIds.modify([&](std::set<QString>& ids) {
            std::erase_if(ids,
                          [&](const QString& id) { return std::ranges::count(this->items.get(), id, &Item::id) == 0; });
        });
    }

    // `success` tells how many there were.
    using Work = std::function<Task<JSONValue>(const std::vector<QString>& ids)>;
    Task<> performForSelected(Work work, const char* success) {
        const Ref alive(this);
        const std::vector<QString> ids(selectedIds->begin(), selectedIds->end());
        if (ids.empty()) co_return;
        co_await this->perform(unselecting(work(ids)),
                               format(localized(QString::fromLatin1(success)), {QString::number(ids.size())}));
    }

private:
    Task<> unselecting(Task<JSONValue> work) {
        co_await std::move(work);
        selectedIds = std::set<QString>();
    }
};

// A record in the list: it opens its screen, or is chosen.
template <class Item>
View AdminSelectableLink(const Ref<AdminSelectablePages<Item>>& model, const Item& item, AdminRow row,
                         std::function<View()> destination) {
    row.isLink = !model->isSelecting;
    if (row.isLink) return NavigationLink(row, std::move(destination));
    return AdminSelectableRow(model->selectedIds->contains(item.id), row,
                              [model, id = item.id] { model->toggleSelection(id); });
}

// How many are chosen, and what can be done with them.
View AdminBatchSection(const char* title, const char* countText, std::size_t count, const Views& actions);
