/*
 * Holds the rules for sorting projects: what choosing a menu entry does to the order, which of two
 * projects comes first, and how the order is kept in the user defaults. A direction belongs to the
 * two dates only.
 */
#include "Vantile/browser/ProjectsSortOrder.h"

#include "Vantile/store/Project.h"
#include "Vantile/store/ProjectOutline.h"
#include "platform/foundation/UserDefaults.h"

namespace {

constexpr auto settingKey = "projectsSortOrder";

bool isDate(ProjectsSortOrder::Key key) {
    return key == ProjectsSortOrder::addedDate || key == ProjectsSortOrder::modifiedDate;
}

} // namespace

ProjectsSortOrder ProjectsSortOrder::afterChoosing(Key chosen) const {
    if (!isDate(chosen)) return {chosen, std::nullopt};
    // Another date starts with the oldest first, the same one turns round: from modifiedDate and
    // false, addedDate gives true, and addedDate again gives false.
    return {chosen, chosen != key || !oldestFirst.value_or(false)};
}

std::optional<bool> ProjectsSortOrder::direction(Key of) const {
    if (!isDate(of)) return std::nullopt;
    return of == key ? oldestFirst : true;
}

bool ProjectsSortOrder::isBefore(const Project& first, const ProjectOutline& firstOutline, const Project& second,
                                 const ProjectOutline& secondOutline) const {
    const auto byDate = [this](Date one, Date other) {
        return oldestFirst.value_or(false) ? one < other : other < one;
    };
    switch (key) {
    case addedDate:
        return byDate(first.createdDate, second.createdDate);
    case modifiedDate:
        return byDate(first.modificationDate, second.modificationDate);
    case favorites:
        // Two favorites, or two others, are equal: neither is before the other, as sorting
        // requires.
        return first.isFavorite && !second.isFavorite;
    case aspect:
        return firstOutline.originalRatio < secondOutline.originalRatio;
    }
    return false;
}

void ProjectsSortOrder::fields(Coder& c) {
    // Cleared first, so that a stored date without a direction does not keep the default false.
    if (c.isReading()) oldestFirst.reset();
    if (isDate(c.chosen(key))) c.optional("_0", oldestFirst);
}

ProjectsSortOrder loadProjectsSortOrder() {
    return UserDefaults::standard().codable<ProjectsSortOrder>(settingKey).value_or(ProjectsSortOrder());
}

void saveProjectsSortOrder(const ProjectsSortOrder& order) {
    UserDefaults::standard().setCodable(order, settingKey);
}
