#include "Vantile/document/EditorGroupModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/GroupAdditionalInfo.h"
#include "Vantile/items/ItemAdditionalInfo.h"

#include <algorithm>

Ref<EditorGroupModel> EditorGroupModel::minimizedCopy(CMTime time, bool filteringByTime) const {
    // Players begin at zero, pages open a millisecond later, and what is added there begins then.
    constexpr double firstMoment = 0.001;
    const double now = std::max(time.seconds(), firstMoment);
    const auto isNow = [&](CMTime start, CMTime end) {
        return !filteringByTime || (start.seconds() <= now && now <= end.seconds());
    };

    std::vector<Ref<EditorPreviewModel>> models;
    if (additionalInfo->isExpanded) {
        std::ranges::copy_if(previewModels.get(), std::back_inserter(models), [&](const auto& model) {
            return isNow(model->additionalInfo->startTime, model->additionalInfo->endTime);
        });
    }
    std::vector<Ref<EditorGroupModel>> copies;
    for (const auto& group : groups.get()) {
        const auto copy = group->minimizedCopy(time, filteringByTime);
        if (!copy->previewModels->empty() || group->previewModels->empty() ||
            isNow(group->contentStartTime(), group->contentEndTime()))
            copies.push_back(copy);
    }
    std::vector<QString> entries;
    std::ranges::copy_if(previewTree, std::back_inserter(entries), [&](const QString& entry) {
        return std::ranges::find(models, entry, &EditorPreviewModel::id) != models.end() ||
               std::ranges::find(copies, entry, &EditorGroupModel::id) != copies.end();
    });

    const auto result = make<EditorGroupModel>(title.get(), additionalInfo->copy(), entries, backdropID, backgroundID);
    result->originalGroup = originalGroup ? originalGroup : Ref(const_cast<EditorGroupModel*>(this));
    result->id = id;
    result->groups = std::move(copies);
    result->isHidden = isHidden.get();
    result->isLocked = isLocked.get();
    result->ratio = ratio.get();
    result->transform = transform.get();
    result->normFrame = normFrame.get();
    result->previewModels = std::move(models);
    result->subscribeToChildren();
    result->backdropModel = backdropModel.get();
    result->backgroundModel = backgroundModel.get();
    return result;
}

std::vector<QString> EditorGroupModel::rows() const {
    if (id != rootID) return tree;
    std::vector<QString> all;
    for (const QString& entry : tree.get()) {
        all.push_back(entry);
        if (const auto group = childGroup(entry)) std::ranges::copy(group->tree.get(), std::back_inserter(all));
    }
    return all;
}

std::optional<std::vector<int>> EditorGroupModel::rowIndices(const QString& id) const {
    const std::vector<QString> all = rows();
    const auto found = std::ranges::find(all, id);
    if (found == all.end()) return std::nullopt;
    std::vector<int> indices{int(found - all.begin())};
    if (const auto group = childGroup(id); group && group->additionalInfo->isExpanded) {
        for (std::size_t i = 0; i < group->tree->size(); ++i)
            indices.push_back(indices.back() + 1);
    }
    return indices;
}

// A row is carried from `source` until it has the index `destination`. A folder leaves its children behind until it is
// dropped. Where two groups meet, a row that was carried down joins the upper one.
namespace {

struct Place {
    const EditorGroupModel* group;
    int index;

    bool operator==(const Place&) const = default;
};

Place placeOf(const EditorGroupModel& root, const QString& id) {
    if (const auto index = root.treeIndex(id)) return {&root, *index};
    for (const auto& group : root.groups.get()) {
        if (const auto index = group->treeIndex(id)) return {group.get(), *index};
    }
    return {nullptr, -1};
}

// Offsets count from where the neighbour is before the moved entry leaves its place.
bool makesRoomFor(const EditorGroupModel& root, const QString& neighbour, const QString& moved) {
    const Place there = placeOf(root, neighbour), here = placeOf(root, moved);
    if (there.group == here.group) return here.index < there.index;
    if (there.group != &root || !here.group) return false;
    return root.treeIndex(here.group->id) < there.index;
}

EditorGroupModel::GroupPosition beside(const EditorGroupModel& root, const QString& neighbour, bool after,
                                       const QString& moved) {
    return {.groupID = placeOf(root, neighbour).group->id,
            .positionID = neighbour,
            .offset = int(after) - int(makesRoomFor(root, neighbour, moved))};
}

} // namespace

EditorGroupModel::GroupPosition EditorGroupModel::dropPosition(int source, int destination, bool movingUpward) const {
    std::vector<QString> others = rows();
    const QString moved = others.at(source);
    const Place old = placeOf(*this, moved);
    const auto folder = childGroup(moved);
    const int carried = folder ? int(folder->tree->size()) : 0;
    others.erase(others.begin() + source, others.begin() + source + 1 + carried);

    // Nothing goes beneath the two layers.
    const int layers = int(tree->size() - previewTree.size());
    const int lowest = std::max(0, int(others.size()) - layers);
    const int gap = std::min(destination - std::clamp(destination - source, 0, carried), lowest);
    if (gap == source || others.empty()) {
        const auto& siblings = old.group->tree.get();
        if (old.index > 0) return beside(*this, siblings[old.index - 1], true, moved);
        if (siblings.size() > 1) return beside(*this, siblings[1], false, moved);
        return {.groupID = old.group->id};
    }

    const auto parent = [&](int row) -> const EditorGroupModel* {
        if (row < 0 || row >= int(others.size())) return this;
        return placeOf(*this, others[row]).group;
    };
    const auto emptyFolder = [&](int row) -> const EditorGroupModel* {
        const auto found = row < int(others.size()) ? childGroup(others[row]) : nullptr;
        return found && found->tree->empty() && found->additionalInfo->isExpanded ? found.get() : nullptr;
    };
    // A new folder lies in front of everything: what is to go in comes from below.
    if (!folder && movingUpward && gap < source && emptyFolder(gap)) return {.groupID = emptyFolder(gap)->id};
    const EditorGroupModel* const above = parent(gap - 1);
    const EditorGroupModel* const below = parent(gap);
    if (below != this) {
        if (folder) return beside(*this, below->id, !movingUpward, moved);
        return beside(*this, others[gap], false, moved);
    }
    if (!folder && !movingUpward && gap > 0) {
        if (above != this) return beside(*this, others[gap - 1], true, moved);
        if (emptyFolder(gap - 1)) return {.groupID = emptyFolder(gap - 1)->id};
    }
    if (gap < int(others.size())) return beside(*this, others[gap], false, moved);
    return beside(*this, above == this ? others[gap - 1] : above->id, true, moved);
}

std::optional<EditorGroupModel::GroupPosition> EditorGroupModel::nextPosition(const QString& moved,
                                                                              bool movingUpward) const {
    const Place old = placeOf(*this, moved);
    if (!old.group) return std::nullopt;
    const std::vector<QString>& siblings = old.group == this ? previewTree : old.group->tree.get();
    const int next = old.index + (movingUpward ? -1 : 1);
    if (next < 0 || next >= int(siblings.size())) {
        if (old.group == this) return std::nullopt;
        return beside(*this, old.group->id, !movingUpward, moved);
    }
    const QString& neighbour = siblings[std::size_t(next)];
    const auto folder = childGroup(neighbour);
    if (!folder || !folder->additionalInfo->isExpanded || childGroup(moved))
        return beside(*this, neighbour, !movingUpward, moved);
    const std::vector<QString>& contents = folder->tree;
    if (contents.empty()) return GroupPosition{.groupID = folder->id};
    return beside(*this, movingUpward ? contents.back() : contents.front(), movingUpward, moved);
}

int EditorGroupModel::row(const GroupPosition& position, const QString& movingID) const {
    const Place old = placeOf(*this, movingID);
    if (!old.group) return -1;
    const auto child = childGroup(position.groupID);
    const EditorGroupModel* const target = child ? child.get() : this;
    const auto neighbour = target->treeIndex(position.positionID);
    int index = neighbour ? *neighbour + position.offset : 0;
    if (neighbour && target != old.group && makesRoomFor(*this, *position.positionID, movingID)) ++index;

    const auto entries = [&](const EditorGroupModel& group) {
        std::vector<QString> all = group.tree;
        std::erase(all, movingID);
        if (&group == target) all.insert(all.begin() + std::clamp(index, 0, int(all.size())), movingID);
        return all;
    };
    int row = 0;
    for (const QString& entry : entries(*this)) {
        const auto group = childGroup(entry);
        if (entry == movingID) return group && index > old.index ? row + int(group->tree->size()) : row;
        ++row;
        if (!group) continue;
        const std::vector<QString> below = entries(*group);
        const auto found = std::ranges::find(below, movingID);
        row += int(found - below.begin());
        if (found != below.end()) return row;
    }
    return -1;
}
