#include "Vantile/collage/CollageFavoritesService.h"

#include "platform/foundation/UserDefaults.h"
#include "platform/ui/UIFeedbackGenerator.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

const QString key = u"collages.favorites"_s;

} // namespace

const Ref<CollageFavoritesService>& CollageFavoritesService::shared() {
    static const auto& service = *new Ref<CollageFavoritesService>(make<CollageFavoritesService>());
    return service;
}

CollageFavoritesService::CollageFavoritesService()
    : ids(UserDefaults::standard().codable<std::vector<qint64>>(key).value_or(std::vector<qint64>())) {}

bool CollageFavoritesService::contains(qint64 layout) const {
    return std::ranges::find(ids, layout) != ids.end();
}

void CollageFavoritesService::toggle(qint64 layout) {
    UISelectionFeedbackGenerator().selectionChanged();
    if (std::erase(ids, layout) == 0) ids.push_back(layout);
    UserDefaults::standard().setCodable(ids, key);
}
