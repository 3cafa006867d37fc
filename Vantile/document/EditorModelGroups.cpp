#include "PellamFoundation/Rects.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/GroupAdditionalInfo.h"
#include "Vantile/items/ImageItem.h"
#include "Vantile/items/ProjectFile.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Logging.h"
#include "platform/foundation/UUID.h"

#include <QFileInfo>

#include <algorithm>
#include <ranges>

namespace {

// Stickers bring their pictures along by themselves.
void bringPicture(ImageItem& photo, const std::optional<QUrl>& folder) {
    const QString name = uuidString() + u'.' + QFileInfo(photo.imageName).suffix();
    const auto file = projectFile(photo.projectURL, photo.imageName), copy = projectFile(folder, name);
    if (!file || !copy || photo.projectURL == folder) return;
    try {
        FileManager::copyItem(*file, *copy);
        photo.imageName = name;
    } catch (const Error& error) {
        print("A photo cannot be copied into the project: " + error.localizedDescription());
    }
}

// Also those of groups within it, from front to back.
std::vector<QString> elementsOf(const EditorGroupModel& group) {
    std::vector<QString> elements;
    for (const QString& entry : group.tree.get()) {
        if (const auto child = group.childGroup(entry)) {
            std::ranges::copy(elementsOf(*child), std::back_inserter(elements));
        } else {
            elements.push_back(entry);
        }
    }
    return elements;
}

} // namespace

Ref<EditorGroupModel> EditorModel::groupWith(const QString& id) const {
    if (rootGroup->treeContains(id)) return rootGroup;
    const auto groups = rootGroup->allGroups();
    const auto found = std::ranges::find_if(groups, [&](const auto& group) { return group->treeContains(id); });
    return found != groups.end() ? *found : nullptr;
}

void EditorModel::addGroup(const Ref<EditorGroupModel>& group, int index) {
    registerPageUndo();
    group->ratio = aspectRatio();
    rootGroup->insertGroup(group, index);
    takeFiles(*group);
    previewModels.modify(
        [&](auto& models) { std::ranges::copy(group->previewModels.get(), std::back_inserter(models)); });
    treeDidChange();
}

void EditorModel::deleteGroup(const QString& id, bool keepingModels) {
    registerPageUndo();
    if (const auto group = rootGroup->childGroup(id)) {
        const std::vector<QString> entries = elementsOf(*group);
        if (keepingModels) {
            for (const QString& entry : entries)
                moveItem(entry, {.groupID = rootGroup->id, .positionID = id});
        } else {
            previewModels.modify([&](auto& models) {
                std::erase_if(
                    models, [&](const auto& model) { return std::ranges::find(entries, model->id) != entries.end(); });
            });
        }
        rootGroup->removeGroup(id);
    }
    treeDidChange();
}

void EditorModel::moveItem(const QString& id, const EditorGroupModel::GroupPosition& position) {
    const Ref<EditorGroupModel> root = rootGroup;
    const auto source = groupWith(id);
    const auto folder = root->childGroup(id);
    const auto model = std::ranges::find(previewModels.get(), id, &EditorPreviewModel::id);
    if (!source || (!folder && model == previewModels->end())) return;

    const auto child = root->childGroup(position.groupID);
    const Ref<EditorGroupModel> target = child ? child : root;
    const auto neighbour = target->treeIndex(position.positionID);
    int index = neighbour ? *neighbour + position.offset : -1;
    if (folder) {
        // Groups do not go into groups.
        if (child) return;
        registerPageUndo();
        root->moveGroup(folder, index);
    } else {
        registerPageUndo();
        if (neighbour && target == root && source != root) {
            const std::vector<QString> rows = root->rows();
            if (std::ranges::find(rows, id) < std::ranges::find(rows, *position.positionID)) ++index;
        }
        const Ref<EditorPreviewModel> moved = *model;
        source->removeChild(id);
        // That has brought it into the space around its group, which may be another group's.
        for (auto outer = groupWith(source->id); outer && outer != root; outer = groupWith(outer->id)) {
            const auto place = outer->convertToParentSpace(moved->normFrame, moved->transform);
            moved->normFrame = place.frame;
            moved->transform = place.transform;
        }
        target->addModel(moved, index, false);
    }
    root->treeModified = true;
    isModified.send(true);
}

void EditorModel::addTemplateGroup(const Ref<EditorModel>& other) {
    other->restoreCanvas(canvasType, customCanvasSize);
    if (other->rootGroup->groups->empty()) return;
    const Ref<EditorGroupModel> source = other->rootGroup->groups->front();
    other->attachToProjectFolder();

    registerPageUndo();
    std::vector<QString> copies;
    for (const QString& entry : source->previewTree | std::views::reverse) {
        const auto model = source->previewModel(entry);
        if (!model) continue;
        const auto copy = model->copy();
        copy->id = uuidString();
        if (const auto photo = as<ImageItem>(copy->item.get())) bringPicture(*photo, projectURL);
        copies.push_back(copy->id);
        addModel(copy);
    }
    const auto group = make<EditorGroupModel>(source->title.get(), make<GroupAdditionalInfo>());
    addGroup(group, 0);
    for (const QString& id : copies)
        moveItem(id, {.groupID = group->id});
    group->normFrame = centered(group->normFrame, center(rootGroup->normFrame));
    treeDidChange();
}
