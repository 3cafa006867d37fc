#include "Vantile/document/EditorGroupModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/GroupAdditionalInfo.h"
#include "Vantile/items/ItemAdditionalInfo.h"

#include <algorithm>

namespace {

void insert(std::vector<QString>& tree, const QString& id, int index) {
    tree.insert(tree.begin() + std::clamp(index, 0, int(tree.size())), id);
}

template <class Child>
void remove(Published<std::vector<Ref<Child>>>& children, const QString& id) {
    children.modify([&](auto& list) { std::erase_if(list, [&](const auto& child) { return child->id == id; }); });
}

template <class Child>
Ref<Child> find(const std::vector<Ref<Child>>& children, const QString& id) {
    const auto found = std::ranges::find(children, id, &Child::id);
    return found != children.end() ? *found : nullptr;
}

} // namespace

void EditorGroupModel::insertGroup(const Ref<EditorGroupModel>& group, int index) {
    if (isHidden) group->isHidden = true;
    group->ratio = ratio.get();
    insert(previewTree, group->id, index);
    rebuildTree();
    groups.modify([&](auto& list) { list.push_back(group); });
}

void EditorGroupModel::removeGroup(const QString& id) {
    if (!childGroup(id)) return;
    std::erase(previewTree, id);
    rebuildTree();
    remove(groups, id);
}

void EditorGroupModel::addModel(const Ref<EditorPreviewModel>& model, int index, bool keepingFrame) {
    if (isHidden) model->additionalInfo->isHidden = true;
    if (isLocked) model->additionalInfo->isLocked = true;
    // An empty group has no space of its own yet.
    if (tree->empty() && id != rootID) {
        transform = CATransform3D();
        normFrame = keepingFrame ? CGRect(0, 0, 1, 1) : model->normFrame.get();
    }
    if (!keepingFrame) {
        const Placement own = convertFromParentSpace(model->normFrame, model->transform);
        model->normFrame = own.frame;
        model->transform = own.transform;
    }
    previewModels.modify([&](auto& list) { list.push_back(model); });
    subscribeToChildren();
    insert(previewTree, model->id, index);
    rebuildTree();
}

void EditorGroupModel::removeChild(const QString& id) {
    if (childGroup(id)) {
        remove(groups, id);
    } else if (const auto model = find(previewModels.get(), id)) {
        const Placement outer = convertToParentSpace(model->normFrame, model->transform);
        model->normFrame = outer.frame;
        model->transform = outer.transform;
        remove(previewModels, id);
        subscribeToChildren();
    }
    std::erase(previewTree, id);
    rebuildTree();
}

void EditorGroupModel::moveGroup(const Ref<EditorGroupModel>& group, int destination) {
    if (std::erase(previewTree, group->id) == 0) return;
    insert(previewTree, group->id, destination);
    rebuildTree();
}

bool EditorGroupModel::treeContains(const QString& id) const {
    return treeIndex(id).has_value();
}

std::optional<int> EditorGroupModel::treeIndex(const std::optional<QString>& id) const {
    const auto found = std::ranges::find(tree.get(), id);
    return found != tree->end() ? std::optional(int(found - tree->begin())) : std::nullopt;
}

bool EditorGroupModel::containsGroup(const QString& id) const {
    return std::ranges::any_of(groups.get(),
                               [&](const auto& group) { return group->id == id || group->containsGroup(id); });
}

Ref<EditorGroupModel> EditorGroupModel::childGroup(const QString& id) const {
    return find(groups.get(), id);
}

std::vector<Ref<EditorGroupModel>> EditorGroupModel::allGroups() const {
    std::vector<Ref<EditorGroupModel>> all;
    for (const auto& group : groups.get()) {
        all.push_back(group);
        std::ranges::copy(group->allGroups(), std::back_inserter(all));
    }
    return all;
}

std::optional<int> EditorGroupModel::depth(const QString& id) const {
    if (id == this->id) return 0;
    for (const QString& entry : tree.get()) {
        if (entry == id) return 1;
        const auto group = childGroup(entry);
        if (const auto below = group ? group->depth(id) : std::nullopt) return *below + 1;
    }
    return std::nullopt;
}

Ref<EditorPreviewModel> EditorGroupModel::previewModel(const QString& id) const {
    if (const auto model = find(previewModels.get(), id)) return model;
    for (const auto& layer : {backgroundModel.get(), backdropModel.get()}) {
        if (layer && layer->id == id) return layer;
    }
    return nullptr;
}

namespace {

std::vector<const BaseAdditionalInfo*> childSettings(const EditorGroupModel& group) {
    std::vector<const BaseAdditionalInfo*> all;
    for (const auto& model : group.previewModels.get())
        all.push_back(model->additionalInfo.get().get());
    for (const auto& child : group.groups.get())
        all.push_back(child->additionalInfo.get().get());
    return all;
}

} // namespace

CMTime EditorGroupModel::contentStartTime() const {
    const auto all = childSettings(*this);
    if (all.empty()) return CMTime::zero;
    return std::ranges::min(all, {}, [](const auto* each) { return each->startTime.get(); })->startTime;
}

CMTime EditorGroupModel::contentEndTime() const {
    const auto all = childSettings(*this);
    if (all.empty()) return CMTime::zero;
    return std::ranges::max(all, {}, [](const auto* each) { return each->endTime.get(); })->endTime;
}
